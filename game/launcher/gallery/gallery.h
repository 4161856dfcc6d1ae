#pragma once

#include "game/launcher/shell/shell.h"
#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// All controls of the launcher on the pages of a shell: for whoever works on its look, and as an
/// example of a screen.
class Gallery : public Screen {
public:
    Gallery(Platform& platform, LauncherKit& kit)
        : shell_(&kit),
          page_(platform, "tavrel/launcher/gallery/Gallery.qml",
                {{"model", QVariant::fromValue(&shell_)}}) {}

    ShellModel& shell() { return shell_; }

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; }
    std::string_view name() const override { return "gallery"; }
    ScreenFrame frame(Size area) override { return shell_.frame(area); }

private:
    ShellModel shell_;
    Page page_;
};

} // namespace tavrel
