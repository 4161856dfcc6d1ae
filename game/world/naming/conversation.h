#pragma once

#include <functional>
#include <string>

#include "game/render/menu/menu_page.h"
#include "game/render/menu/yes_no.h"
#include "game/render/text/text_box.h"

namespace tavrel {

class ScreenHost;

/// Somebody says something or asks for YES or NO. What follows may say the next thing.
///
///     talk.ask("Give it a name?", [this](bool yes) { ... });
class Conversation {
public:
    Conversation(const Services& services, const GameData& data);

    /// Goes on when the player has read it all.
    void say(const std::string& text, std::function<void()> read);

    /// Goes on as soon as it stands there.
    void tell(const std::string& text, std::function<void()> printed);

    void ask(const std::string& question, std::function<void(bool)> answered);

    bool choosing() const { return mode_ == Mode::ASKS && !box_.has_text_left(); }

    void hide();

    void advance_frame();
    bool handle_button(Button button);
    void show(ScreenHost& host) const;

    const Gen2TextBox& box() const { return box_; }

private:
    enum class Mode { SILENT, SAYS, TELLS, ASKS };
    void start(Mode mode, const std::string& text);
    void go_on();
    void draw_choice();

    const GameData& data_;
    SoundPort& sound_;
    Gen2TextBox box_;
    std::shared_ptr<const Gen2MenuPage> page_;
    Mode mode_ = Mode::SILENT;
    YesNo choice_;
    Layer choice_layer_;
    std::function<void()> next_;
    std::function<void(bool)> answered_;
};

} // namespace tavrel
