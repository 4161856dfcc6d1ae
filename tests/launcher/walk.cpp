/*
 * Drives a launcher window by keys alone and collects sentences about what goes wrong. A flat list
 * of the controls that can take the focus, built in a fixed order by going through the item tree,
 * is the base for both entry points, and a control is known by its place in that list. The walk
 * focuses a place, sends an arrow key, looks up where the focus went and queues places it has not
 * seen, until none is left. The other entry point clicks place after place and hands back what the
 * window has complained of.
 */
#include "walk.h"

#include <algorithm>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/modal_layer.h"
#include "game/launcher/kit/scroll_pane.h"
#include "game/launcher/look/theme.h"
#include "platform/main_window.h"

namespace tavrel {

namespace {

constexpr int ARROW_KEYS[] = {Qt::Key_Left, Qt::Key_Right, Qt::Key_Up, Qt::Key_Down};

/// A pane counts where it holds nothing but text.
void collect(const QQuickItem& item, std::vector<Pressable*>& controls) {
    // Children come before the control that holds them. A hidden or disabled item, or a control
    // set aside, takes everything below it out of the list.
    for (QQuickItem* const child : item.childItems()) {
        auto* const control = qobject_cast<Pressable*>(child);
        if (!child->isVisible() || !child->isEnabled() || (control && control->aside)) {
            continue;
        }
        // If the list is no longer than this after the children are done, a scroll pane has
        // nothing inside to focus and becomes a stop of its own.
        const std::size_t place = controls.size();
        collect(*child, controls);
        if (control && control->focusable() &&
            (!qobject_cast<ScrollPane*>(child) || controls.size() == place)) {
            controls.push_back(control);
        }
    }
}

/// The sheet on top, which keeps keys to itself; null if none is open.
QQuickItem* open_sheet(const QQuickItem& item) {
    // A later sibling replaces an earlier one, so the last sheet that is visible and enabled wins.
    QQuickItem* found = nullptr;
    for (QQuickItem* const child : item.childItems()) {
        QQuickItem* const sheet = qobject_cast<ModalLayer*>(child) ? child : open_sheet(*child);
        found = sheet && sheet->isVisible() && sheet->isEnabled() ? sheet : found;
    }
    return found;
}

ScrollPane* pane_around(QQuickItem* item) {
    // The search begins with the item itself. The loop ends at a pane or at null, which is why the
    // cast below needs no check.
    while (item && !qobject_cast<ScrollPane*>(item)) {
        item = item->parentItem();
    }
    return static_cast<ScrollPane*>(item);
}

/// Once a pane around it has come to rest.
bool in_sight(const QQuickItem& control, const QQuickItem& window) {
    // Starts at the parent, so that a pane that is itself the control is measured against the pane
    // around it, not against itself.
    const ScrollPane* const pane = pane_around(control.parentItem());
    if (!pane) {
        return window.boundingRect().contains(
            control.mapRectToItem(&window, control.boundingRect()));
    }
    // Measured in the content's own coordinates and compared with the offset. With offset 100,
    // height 400 and 50 covered, a control has to lie between 100 and 450.
    const QRectF area = control.mapRectToItem(pane->property("content").value<QQuickItem*>(),
                                              control.boundingRect());
    return area.top() >= pane->offset() &&
           area.bottom() <= pane->offset() + pane->height() - pane->covered;
}

bool removes(const QQuickItem& control) {
    return control.property("variant") == Gen2LauncherTheme::DANGER;
}

/// What removes something is reached from beside it. Up and down lead there only where nothing else
/// lies that way.
bool leads_too_easily(const QQuickItem& from, int key, const QQuickItem& to,
                      const std::vector<Pressable*>& all) {
    constexpr double BESIDE = 140;
    const QPointF here = LauncherWindow::middle_of(from);
    // Left and right give 0, so nothing lies ahead for them and the distance alone decides.
    const int way = key == Qt::Key_Up ? -1 : key == Qt::Key_Down ? 1 : 0;
    const auto lies_there = [&](const Pressable* other) {
        // Going up from a middle at 100 with a height of 40, a control at 60 is 40 ahead; that is
        // more than 20, so it counts as lying there.
        const double ahead = way * (LauncherWindow::middle_of(*other).y() - here.y());
        return !removes(*other) && ahead > from.height() / 2;
    };
    return removes(to) && (QLineF(here, LauncherWindow::middle_of(to)).length() > BESIDE ||
                           std::ranges::any_of(all, lies_there));
}

/// Presses a key until the focus moves or nothing scrolls any more.
void go(LauncherWindow& window, int key) {
    const LauncherInput& input = window.kit.input();
    Pressable* const from = input.focused_control();
    const ScrollPane* const pane = pane_around(from);
    double before = 0;
    // With an editor the key is sent up to eight times while the focus stays; without one, a
    // further press needs a pane that has just scrolled.
    int letters = from->editor ? 8 : 0; // the cursor goes to the end of a text first
    do {
        before = pane ? pane->offset() : 0;
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent event(type, key, Qt::NoModifier);
            QCoreApplication::sendEvent(&window.platform.window(), &event);
        }
    } while (input.focused_control() == from &&
             (--letters > 0 || (pane && pane->offset() != before)));
}

} // namespace

std::vector<std::string> walk(LauncherWindow& window) {
    LauncherInput& input = window.kit.input();
    const QQuickItem& content = *window.platform.window().contentItem();
    const QQuickItem* const sheet = open_sheet(content);
    const auto controls = [&] { // by their places: some are made anew on the way
        std::vector<Pressable*> controls;
        collect(sheet ? *sheet : content, controls);
        return controls;
    };
    // A focus outside the list gives the length of the list, a place that belongs to no control.
    const auto place_of_focus = [&] {
        const std::vector<Pressable*> all = controls();
        return std::ranges::find(all, input.focused_control()) - all.begin();
    };
    window.press(Qt::Key_F5); // the keyboard is in use
    input.focus(static_cast<Pressable*>(nullptr));
    input.place_focus();
    std::vector<std::string> faults;
    std::vector<std::ptrdiff_t> reached{place_of_focus()};
    // The list grows while it is gone through, so this counts by index; an iterator would not
    // survive push_back.
    for (std::size_t i = 0; i < reached.size(); ++i) {
        bool left = false;
        for (const int key : ARROW_KEYS) {
            const std::vector<Pressable*> all = controls();
            if (reached[i] >= std::ssize(all)) {
                break; // a tab, which leads on by itself
            }
            Pressable* const from = all[static_cast<std::size_t>(reached[i])];
            // The key before may have moved the focus, so each direction starts from the same
            // place again.
            input.focus(from);
            go(window, key);
            const std::ptrdiff_t place = place_of_focus();
            left = left || place != reached[i];
            if (std::ranges::find(reached, place) == reached.end()) {
                reached.push_back(place);
            }
            if (place != reached[i] && !in_sight(*input.focused_control(), content)) {
                faults.push_back(window.focused() + " is out of sight");
            }
            if (place != reached[i] && !sheet && // there all stands one under another
                leads_too_easily(*from, key, *input.focused_control(), controls())) {
                faults.push_back(window.focused() + " is reached too easily");
            }
        }
        if (!left && reached[i] < std::ssize(controls())) {
            faults.push_back(window.focused() + " cannot be left");
        }
        window.run(1);
    }
    // Whatever place never came up is focused once, only so that the window can name it.
    const std::vector<Pressable*> all = controls();
    for (std::ptrdiff_t place = 0; place < std::ssize(all); ++place) {
        if (std::ranges::find(reached, place) == reached.end()) {
            input.focus(all[static_cast<std::size_t>(place)]);
            faults.push_back(window.focused() + " cannot be reached");
        }
    }
    return faults;
}

std::vector<std::string> press_all(LauncherWindow& window, const std::function<void()>& open) {
    // The page is opened and its controls are listed anew for each place, since a click may have
    // changed both. It ends once the place lies past the list.
    for (std::size_t place = 0;; ++place) {
        open();
        std::vector<Pressable*> controls;
        collect(*window.platform.window().contentItem(), controls);
        if (place >= controls.size()) {
            return window.complaints;
        }
        QMetaObject::invokeMethod(controls[place], "click");
        window.run();
        // Sheets left open by the click are closed one by one, or they would still lie over the
        // page at the next round.
        while (window.kit.input().close_top_sheet()) {
            window.run();
        }
    }
}

} // namespace tavrel
