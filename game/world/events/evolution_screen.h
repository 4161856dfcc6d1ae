#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/growth/evolution.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/picture/pic_animation.h"
#include "game/render/text/text_box.h"

namespace tavrel {

struct Services;

/// Creatures evolve, one after the other, as both generations show it. The owner changes the
/// creatures: it is told about each when its turn is over.
class EvolutionScreen : public HandheldScreen {
public:
    static constexpr int MUSIC = 34;

    EvolutionScreen(const Services& services, const GameData& data,
                    std::vector<EvolutionPlan> plans);

    /// Waits after the creature whose turn is over, for as long as its owner teaches it moves. May
    /// be called from `resolved`.
    void hold() { held_ = true; }
    void resume();

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::vector<Layer> layers() const; ///< the same for a menu; on the map only the text
    std::string_view name() const override { return "evolution"; }

    Signal<const EvolutionPlan&, bool> resolved; ///< the second tells that B has stopped it
    Signal<> closed;                             ///< the map's music is to return

private:
    /// What happens next, once the text stands and so many frames or a sound are over.
    using Next = void (EvolutionScreen::*)();
    void after(int frames, Next next);
    void after_sound(Next next);

    const EvolutionPlan& plan() const { return plans_[plan_]; }
    int shown_species() const { return new_shown_ ? plan().new_species : plan().old_species; }

    // Both generations
    void begin();
    void open();
    void play_music();
    void start_flashing();
    void flash(bool b);
    void next_pass();
    void cancel();
    void say_stopped();
    void rest();
    void finish();
    void go_on();

    // The second
    void sparkle();
    void come_alive();
    void animate();
    void congratulate();

    // The first
    void gen1_load();
    void gen1_appear();
    void gen1_settle();
    void gen1_congratulate();
    void gen1_jingle();
    void put_in_force(const Palette& colors);

    std::string cartridge_text(std::string_view name, std::string_view creature) const;
    void say(const std::string& text, bool waits = false);
    void play(int effect); ///< by the generation's own number
    void cry(int species);
    void show_stage(bool is_new);
    Palette colors_of(int species) const;

    const GameData& data_;
    const bool gen1_;
    SoundPort& sound_;
    std::vector<EvolutionPlan> plans_;
    std::size_t plan_ = 0;
    bool held_ = false, waiting_ = false, over_ = false;

    Gen2TextBox box_;
    Next next_ = nullptr;
    int frames_ = 0;
    bool waits_for_sound_ = false;
    SoundWatch watch_;
    bool b_pressed_ = false, canceled_ = false, stopped_ = false;

    int pass_ = 0, pass_frame_ = 0; ///< in which old and new change places; pass 0: they do not
    bool new_shown_ = false;
    Gen2PicAnimation animation_;
    PixelBuffer strip_; ///< that the animation takes its tiles from

    bool opened_ = false; ///< the map is out of sight
    Palette colors_;      ///< first generation: of the whole screen
    Layer picture_;
};

} // namespace tavrel
