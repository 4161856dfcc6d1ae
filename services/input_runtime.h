#pragma once

#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/input/action_map.h"
#include "game/input/input_chain.h"
#include "game/input/input_device.h"
#include "game/input/input_gate.h"
#include "game/input/input_hardware.h"
#include "game/input/touch_controls.h"
#include "game/options/options_store.h"
#include "services/app.h"

namespace tavrel {

/// Stands first in the way of every input event and keeps what the rest of the program asks about
/// input: the bindings in use, what is held, and which kind of device the user has in hand.
///
/// Screens use its gate(), on-screen pads its touch().
class Gen2InputRuntime {
public:
    /// Installs the bindings of the settings and the controls of mods. Everything handed in must
    /// live longer.
    Gen2InputRuntime(InputChain& chain, InputHardware& hardware, Gen2OptionsStore& settings,
                     ModHooks& mods, Log& log);
    Gen2InputRuntime(const Gen2InputRuntime&) = delete;
    Gen2InputRuntime& operator=(const Gen2InputRuntime&) = delete;

    const ActionMap& actions() const { return actions_; }
    InputGate& gate() { return gate_; }
    TouchControls& touch() { return touch_; }

    DeviceKind device() const { return device_; }
    Signal<DeviceKind> device_changed;

    /// Takes bindings, touch mode and pad letters from the settings: after every change of them.
    void apply_options();

    /// Binds the controls of the loaded mods and gives them their touch buttons: after every load.
    void install_mod_actions();

    /// What a binding is, or what it is called, may have changed: hints are to be drawn again.
    Signal<> scheme_changed;

    /// Brings back touch controls that the user has turned off, and stores that; false, and nothing
    /// changed, if they were not.
    bool reveal_touch_controls();

    /// The user asked to go back, as with a phone's back button.
    Signal<> back_requested;

    /// Gives the running screen what nobody before it has used, for as long as the connection
    /// lives. What is bound to a button comes as that button only.
    [[nodiscard]] Connection lead_to(App& app);

    /// Once in every tick of the display, before the game's frames.
    void advance(double seconds) { gate_.advance(seconds); }

private:
    bool handle_event(const InputEvent& event);
    void use_device(DeviceKind device);
    void refresh_touch_controls();

    InputChain& chain_;
    Gen2OptionsStore& settings_;
    Gen2Options& options_;
    ModHooks& mods_;
    Log& log_;
    ActionMap actions_;
    InputGate gate_;
    TouchControls touch_;
    const bool handheld_;
    DeviceKind device_;
    Connection follow_, first_stage_, pads_, keys_;
};

} // namespace tavrel
