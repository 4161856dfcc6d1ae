#pragma once

#include <functional>
#include <string>

#include "game/render/text/text_box.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/start/save_prompt.h"

namespace tavrel {

/// Saves the game before something that cannot be undone, if the player agrees.
class SaveQuestion : public MenuPart {
public:
    /// `decided` hears whether the game was saved.
    SaveQuestion(MenuScreen& menu, Gen2SavePrompt::Kind kind, std::function<void(bool)> decided,
                 std::function<Result()> write);

    /// What happens as soon as saving begins.
    void when_saving(std::function<void()> call) { saving_ = std::move(call); }

    /// Its last words stay for so many frames.
    void linger(int frames) { linger_ = frames; }

    bool press(Button button) override;
    void advance_frame() override;
    std::vector<Layer> layers(const MenuOver& over) const override;

protected:
    /// Who speaks; null while nothing is said.
    const Gen2TextBox* speaker() const { return printed_.empty() ? nullptr : &box_; }

    /// Of the answers YES and NO; -1 while there is nothing to answer.
    int answer_cursor() const {
        return prompt_.asks() && !box_.has_text_left() ? prompt_.cursor() : -1;
    }

private:
    void follow();
    void end();

    Gen2SavePrompt prompt_;
    std::function<void(bool)> decided_;
    std::function<void()> saving_;
    std::string printed_; ///< the text that the box was given last
    Gen2TextBox box_;
    int linger_ = 0;
    Connection drawn_;
};

} // namespace tavrel
