#include "platform/key_labels.h"

#include <xcb/xcb.h>
#include <xkbcommon/xkbcommon-x11.h>

#include <QString>

#include "game/input/keys.h"
#include "platform/key_codes.h"

namespace tavrel {

namespace {

constexpr int LINUX_CODE_OFFSET = 8;

/// As it stands on the key: letters are capitals there.
std::string printed(const QString& typed) {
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

std::map<int, std::string> read_key_labels() {
    // A connection of our own: under Wayland, too, there is nearly always a server that answers.
    xcb_connection_t* const connection = xcb_connect(nullptr, nullptr);
    xkb_context* const context = xkb_context_new(XKB_CONTEXT_NO_FLAGS);
    xkb_keymap* keymap = nullptr;
    xkb_state* state = nullptr;
    if (xcb_connection_has_error(connection) == 0 &&
        xkb_x11_setup_xkb_extension(
            connection, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
            XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, nullptr, nullptr)) {
        const int device = xkb_x11_get_core_keyboard_device_id(connection);
        keymap = xkb_x11_keymap_new_from_device(context, connection, device,
                                                XKB_KEYMAP_COMPILE_NO_FLAGS);
        state = keymap ? xkb_x11_state_new_from_device(keymap, connection, device) : nullptr;
    }
    std::map<int, std::string> labels;
    if (state) {
        labels = labels_of(keymap, state);
    }
    xkb_state_unref(state);
    xkb_keymap_unref(keymap);
    xkb_context_unref(context);
    xcb_disconnect(connection);
    return labels;
}

} // namespace tavrel
