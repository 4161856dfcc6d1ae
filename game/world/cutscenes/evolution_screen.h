#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/signal.h"
#include "game/core/sound/gen2_music.h"
#include "game/core/sound/sound_port.h"
#include "game/growth/evolution.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/text/text_box.h"

namespace tavrel {

class InputGate;
struct Services;

/// Creatures evolve, one after the other. The owner changes the creatures: it is told about each
/// when its turn is over.
///
/// Here stands the way that both generations go. How old and new change places and what comes of
/// it is told by a class of each.
class EvolutionScreen : public HandheldScreen {
public:
    static constexpr int MUSIC = Gen2Music::MUSIC_EVOLUTION;

    static std::unique_ptr<EvolutionScreen> open(const Services& services, const GameData& data,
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

protected:
    /// In each pass the old species stands for a while, and then both change places ever more
    /// often.
    struct Passes {
        int count, frames;
    };
    EvolutionScreen(const Services& services, const GameData& data,
                    std::vector<EvolutionPlan> plans, Passes passes);

    // What a generation tells, in this order.

    virtual std::string evolving_text() const = 0;
    virtual void appear() = 0;                 ///< the map is gone; leads to play_music()
    virtual void darken() {}                   ///< before the passes
    virtual void change_places(int since) = 0; ///< frames since it stood; leads to next_pass()
    virtual void settle() = 0;                 ///< the new species is there; leads to rest()
    virtual void calm_down() = 0;              ///< or the old one remains; leads to say_stopped()
    virtual std::string stopped_text() const = 0;

    void play_music();
    void next_pass();
    void say_stopped();
    void rest();

    /// What happens next, once the text stands and so many frames or a sound are over.
    template <typename Screen>
    void after(int frames, void (Screen::*next)()) {
        frames_ = frames;
        next_ = static_cast<Next>(next);
    }
    template <typename Screen>
    void after_sound(void (Screen::*next)()) {
        waits_for_sound_ = true;
        watch_ = {};
        next_ = static_cast<Next>(next);
    }

    const EvolutionPlan& plan() const { return plans_[plan_]; }
    const GameData& data() const { return data_; }
    int pass() const { return pass_; }

    void say(const std::string& text, bool waits = false);
    void hide_text() { box_.visible = false; }
    void play(int effect); ///< by the cartridge's own number
    void stop_music();
    void cry(int species);

    void show_stage(bool is_new);
    void change_stage() { show_stage(!new_shown_); }
    void show_picture(Picture picture);
    Palette colors_of(int species) const;
    void color_screen(const Palette& colors); ///< all of it; otherwise only the creature has any

private:
    using Next = void (EvolutionScreen::*)();

    int shown_species() const { return new_shown_ ? plan().new_species : plan().old_species; }

    void begin();
    void leave_map();
    void start_flashing();
    void flash(bool b); ///< B stops it, held or just pressed
    void cancel();
    void finish();
    void go_on();

    const GameData& data_;
    SoundPort& sound_;
    const InputGate& input_;
    std::vector<EvolutionPlan> plans_;
    std::size_t plan_ = 0;
    bool held_ = false, waiting_ = false, over_ = false;

    Gen2TextBox box_;
    Next next_ = nullptr;
    int frames_ = 0;
    bool waits_for_sound_ = false;
    SoundWatch watch_;
    bool b_pressed_ = false, canceled_ = false, stopped_ = false;

    const Passes passes_;
    int pass_ = 0, pass_frame_ = 0; ///< pass 0: nothing changes places
    bool new_shown_ = false;

    bool opened_ = false; ///< the map is out of sight
    Palette colors_;      ///< of the whole screen, if it has any
    Layer picture_;
};

} // namespace tavrel
