#pragma once

#include <QObject>
#include <QVariantList>
#include <filesystem>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tavrel {

/// The launcher's own browser for files: a list of folders and files that keys, pads and fingers
/// find their way in. A page draws it; whoever opened it learns of the choice.
class Gen2BrowseSheet : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QString folder READ folder NOTIFY moved)
    Q_PROPERTY(QVariantList rows READ row_list NOTIFY moved)
    Q_PROPERTY(QString note READ note NOTIFY moved)
    Q_PROPERTY(bool hasParent READ has_parent NOTIFY moved)
    Q_PROPERTY(bool saving READ saving CONSTANT)

public:
    static constexpr std::size_t MAX_ROWS = 400;

    struct Row {
        std::filesystem::path path;
        bool folder = false;
    };

    struct Question {
        std::string title;
        std::vector<std::string> extensions; ///< in lower case; none: all files
        std::string save_name;               ///< empty: a file is chosen to be read
        bool all = false;                    ///< other files too, below those
    };

    /// A folder that is not there gives start_dir().
    Gen2BrowseSheet(Question question, const std::filesystem::path& folder);

    /// Told once: the chosen path, or nothing when the sheet was closed without a choice.
    std::function<void(const std::optional<std::filesystem::path>&)> answer;

    /// Closes without an answer.
    void give_up();

    const std::filesystem::path& directory() const { return directory_; }

    /// A missing folder is ignored.
    void go_to(const std::filesystem::path& folder);

    // For the page.

    Q_INVOKABLE void goUp();
    Q_INVOKABLE void press(int row); ///< goes into a folder, chooses a file
    Q_INVOKABLE void saveHere();
    Q_INVOKABLE void replace(); ///< the answer to replaceAsked
    Q_INVOKABLE void closed();  ///< the sheet has gone from the screen

    QString title() const { return QString::fromStdString(question_.title); }
    QString folder() const;
    QVariantList row_list() const;
    QString note() const; ///< why there is nothing to see, or what is not listed
    bool has_parent() const;
    bool saving() const { return !question_.save_name.empty(); }

    // Paths as texts with "/", of any system.

    /// "/" or "C:/"; empty for an empty path.
    static std::string volume_root(std::string_view path);

    /// Empty at a volume's root.
    static std::string parent_of(std::string_view folder);

    /// Where to begin when nothing is known: the root of the volume with the user's data.
    static std::filesystem::path start_dir();

    /// Folders first, then files with such an extension, then all others if they are asked for;
    /// each in the order of their characters. Hidden ones are left out.
    static std::vector<Row> rows(const std::filesystem::path& folder,
                                 std::span<const std::string> extensions, bool all = false);

Q_SIGNALS:
    void moved();
    void replaceAsked(const QString& name); ///< a file would be overwritten: ask first
    void finished();                        ///< the sheet is to be closed

private:
    void choose(const std::filesystem::path& path);
    void finish(const std::optional<std::filesystem::path>& path);

    const Question question_;
    std::filesystem::path directory_, replacing_;
    std::vector<Row> rows_;
};

} // namespace tavrel
