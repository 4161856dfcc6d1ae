#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/render/overlay_stack.h"
#include "game/world/beginnings/intro_steps.h"
#include "services/game_runtime.h"

namespace tavrel {

class GenderScreen;
class Gen2SaveStore;
class ProfessorSpeech;
struct Services;

/// From "new game" to a stored game that stands at home: what the cartridge shows when it is
/// switched on, gender and clock where the edition asks for them, then the professor's speech.
///
/// Whoever opens it goes on to the world when it has finished, or back when it has failed.
class NewGameScreen : public HandheldScreen {
public:
    NewGameScreen(const Services& services, const GameData& data, Gen2SaveStore& store,
                  Gen2GameRuntime::PendingNewGame request);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override { overlays_.release_button(button); }
    void show(ScreenHost& host) override { overlays_.show(host); }
    std::string_view name() const override { return "new game"; }

    /// What runs: "opening", "gender", "clock" or "speech".
    const HandheldScreen* part() const { return overlays_.top(); }

    Signal<const std::shared_ptr<Gen2SaveData>&> finished; ///< the game is stored and selected
    Signal<const std::string&> failed;                     ///< why there is none

private:
    void switch_on();
    void ask_gender();
    void set_clock();
    void speak();
    void store_game();

    const Services& services_;
    const GameData& data_;
    Gen2SaveStore& store_;
    Gen2GameRuntime::PendingNewGame request_;

    bool started_ = false, female_ = false;
    int hour_ = 10, minute_ = 0;
    std::int64_t clock_set_ = 0; ///< when it was that time, by the host's clock

    OverlayStack overlays_;
    IntroSteps steps_;
    GenderScreen* gender_ = nullptr;
    ProfessorSpeech* speech_ = nullptr;
};

} // namespace tavrel
