#pragma once

#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// The first thing a new user sees: a shelf without cartridges.
class EmptyShelf : public Screen {
public:
    explicit EmptyShelf(Platform& platform) : page_(platform, "tavrel/launcher/EmptyShelf.qml") {}

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; } // there is no game to reset
    std::string_view name() const override { return "shelf"; }
    ScreenFrame frame(Size) override { return {}; }

private:
    Page page_;
};

} // namespace tavrel
