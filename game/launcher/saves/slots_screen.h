#pragma once

#include "game/launcher/files/file_picker.h"
#include "game/launcher/saves/slots_model.h"
#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// What the save-slot screen works on. All of it outlives the screen.
struct SlotsWork {
    Gen2GameRuntime& session;
    Gen2SaveStore& store;
    const EditionFacts& facts;
    const Clock& clock;
    App& app;
    SaveWays ways;
};

/// The save slots in the window, in the launcher's look.
class SlotsScreen : public Screen {
public:
    /// Everything handed in must live longer.
    SlotsScreen(const SlotsWork& work, Gen2InputRuntime& input, Platform& platform,
                LauncherKit& kit);

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; } // no game runs
    std::string_view name() const override { return "saves"; }
    ScreenFrame frame(Size area) override { return slots_.shell().frame(area); }

    SlotsModel& slots() { return slots_; }

private:
    Gen2LauncherFilePicker files_;
    SlotsModel slots_;
    Page page_;
    Connection back_;
};

} // namespace tavrel
