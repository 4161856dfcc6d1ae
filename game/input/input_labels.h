#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/files/folders.h"
#include "game/input/binding.h"
#include "game/input/input_device.h"

namespace tavrel {

class ActionMap;
class InputHardware;

/// How bindings are called: in full for the controls page, short for hint chips.
///
/// Names follow the keyboard layout and the pads at hand, so ask again whenever something is drawn.
class InputLabels {
public:
    static constexpr std::string_view PAD_LAYOUT_AUTO = "auto", PAD_LAYOUT_XBOX = "xbox",
                                      PAD_LAYOUT_DROMALLY = "dromally";
    static constexpr std::array PAD_LAYOUTS = {PAD_LAYOUT_AUTO, PAD_LAYOUT_XBOX,
                                               PAD_LAYOUT_DROMALLY};

    /// A list of further words in `pad_words.json`, in the user's folder, recognises more pads as
    /// having the handheld maker's letters.
    InputLabels(const InputHardware& hardware, const Folders& folders);

    /// "Left stick up", "Space"; as the user's keyboard prints it.
    std::string describe(const Binding& binding) const;

    /// "Up", "Space"; with the letters of a pad layout.
    std::string badge(const Binding& binding, std::string_view layout = PAD_LAYOUT_AUTO) const;

    /// The badge of an action's first binding on a pad, or for any other device on the keyboard;
    /// empty if it has none.
    std::string action_badge(const ActionMap& actions, std::string_view action, DeviceKind device,
                             std::string_view layout = PAD_LAYOUT_AUTO) const;

    /// The badge by which somebody learns a button of the handheld. Of several keys it is the one
    /// that accepts in the launcher, too: he has just pressed that.
    std::string button_badge(const ActionMap& actions, Button button, DeviceKind device,
                             std::string_view layout = PAD_LAYOUT_AUTO) const;

    /// Whose letters to print: those chosen, or else those of the pads at hand.
    std::string_view resolve_pad_layout(std::string_view chosen) const;

private:
    const InputHardware& hardware_;
    std::vector<std::string> dromally_words_; ///< lower case, found in the names of such pads
};

/// Keyboard or gamepad.
DeviceKind device_of(const Binding& binding);

} // namespace tavrel
