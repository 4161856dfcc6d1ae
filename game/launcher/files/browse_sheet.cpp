/*
 * Lists a folder and turns presses on its rows into one answer for whoever opened the sheet. Moves
 * go through go_to(), which replaces directory_ and rows_ together and then emits moved(). A
 * chosen file goes through choose(), which holds back a save over an existing file in replacing_
 * until replace() confirms it, and then to finish(). The answer callback is taken out when it is
 * used, so finish() and closed() cannot both call it.
 */
#include "game/launcher/files/browse_sheet.h"

#include <QStandardPaths>
#include <algorithm>

#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

namespace {

// For display only: directory_ and rows_ keep the real paths, so opening and saving do not depend
// on what sound_text() returns.
QString text_for_page(const fs::path& path) {
    return QString::fromStdString(sound_text(text_of_path(path)));
}

bool is_folder(const fs::path& path) {
    std::error_code error;
    // With an error code a path that cannot be examined counts as no folder instead of throwing.
    return fs::is_directory(path, error);
}

std::string_view without_slash(std::string_view path) {
    return path.ends_with('/') ? path.substr(0, path.size() - 1) : path;
}

} // namespace

// "C:/Games" gives "C:/" and "/home/games" gives "/". A relative path has no root and gives an
// empty text.
std::string Gen2BrowseSheet::volume_root(std::string_view path) {
    if (path.size() >= 2 && path[1] == ':') {
        return std::string(path.substr(0, 2)) + "/";
    }
    return path.starts_with('/') ? "/" : "";
}

// The root keeps its slash. "/home/games" has its last slash at 5 and gives "/home"; "/home" has
// it at 0, inside the root, and gives "/". "C:/" and "C:" both compare as "C:" and have no parent.
std::string Gen2BrowseSheet::parent_of(std::string_view folder) {
    const std::string root = volume_root(folder);
    const std::string_view place = without_slash(folder);
    const std::size_t slash = place.rfind('/');
    if (place == without_slash(root)) {
        return {};
    }
    return slash == std::string_view::npos || slash < root.size()
               ? root
               : std::string(place.substr(0, slash));
}

fs::path Gen2BrowseSheet::start_dir() {
    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    return path_of(volume_root(data.toStdString()));
}

std::vector<Gen2BrowseSheet::Row> Gen2BrowseSheet::rows(const fs::path& folder,
                                                        std::span<const std::string> extensions,
                                                        bool all) {
    std::vector<Row> rows, others;
    for (fs::path& path : entries_of(folder)) {
        if (text_of_path(path.filename()).starts_with('.')) {
            continue;
        }
        const std::string extension = lower_case(text_of_path(path.extension()));
        const bool folder_row = is_folder(path);
        // extension() begins with its dot, which substr(1) drops before the comparison. The test
        // for empty comes first because substr(1) on an empty text would throw.
        const bool named = !extension.empty() &&
                           std::ranges::find(extensions, extension.substr(1)) != extensions.end();
        if (folder_row || extensions.empty() || named) {
            rows.push_back({std::move(path), folder_row});
        } else if (all) {
            others.push_back({std::move(path), false});
        }
    }
    // Stable, so folders and files each keep the order in which entries_of() gave them.
    std::stable_partition(rows.begin(), rows.end(), [](const Row& row) { return row.folder; });
    std::ranges::move(others, std::back_inserter(rows));
    return rows;
}

Gen2BrowseSheet::Gen2BrowseSheet(Question question, const fs::path& folder)
    : question_(std::move(question)) {
    go_to(is_folder(folder) ? folder : start_dir());
}

void Gen2BrowseSheet::go_to(const fs::path& folder) {
    // goUp() relies on this test: at a root parent_of() is empty, an empty path is no folder, and
    // the sheet stays where it is.
    if (is_folder(folder)) {
        directory_ = folder;
        rows_ = rows(folder, question_.extensions, question_.all);
        Q_EMIT moved();
    }
}

void Gen2BrowseSheet::goUp() {
    go_to(path_of(parent_of(text_of_path(directory_))));
}

void Gen2BrowseSheet::press(int row) {
    if (row < 0 || row >= static_cast<int>(rows_.size())) {
        return;
    }
    // A copy, because go_to() replaces rows_ while it still needs the path.
    const Row pressed = rows_[static_cast<std::size_t>(row)];
    if (pressed.folder) {
        go_to(pressed.path);
    } else {
        choose(pressed.path);
    }
}

void Gen2BrowseSheet::saveHere() {
    choose(directory_ / path_of(question_.save_name));
}

void Gen2BrowseSheet::choose(const fs::path& path) {
    std::error_code error;
    // Asking first matters only when saving; a file to be read is expected to exist. Nothing is
    // answered here until the page calls replace().
    if (saving() && fs::exists(path, error)) {
        replacing_ = path;
        Q_EMIT replaceAsked(text_for_page(path.filename()));
    } else {
        finish(path);
    }
}

void Gen2BrowseSheet::replace() {
    if (!replacing_.empty()) {
        finish(replacing_);
    }
}

void Gen2BrowseSheet::finish(const std::optional<fs::path>& path) {
    // The callback is taken out before finished() is emitted. If the signal makes the page call
    // closed(), that finds no callback and cannot answer again with nothing.
    const auto answer = std::exchange(this->answer, nullptr);
    Q_EMIT finished();
    if (answer) {
        answer(path);
    }
}

void Gen2BrowseSheet::closed() {
    if (answer) {
        std::exchange(answer, nullptr)(std::nullopt);
    }
}

void Gen2BrowseSheet::give_up() {
    // Cleared before the signal, so that a closed() that follows stays silent.
    answer = nullptr;
    Q_EMIT finished();
}

QString Gen2BrowseSheet::folder() const {
    return text_for_page(directory_);
}

QVariantList Gen2BrowseSheet::row_list() const {
    QVariantList list;
    // The page gets the first MAX_ROWS rows in the order of rows_, so its row numbers can serve
    // press() as indices.
    for (const Row& row : std::span(rows_).first(std::min(rows_.size(), MAX_ROWS))) {
        list << QVariantMap{{"name", text_for_page(row.path.filename())}, {"folder", row.folder}};
    }
    return list;
}

QString Gen2BrowseSheet::note() const {
    if (rows_.empty()) {
        const std::string endings =
            question_.all ? std::string() : join_texts(question_.extensions, ", .");
        return endings.empty() ? QString("Nothing here to open.")
                               : QString("No folder here, and no file that ends in .%1.")
                                     .arg(QString::fromStdString(endings));
    }
    return rows_.size() > MAX_ROWS ? QString("%1 more, not listed.").arg(rows_.size() - MAX_ROWS)
                                   : QString();
}

bool Gen2BrowseSheet::has_parent() const {
    return !parent_of(text_of_path(directory_)).empty();
}

} // namespace tavrel
