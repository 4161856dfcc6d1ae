#pragma once

#include "game/core/clock.h"
#include "game/core/deferred_calls.h"
#include "game/core/files/folders.h"
#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/core/random.h"
#include "game/core/services.h"
#include "game/core/sound/sound_port.h"
#include "game/input/input_gate.h"
#include "game/options/options_store.h"
#include "game/options/rules.h"

namespace tavrel {

/// All that screens are handed, for tests and tools: default settings in a folder that goes with
/// it, a clock that stands, no devices, no mods, and no sound unless somebody listens.
struct TestServices {
    TestServices() = default;
    explicit TestServices(SoundPort& heard) : sound(heard) {}
    ~TestServices() {
        while (!deferred.empty()) {
            deferred.run();
        }
    }

    TemporaryFolder folder;
    Folders folders = folder.folders();
    Log log;
    FixedClock clock;
    Random random;
    DeferredCalls deferred;
    Gen2OptionsStore settings{folders};
    Gen2Options& options = settings.current();
    ActiveRules rules;
    InputChain chain;
    ActionMap actions;
    InputGate input{chain, actions};
    SilentPort silence;
    SoundPort& sound = silence;
    ModHooks mods;
    Services services = with(mods);

    /// The same with mods.
    Services with(ModHooks& hooks) {
        return {folders,  log,   clock, random, deferred, options,
                settings, rules, input, sound,  hooks};
    }
};

} // namespace tavrel
