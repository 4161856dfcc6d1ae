/*
 * Keeps one message with its progress bar and counts down the seconds until it leaves. A new
 * message overwrites the text and restarts the countdown, and advance() hides it when the time is
 * up.
 */
#include "game/launcher/shell/toast.h"

#include <algorithm>

namespace tavrel {

void ToastModel::show_message(const QString& kind, const QString& heading, const QString& detail) {
    if (heading.isEmpty()) {
        hide_message();
        return;
    }
    kind_ = kind;
    heading_ = heading;
    detail_ = detail;
    left_ = kind == "error" || kind == "busy" ? 0 : LINGER;
    Q_EMIT changed();
    if (!shown_) {
        shown_ = true;
        Q_EMIT shownChanged();
    }
}

void ToastModel::show(const LauncherStatus& status) {
    // Indexed by the number of status.kind, so the order here must match that enumeration.
    static constexpr const char* KINDS[] = {"info", "success", "error", "busy"};
    show_message(KINDS[static_cast<int>(status.kind)], QString::fromStdString(status.title),
                 QString::fromStdString(status.detail));
}

void ToastModel::set_progress(bool shown, double percent) {
    progress_shown_ = shown;
    progress_ = std::clamp(percent, 0.0, 100.0);
    Q_EMIT progressChanged();
}

void ToastModel::hide_message() {
    left_ = 0;
    if (shown_) {
        shown_ = false;
        // The bar goes with its message, or the next one would appear with it.
        set_progress(false);
        Q_EMIT shownChanged();
    }
}

void ToastModel::advance(double seconds) {
    // A message that stays has 0 left and is skipped here.
    if (left_ > 0 && (left_ -= seconds) <= 0) {
        hide_message();
    }
}

} // namespace tavrel
