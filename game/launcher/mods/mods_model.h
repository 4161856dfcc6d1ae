#pragma once

#include <QObject>
#include <QVariantList>
#include <functional>
#include <map>
#include <memory>

#include "game/core/clock.h"
#include "game/core/ports/images.h"
#include "game/launcher/mods/mod_transfers.h"
#include "game/launcher/root/question_sheet.h"
#include "game/mods/host/mod_host.h"
#include "services/game_runtime.h"

namespace tavrel {

/// The mods page: what is installed and offered, one mod with its settings, and the sources that
/// are followed. Its "tones" are names of the theme's colours.
class ModsModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QVariantList groups READ groups NOTIFY changed)     ///< "label", "rows"
    Q_PROPERTY(QVariantList refusals READ refusals NOTIFY changed) ///< "name", "text"
    Q_PROPERTY(QVariantList mistakes READ mistakes NOTIFY changed) ///< the same of mods that run
    Q_PROPERTY(QVariantList sources READ sources NOTIFY changed)
    Q_PROPERTY(QVariantMap mod READ mod NOTIFY changed) ///< the one that is shown; may be empty
    Q_PROPERTY(int updates READ updates NOTIFY changed)
    Q_PROPERTY(QString folder READ folder CONSTANT)
    Q_PROPERTY(bool busy READ busy NOTIFY statusChanged)
    Q_PROPERTY(QString status READ status NOTIFY statusChanged)
    Q_PROPERTY(QString tone READ tone NOTIFY statusChanged)

public:
    struct Parts {
        const Folders& folders;
        Gen2ModHost& host;
        Gen2GameRuntime& session;
        HttpClient& http;
        Images& images;
        VellModIndex::Source built_in{};
        bool player_launch = false;
        std::function<void(std::unique_ptr<QuestionSheet>)> ask;
        std::function<void(const char* name)> play_sound;
        std::function<void()> choose_archive; ///< to install one from a file
    };
    explicit ModsModel(Parts parts);

    /// Installed mods or sources are others, or the list is looked at anew: ends the last message.
    Q_INVOKABLE void refresh();

    /// Lists what there is now. The page begins with it: pictures take their time, and most users
    /// go on to play.
    Q_INVOKABLE void list();

    /// Reads new sources, if somebody sits before the screen.
    void open() { transfers_.read_new_sources(); }

    Q_INVOKABLE void install() { parts_.choose_archive(); }
    Q_INVOKABLE void update(); ///< installs what is newer, or else looks for it
    Q_INVOKABLE void download(const QString& id);
    Q_INVOKABLE void remove(const QString& id);
    Q_INVOKABLE void enable(const QString& id, bool on);
    Q_INVOKABLE void show(const QString& id); ///< "": none

    Q_INVOKABLE bool follow(const QString& typed); ///< false: it cannot be
    Q_INVOKABLE void unfollow(const QString& feed);
    Q_INVOKABLE void read(const QString& feed) { transfers_.read(feed.toStdString()); }

    // Settings of the mod that is shown.

    Q_INVOKABLE void choose(const QString& key, int value);
    Q_INVOKABLE void press(const QString& key);
    Q_INVOKABLE void useView(bool on);

    QVariantList groups() const { return groups_; }
    QVariantList refusals() const { return refusals(false); }
    QVariantList mistakes() const { return refusals(true); }
    QVariantList sources() const;
    QVariantMap mod() const;
    int updates() const { return static_cast<int>(transfers_.updates().size()); }
    QString folder() const;
    bool busy() const { return transfers_.busy(); }
    QString status() const { return status_; }
    QString tone() const { return tone_; }

Q_SIGNALS:
    void changed();
    void statusChanged();
    void removed(); ///< a mod, from the list that is shown now

private:
    using Row = Gen2ModCatalogue::Row;

    const Row* find(const QString& id) const;
    void tell(const std::string& text, ModTransfers::Tone tone);
    void tell(const Result& result); ///< only a refusal
    void reload();
    void take_out(const Row& row);
    void switch_mod(const Row& row, bool on);
    void ask_to_run(const Row& row);
    using Download = std::function<void(const std::vector<Row>&)>;
    void ask_to_replace(const std::vector<Row>& rows, const Download& download);
    std::string source_of(const Row& row) const; ///< of the installed one, in words
    QVariantMap shown(const Row& row);
    QString reason_of(const Row& row) const;
    QVariantList refusals(bool running) const;
    QString icon_of(const Row& row);

    const Parts parts_;
    SystemClock clock_;
    VellModIndex index_{parts_.folders, clock_, parts_.built_in};
    Gen2ModInstaller installer_{parts_.folders, parts_.host.state, parts_.host.stored_options};
    VellModArt art_{parts_.folders, parts_.images};
    ModTransfers transfers_;

    std::vector<Row> rows_;
    QVariantList groups_;
    std::vector<std::string> missing_icons_;
    std::map<SharedPicture, QString> icons_; ///< as the page takes them
    std::string shown_;
    QString status_, tone_ = "muted";
};

} // namespace tavrel
