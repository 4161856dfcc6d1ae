#include "game/main/program.h"

#include "game/launcher/empty_shelf.h"

namespace tavrel {

Program::Program(const Launch&, const Folders& folders)
    : log_file_(log_, folders.user / "logs", clock_) {
    platform_.ticked.listen([this](double seconds) { app_.tick(seconds); });
    platform_.picture = [this](Size area) { return app_.frame(area); };
    app_.change_screen([this] { return std::make_unique<EmptyShelf>(platform_); });
}

} // namespace tavrel
