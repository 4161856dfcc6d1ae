#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/overlay_stack.h"
#include "game/render/text/text_box.h"
#include "game/world/beginnings/intro_steps.h"
#include "game/world/beginnings/speech_habits.h"

namespace tavrel {

class NameChoiceScreen;
class NamingScreen;

/// The professor welcomes the player, who is named, and in the first generation a rival too.
class ProfessorSpeech : public HandheldScreen {
public:
    /// Null where the cartridge lacks one of its texts.
    static std::unique_ptr<ProfessorSpeech> open(const Services& services, const GameData& data,
                                                 bool female);

    const std::string& player_name() const { return player_name_; }
    const std::string& rival_name() const { return rival_name_; } ///< first generation

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "speech"; }

    Signal<> finished;

private:
    /// Something in shades whose colours fade.
    struct Figure {
        PixelBuffer shades;
        Palette colors;
        bool sprite = false; ///< its lightest shade is clear
        int order = -1;      ///< in which the picture was made
        SharedPicture picture;

        const SharedPicture& faded(int order);
    };

    ProfessorSpeech(const Services& services, const GameData& data, bool female);

    bool speaking() const { return beat_ < habits_.beats.size(); } ///< not yet leaving
    const SpeechBeat& beat() const { return habits_.beats[beat_]; }

    void start_music();
    void show_beat();
    void print();
    void advance();
    void next_beat();

    void show_picture(const SpeechBeat& beat);
    void show_trainer(int trainer_class);
    void show_figure(PixelBuffer shades, Palette colors, bool mirrored = false);
    void show_player();

    void propose_names();
    void ask_name();
    void take_name(const std::string& entered);
    void close_keyboard();
    void come_back_from_white();
    std::string& asked_name();

    void shrink(int stage);
    void stand_on_the_map();
    bool cry_is_due() const;

    const Services& services_;
    const GameData& data_;
    const SpeechHabits& habits_;
    const bool female_;
    std::size_t beat_ = 0;

    Palette text_colors_;
    Figure picture_, sprite_;
    int pad_ = 0; ///< empty columns before the picture
    bool hidden_ = false;

    Gen2TextBox box_;
    std::unique_ptr<SoundPort> sound_;
    IntroSteps steps_;
    OverlayStack overlays_;
    NameChoiceScreen* choices_ = nullptr;
    NamingScreen* keyboard_ = nullptr;

    bool cried_ = false, crying_ = false;
    SoundWatch cry_;
    std::string player_name_, rival_name_;
};

} // namespace tavrel
