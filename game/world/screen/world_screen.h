#pragma once

#include <memory>

#include "game/render/host/handheld_screen.h"
#include "game/world/screen/world_building.h"

namespace tavrel {

/// The screen on which a game is played: the map, and all that opens over it.
///
///     BuiltWorld built = build_world(services, {data, save, &store});
///     if (built) {
///         app.change_screen(... std::make_unique<Gen2WorldScreen>(std::move(built.stage)));
///     }
class Gen2WorldScreen : public HandheldScreen {
public:
    explicit Gen2WorldScreen(std::unique_ptr<WorldStage> stage);
    ~Gen2WorldScreen() override;

    std::string_view name() const override { return "world"; }
    void advance_frame() override;
    void show_between(double share) override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;
    bool claim_soft_reset() override;
    bool claim_closing(const std::function<void()>& close) override;
    std::string readout() const override;

    /// The keys + and -, 0 and the mouse wheel bring the map nearer or further while it fills the
    /// window; others serve developers and mods.
    bool handle_input(const InputEvent& event) override;

    WorldStage& stage() { return *stage_; }

private:
    bool handle_zoom(const InputEvent& event);
    int wheel_steps(double turned);

    std::unique_ptr<WorldStage> stage_;
    Connection view_changed_;
    double wheel_ = 0;           ///< what a touch pad has turned it since the last step
    bool view_outdated_ = false; ///< another was chosen, perhaps by a renderer while it works
};

} // namespace tavrel
