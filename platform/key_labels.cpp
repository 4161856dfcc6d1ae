/*
 * Finds out what the current keyboard layout prints on each key, without making the caller wait
 * for the X server. label_of() answers from the last layout read and notes if a newer one is
 * wanted; tick() starts the reading on another thread and in a later call takes over its result. A
 * native X event or a call of forget() marks the layout as outdated and lets listeners ask again,
 * which leads to the next reading.
 */
#include "platform/key_labels.h"

#include <xcb/xcb.h>
// The word is a keyword in C++, so the header would not compile; it gets its meaning back right
// after.
#define explicit is_explicit // the name of a field
#include <xcb/xkb.h>
#undef explicit
#include <xkbcommon/xkbcommon-x11.h>

#include <QCoreApplication>
#include <QString>
#include <thread>

#include "game/input/keys.h"
#include "platform/key_codes.h"

namespace tavrel {

namespace {

// X keycodes lie 8 above those of Linux: code 30 is keycode 38.
constexpr int LINUX_CODE_OFFSET = 8;

/// As it stands on the key: letters are capitals there.
std::string printed(const QString& typed) {
    // Trimming leaves nothing of Space and Tab, and isPrint() turns away Escape, so such keys get
    // no label.
    const QString text = typed.trimmed();
    return text.isEmpty() || !text.at(0).isPrint() ? std::string() : text.toUpper().toStdString();
}

std::map<int, std::string> labels_of(xkb_keymap* keymap, xkb_state* state) {
    std::map<int, std::string> labels;
    for (int key = keys::A; key <= keys::RIGHT_META; ++key) {
        const int code = linux_code_of_key(key);
        if (code == 0) {
            continue;
        }
        const auto native = static_cast<xkb_keycode_t>(code + LINUX_CODE_OFFSET);
        const xkb_layout_index_t layout = xkb_state_key_get_layout(state, native);
        const xkb_keysym_t* symbols = nullptr;
        // Level 0 is what the key types without Shift.
        if (xkb_keymap_key_get_syms_by_level(keymap, native, layout, 0, &symbols) > 0) {
            char text[8] = {};
            xkb_keysym_to_utf8(symbols[0], text, sizeof text);
            if (std::string label = printed(QString::fromUtf8(text)); !label.empty()) {
                labels[key] = std::move(label);
            }
        }
    }
    return labels;
}

} // namespace

KeyLabels::KeyLabels(std::function<Layout()> read) : read_(std::move(read)) {
    QCoreApplication::instance()->installNativeEventFilter(this);
}

std::string KeyLabels::label_of(int key) const {
    wanted_ = wanted_ || outdated_;
    const auto label = layout_.labels.find(key);
    return label == layout_.labels.end() ? std::string() : label->second;
}

void KeyLabels::tick() {
    if (next_.valid() && next_.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
        Layout next = next_.get();
        if (next != layout_) {
            layout_ = std::move(next);
            changed();
        }
    }
    if (wanted_ && !next_.valid()) {
        // Cleared before the thread starts: a forget() during the reading sets outdated_ again, so
        // the next label_of() leads to another reading once this one has been fetched.
        wanted_ = outdated_ = false;
        std::packaged_task<Layout()> task(read_);
        next_ = task.get_future();
        std::thread(std::move(task)).detach(); // the program may end before the server answers
    }
}

void KeyLabels::forget() {
    outdated_ = true;
    changed();
}

/// Under X11 the layout may change while the window stays active.
bool KeyLabels::nativeEventFilter(const QByteArray& kind, void* event, qintptr*) {
    const auto* const any = static_cast<const xcb_xkb_state_notify_event_t*>(event);
    // keyboard_events is 0 until a reading has reached the server, and no event is taken for a
    // change until then. The mask drops the bit that marks events sent by another client.
    if (kind == "xcb_generic_event_t" && layout_.keyboard_events != 0 &&
        (any->response_type & 0x7f) == layout_.keyboard_events) {
        // State events also come when a modifier such as Shift is pressed; of these, only a
        // changed group means another layout.
        const bool new_map = any->xkbType != XCB_XKB_STATE_NOTIFY;
        if (new_map || any->changed & XCB_XKB_STATE_PART_GROUP_STATE) {
            forget();
        }
    }
    return false;
}

KeyLabels::Layout KeyLabels::read_layout() {
    xcb_connection_t* const connection = xcb_connect(nullptr, nullptr);
    xkb_context* const context = xkb_context_new(XKB_CONTEXT_NO_FLAGS);
    xkb_keymap* keymap = nullptr;
    xkb_state* state = nullptr;
    std::uint8_t events = 0;
    if (xcb_connection_has_error(connection) == 0 &&
        xkb_x11_setup_xkb_extension(
            connection, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
            XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &events, nullptr)) {
        const int device = xkb_x11_get_core_keyboard_device_id(connection);
        keymap = xkb_x11_keymap_new_from_device(context, connection, device,
                                                XKB_KEYMAP_COMPILE_NO_FLAGS);
        state = keymap ? xkb_x11_state_new_from_device(keymap, connection, device) : nullptr;
    }
    Layout layout{.keyboard_events = events};
    if (state) {
        layout.labels = labels_of(keymap, state);
    }
    // The unref functions accept null, so a reading that failed halfway ends here too.
    xkb_state_unref(state);
    xkb_keymap_unref(keymap);
    xkb_context_unref(context);
    xcb_disconnect(connection);
    return layout;
}

} // namespace tavrel
