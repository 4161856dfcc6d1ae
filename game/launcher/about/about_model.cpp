/*
 * Feeds the launcher's about page with the build's name, the accepted dumps, the outcome of an
 * update check and the outcome of a report. A check runs from checkForUpdates() through the HTTP
 * client to finish_check(), with checking_ set in between so that a second one cannot start. Its
 * progress goes two ways: to the page's own line through show_update(), and to the launcher's
 * status through parts_.tell. Reports are answered at once through show_report(), from the
 * diagnostics if there are any.
 */
#include "game/launcher/about/about_model.h"

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/launcher/look/qt_text.h"
#include "services/diagnostics.h"

namespace tavrel {

namespace {

using Kind = LauncherStatus::Kind;
using VellUpdateCheck::Status;

constexpr const char* NO_DIAGNOSTICS = "Diagnostics are not running in this build.";

struct Look {
    Kind kind;
    const char* tone;
};

// Maps a check's status to the kind of launcher status and to the tone of the page's line, so that
// both agree. AHEAD and NO_RELEASES are no failure: they leave the switch and get the muted look.
// Without a default label a compiler can warn when a new status has no case here.
Look look_of(Status status) {
    switch (status) {
        case Status::UPDATE_AVAILABLE:
            return {Kind::INFO, "accent"};
        case Status::UP_TO_DATE:
            return {Kind::SUCCESS, "success"};
        case Status::UNREADABLE:
            return {Kind::ERROR, "error"};
        case Status::AHEAD:
        case Status::NO_RELEASES:
            break;
    }
    return {Kind::INFO, "muted"};
}

} // namespace

AboutModel::AboutModel(Parts parts) : parts_(std::move(parts)) {}

QString AboutModel::build() const {
    return "tavrel " + qt(VellAppVersion::display());
}

QVariantList AboutModel::cartridges() const {
    QVariantList cartridges;
    for (const std::string& id : parts_.options.offered_cartridges()) {
        // The row is dereferenced without a test, so each offered id must have an entry in
        // RomRegistry.
        const Edition& edition = *RomRegistry::row_for(id);
        const std::string& sha1 = parts_.facts.sha1_for(id);
        cartridges.push_back(QVariantMap{
            {"title", qt(edition.title)},
            {"revision", edition.revision.empty() ? "Supported" : qt(edition.revision)},
            {"known", !sha1.empty()},
            {"sha1", qt(sha1.empty() ? "Unknown: editions/" + id + ".json is missing." : sha1)}});
    }
    return cartridges;
}

void AboutModel::open(const QString& address) {
    parts_.desktop.open_address(address.toStdString());
}

// The update check.

void AboutModel::show_update(const std::string& text, const char* tone) {
    // Text and tone share one signal, so both are set before it goes out. Otherwise the page could
    // read the new text with the old tone.
    update_ = qt(text);
    update_tone_ = tone;
    Q_EMIT updateChanged();
}

void AboutModel::checkForUpdates() {
    const std::string address = parts_.project.releases_api();
    // Without an address there is nothing to ask, and while the launcher is busy its status must
    // not be overwritten, so both cases end without a word.
    if (address.empty() || parts_.busy()) {
        return;
    }
    if (checking_) {
        parts_.tell({Kind::ERROR, "The update check could not start.", "No request was made."});
        return;
    }
    // Set before the request starts: if the answer came from within get(), finish_check() would
    // clear the flag first and a later assignment would block further checks.
    checking_ = true;
    show_update("Checking...", "muted");
    parts_.tell({Kind::BUSY, "Checking for updates...", address});
    transfer_ = parts_.http.get({.address = address,
                                 .headers = {{"Accept", "application/vnd.github+json"}},
                                 .max_bytes = 4 * VellUpdateCheck::MAX_RESPONSE_BYTES,
                                 .max_seconds = MAX_CHECK_SECONDS},
                                [this](const HttpAnswer& answer) { finish_check(answer); });
}

void AboutModel::finish_check(const HttpAnswer& answer) {
    // Cleared before the outcome is looked at, so a failed check can be tried again.
    checking_ = false;
    if (!answer.ok) {
        show_update("The check did not reach the network.", "error");
        parts_.tell({Kind::ERROR, "The update check did not reach the network.",
                     format_text("This build is %s.", VellAppVersion::VERSION)});
        return;
    }
    const VellUpdateCheck::Outcome outcome =
        VellUpdateCheck::status_for(answer.status, text_of_bytes(answer.body));
    const std::string words = VellUpdateCheck::describe(outcome);
    const Look look = look_of(outcome.status);
    show_update(words, look.tone);
    // The detail is the release's own page if the outcome names one, else the project's list of
    // releases.
    parts_.tell(
        {look.kind, words,
         outcome.release.url.empty() ? parts_.project.releases_page() : outcome.release.url});
}

// The report.

void AboutModel::show_report(const std::string& text, const char* tone) {
    report_ = qt(text);
    report_tone_ = tone;
    Q_EMIT reportChanged();
}

void AboutModel::saveReport() {
    if (!parts_.diagnostics) {
        show_report(NO_DIAGNOSTICS, "error");
        return;
    }
    const Gen2Diagnostics::Bundle bundle = parts_.diagnostics->write_bundle();
    if (!bundle.result) {
        show_report(bundle.result.message, "error");
        return;
    }
    show_report("Saved " + text_of_path(bundle.path), "success");
    parts_.desktop.show_file(bundle.path);
}

void AboutModel::copyDetails() {
    if (!parts_.diagnostics) {
        show_report(NO_DIAGNOSTICS, "error");
        return;
    }
    parts_.desktop.set_clipboard(parts_.diagnostics->summary());
    show_report("Copied. Paste it with your report.", "success");
}

} // namespace tavrel
