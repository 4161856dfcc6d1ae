#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/save/save_data.h"
#include "game/world/screen/world_screen.h"
#include "test_game/test_services.h"
#include "tests/world/small_world.h"

namespace tavrel {

/// The world screen over a little country, played button by button.
class PlayedWorld {
public:
    explicit PlayedWorld(SmallWorld& country, MapId map, Cell cell,
                         std::shared_ptr<Gen2SaveData> save = {}, ModHooks* mods = nullptr);

    void frames(int count);
    void press(Button button); ///< and waits until its work is done
    void let_go(Button button) { screen_->release_button(button); }
    void hold(Button direction, int frames);
    void turn(Button direction);                         ///< without a step
    bool reset() { return screen_->claim_soft_reset(); } ///< by the four buttons; false: at once

    /// What is no button.
    bool send(const InputEvent& event) { return screen_->handle_input(event); }

    void fill_window() {
        services.options.screen_fill = true;
        screen_->frame({ScreenHost::WIDTH, ScreenHost::HEIGHT});
    }
    Picture look(); ///< at the handheld's picture

    /// Reads on until nothing is said any more; all that stood in the text box.
    std::vector<std::string> read();

    WorldStage& stage() { return screen_->stage(); }
    Overworld& world() { return stage().world; }

    /// Hears which song was played last, and all effects that no more urgent one keeps away.
    struct Ear : SilentPort {
        SoundResult play(const Sound& sound) override {
            if (sound.kind == SoundKind::MUSIC || sound.kind == SoundKind::BATTLE_MUSIC) {
                music = sound;
            } else if (left == 0 || sound.kind != SoundKind::EFFECT ||
                       sound.index <= effects.back()) {
                effects.push_back(sound.index);
                left = effect_frames;
            }
            return {};
        }
        bool still_waiting(SoundWatch&, bool is_music) override {
            return (is_music && songs_last) || (left > 0 && --left > 0);
        }
        bool fade_to(const Sound& sound, int) override {
            music = sound;
            return true;
        }
        Sound music;
        std::vector<int> effects;
        int effect_frames = 0; ///< how long each lasts
        int left = 0;
        bool songs_last = false; ///< for ever
    } ear;
    TestServices services{ear};

private:
    std::unique_ptr<Gen2WorldScreen> screen_;
};

} // namespace tavrel
