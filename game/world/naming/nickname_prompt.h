#pragma once

#include <functional>
#include <string>

#include "game/core/signal.h"
#include "game/render/overlay_stack.h"
#include "game/world/naming/conversation.h"

namespace tavrel {

class Gen2MenuTransition;

/// A creature that the player has got, and how its naming is talked about.
struct NicknameRequest {
    int species = 0, dvs = -1;
    std::string question{}; ///< nothing: whether the received creature shall have a nickname
    std::string before{};   ///< comes first
    bool refused = false;   ///< `before` is all there is to say: nothing is named
    bool forced = false;    ///< the keyboard opens without a question
    bool comes_back = true; ///< from the keyboard, with a fade, to what lay behind it
    std::function<std::string(std::string_view name)> after{}; ///< the last word, if there is one
};

/// Asks whether a creature shall have a nickname, and for it.
class NicknamePrompt : public HandheldScreen {
public:
    /// The transition, if there is one, leads from the map to the keyboard and back.
    NicknamePrompt(const Services& services, const GameData& data, NicknameRequest request,
                   Gen2MenuTransition* transition = nullptr);

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "nickname"; }

    /// YES and NO stand there. What is said before and after is read with A alone.
    bool choosing() const { return overlays_.empty() && talk_.choosing(); }

    bool typing() const { return !overlays_.empty(); } ///< the keyboard covers all

    /// The nickname, or the species' name; nothing where nothing was named.
    Signal<const std::string&> closed;

private:
    void begin();
    void answer(bool yes);
    void open_keyboard();
    void say_after();
    void finish();

    const Services& services_;
    const GameData& data_;
    NicknameRequest request_;
    Gen2MenuTransition* transition_;
    std::string name_;
    Conversation talk_;
    OverlayStack overlays_;
    bool started_ = false;
};

} // namespace tavrel
