/*
 * Puts a file question either to the system's dialog or to the launcher's own browser. ask() tries
 * the system when there is a mouse and no pad is in use, and falls back to browse() if that gives
 * no live connection. The browser opens at parts_.browsed, which is updated when a sheet answers,
 * so the next question starts where the last one ended.
 */
#include "game/launcher/files/file_picker.h"

#include <QPointer>
#include <QStandardPaths>
#include <algorithm>

#include "game/core/files/files.h"

namespace tavrel {

namespace {

/// At a desk one's files lie at home. With a finger alone one sees the whole volume instead.
std::filesystem::path first_folder(const Desktop& desktop) {
    return desktop.has_mouse()
               ? path_of(
                     QStandardPaths::writableLocation(QStandardPaths::HomeLocation).toStdString())
               : Gen2BrowseSheet::start_dir();
}

} // namespace

std::vector<std::string> Gen2LauncherFilePicker::extensions(const FileQuestion& question) {
    std::vector<std::string> all;
    for (const FileFilter& filter : question.filters) {
        for (const std::string& extension : filter.extensions) {
            // Keeps the first of equal extensions, so the order of the filters is kept.
            if (std::ranges::find(all, extension) == all.end()) {
                all.push_back(extension);
            }
        }
    }
    return all;
}

bool Gen2LauncherFilePicker::takes_all(const FileQuestion& question) {
    return std::ranges::any_of(question.filters,
                               [](const FileFilter& filter) { return filter.extensions.empty(); });
}

std::string Gen2LauncherFilePicker::description(const FileDialogs& system, const Desktop& desktop) {
    const std::string browser =
        "the launcher's own browser, opening at " + text_of_path(first_folder(desktop));
    if (!desktop.has_mouse() || system.available() == false) {
        return browser;
    }
    // A known "no" has returned above, so a value here means yes, and no value means that it is
    // not known.
    return system.available() ? "the system picker, through the engine"
                              : "the system picker if there is one, else " + browser;
}

Connection Gen2LauncherFilePicker::ask(const FileQuestion& question, Answer answer) {
    if (parts_.desktop.has_mouse() && !parts_.pad_in_use()) {
        // The answer is copied, not moved, because browse() needs it if the system's dialog does
        // not open.
        Connection asked = parts_.system.ask(question, answer);
        if (asked.connected()) {
            return asked;
        }
    }
    return browse(question, std::move(answer));
}

Connection Gen2LauncherFilePicker::browse(const FileQuestion& question, Answer answer) {
    std::filesystem::path& browsed = parts_.browsed;
    if (browsed.empty()) {
        browsed = first_folder(parts_.desktop);
    }
    auto sheet = std::make_unique<Gen2BrowseSheet>(
        Gen2BrowseSheet::Question{question.title, extensions(question),
                                  question.save ? question.suggested_name : std::string(),
                                  takes_all(question)},
        browsed);
    // Taken before the sheet is handed over. It turns null when the sheet is destroyed, so the
    // work below can tell whether there is still something to close.
    const QPointer<Gen2BrowseSheet> shown = sheet.get();
    // The folder is captured by reference and written when the answer comes, so it must outlive
    // the sheet.
    sheet->answer = [answer = std::move(answer), &browsed, shown](const auto& path) {
        browsed = shown->directory();
        answer(path);
    };
    parts_.show(std::move(sheet));
    return connect_work([shown] {
        if (shown) {
            // Withdraws the question: the sheet closes without calling the answer, and so without
            // changing the remembered folder.
            shown->give_up();
        }
    });
}

} // namespace tavrel
