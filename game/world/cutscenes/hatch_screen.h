#pragma once

#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/picture/pic_animation.h"
#include "game/render/picture/wave.h"
#include "game/world/naming/conversation.h"
#include "game/world/rules/creatures/party_steps.h"

namespace tavrel {

class Gen2MenuTransition;
class NicknamePrompt;

/// Eggs hatch, one after the other, and each creature may get a name. The eggs of the save have
/// hatched already.
class HatchScreen : public HandheldScreen {
public:
    struct Look {
        Palette shell;       ///< colours of the splinters: an object's on the map
        bool forced = false; ///< every creature gets a name without a question
        Gen2MenuTransition* transition = nullptr;
    };
    HatchScreen(const Services& services, const GameData& data, std::vector<Hatched> hatched,
                Look look);
    ~HatchScreen() override;

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "hatching"; }

    Signal<int, const std::string&> named; ///< a member of the party, and what it is called
    Signal<> closed;

private:
    enum class Phase { TALK, DARK, STILL, WOBBLE, BREAK, ALIVE, CRY };
    struct Splinter;

    const Hatched& hatched() const { return hatched_[index_]; }
    void begin();
    void go_to(Phase phase);
    void wobble();
    void start_pass();
    void fly_apart();
    void come_alive();
    void animate();
    void say_hatched();
    void ask_name();

    void play(int effect);
    void show_egg(int shift);
    void show_hatchling();
    void show_shade(const PixelBuffer& shades, const Palette& colors, Point at);
    void draw_shell();
    void stamp(PixelBuffer& into, int tile, int x, int y, int flips) const;

    const Services& services_;
    const GameData& data_;
    SoundPort& sound_;
    std::vector<Hatched> hatched_;
    Look look_;
    std::size_t index_ = 0;
    bool over_ = false;

    Conversation talk_;
    std::unique_ptr<NicknamePrompt> naming_;
    Phase phase_ = Phase::TALK;
    int frame_ = 0; ///< of the phase
    int pass_ = 0, cracks_ = 0, shift_ = 0;
    SoundWatch watch_;
    Wave wave_;
    Gen2PicAnimation animation_;
    PixelBuffer strip_;

    bool opened_ = false; ///< the map is out of sight
    Layer picture_, shell_;
};

} // namespace tavrel
