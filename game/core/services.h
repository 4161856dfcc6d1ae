#pragma once

namespace tavrel {

class ActiveRules;
class Clock;
class DeferredCalls;
class Gen2GameRuntime;
class Gen2Options;
class Gen2OptionsStore;
class InputGate;
class Log;
class ModHooks;
class Random;
class SoundPort;
struct Folders;

/// What a screen may need, handed down from main(), the workbench or a test. All of it outlives
/// every screen.
struct Services {
    const Folders& folders;
    Log& log;
    Clock& clock;
    Random& random;
    DeferredCalls& deferred;
    Gen2Options& options;       ///< the one settings record
    Gen2OptionsStore& settings; ///< writes it: after every change
    ActiveRules& rules;         ///< the rule set in force
    InputGate& input;           ///< which buttons are held, and how presses repeat
    SoundPort& sound;
    ModHooks& mods;
    Gen2GameRuntime* session = nullptr; ///< what is being played; tools and tests may have none
};

} // namespace tavrel
