#pragma once

#include <memory>
#include <span>
#include <vector>

#include "game/input/button.h"
#include "game/render/page/films/credits_page.h"

namespace tavrel {

class GameData;

/// The ending credits as a cartridge's own script tells them, frame by frame.
class Credits {
public:
    static constexpr int MUSIC = 36, CLOSING_MUSIC = 92; ///< the second as the last page stands

    /// Null where the cartridge has none. In the second generation B hurries them where the player
    /// has seen them before.
    static std::unique_ptr<Credits> make(const GameData& data, bool skippable);
    virtual ~Credits() = default;

    /// What is to be heard from this frame on; FADE_OVER: the closing song.
    enum class Cue { NONE, MUSIC, FADE_OVER };
    virtual Cue advance_frame(std::span<const Button> held) = 0;

    /// Whether the buttons that are held now end them.
    virtual bool may_finish(std::span<const Button> held) const = 0;

    virtual bool music_outlasts() const { return false; }  ///< it goes on over the map
    virtual bool holds_for_sound() const { return false; } ///< until nothing else is heard

    const CreditsView& view() const { return view_; }

protected:
    CreditsView view_;
};

/// The script of the credits, read byte by byte.
class CreditsScript {
public:
    CreditsScript(Bytes script, int end) : script_(std::move(script)), end_(end) {}

    bool empty() const { return script_.empty(); }
    int position() const { return position_; }

    /// Beyond the last byte stands the end.
    int next() {
        const auto at = static_cast<std::size_t>(position_);
        return at < script_.size() ? script_[static_cast<std::size_t>(position_++)] : end_;
    }

private:
    Bytes script_;
    int end_, position_ = 0;
};

inline constexpr int CREDITS_FIRST_ROW = 6, CREDITS_LINE_ROWS = 2;

} // namespace tavrel
