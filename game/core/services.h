#pragma once

namespace tavrel {

class Clock;
class DeferredCalls;
class Gen2Options;
class Gen2Rules;
class Log;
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
    Gen2Options& options; ///< the one settings record
    Gen2Rules& rules;     ///< the rule set in force
    SoundPort& sound;
};

} // namespace tavrel
