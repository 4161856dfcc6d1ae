#pragma once

#include "game/core/clock.h"
#include "game/core/folders.h"
#include "game/core/launch.h"
#include "platform/platform.h"
#include "services/app.h"
#include "services/log_file.h"

namespace tavrel {

/// The window program put together: what main() runs and the workbench takes pictures of.
class Program {
public:
    Program(const Launch& launch, const Folders& folders);

    /// Runs until the user closes the window; the process's exit status.
    int run() { return platform_.run(); }

    Platform& platform() { return platform_; }
    App& app() { return app_; }

private:
    void connect_input();

    SystemClock clock_;
    Log log_;
    LogFile log_file_;
    DeferredCalls deferred_;
    Platform platform_{log_};
    App app_{deferred_}; // its screen has pages in the window: it goes first
};

} // namespace tavrel
