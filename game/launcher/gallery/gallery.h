#pragma once

#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// All controls of the launcher on pages of its own shell, for whoever works on its look.
class Gallery : public Screen {
public:
    explicit Gallery(Platform& platform) : page_(platform, "tavrel/launcher/gallery/Gallery.qml") {}

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; }
    std::string_view name() const override { return "gallery"; }
    ScreenFrame frame(Size) override { return {}; }

private:
    Page page_;
};

} // namespace tavrel
