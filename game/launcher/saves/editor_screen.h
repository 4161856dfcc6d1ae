#pragma once

#include "game/launcher/saves/editor_model.h"
#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// The save editor in the window. It edits the session's selected slot.
class EditorScreen : public Screen {
public:
    /// Everything handed in must live longer. `leave` opens the save slots.
    EditorScreen(Gen2GameRuntime& session, Gen2SaveStore& store, const Clock& clock,
                 std::function<void()> leave, Gen2InputRuntime& input, Platform& platform,
                 LauncherKit& kit);

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; } // it would drop what has been changed
    bool claim_closing(const std::function<void()>& close) override {
        return editor_.claim_closing(close);
    }
    std::string_view name() const override { return "save editor"; }
    ScreenFrame frame(Size area) override { return editor_.shell().frame(area); }

    EditorModel& editor() { return editor_; }

private:
    EditorModel editor_;
    Page page_;
    Connection back_;
};

} // namespace tavrel
