#pragma once

#include <memory>
#include <string>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/world/naming/naming_keyboard.h"

namespace tavrel {

struct Services;

/// What is to be named, and how the keyboard asks.
struct NamingRequest {
    static constexpr int RIVAL_SPRITE = 4, BALL_SPRITE = 84; ///< icons of rivals and boxes

    NamingKeyboard::Kind kind = NamingKeyboard::Kind::PLAYER;
    std::string prompt;
    int species = 0, dvs = -1; ///< of a creature: its icon and, with known values, its gender
    int sprite = 0;            ///< the icon of anybody else
};

/// The naming keyboard over the whole screen.
class NamingScreen : public HandheldScreen {
public:
    /// Null where the cartridge lacks its letters or tiles.
    static std::unique_ptr<NamingScreen> open(const Services& services, const GameData& data,
                                              NamingRequest request);

    const NamingKeyboard& keyboard() const { return keyboard_; }

    /// While its owner fades. Without four colours it is black on white.
    void set_colors(const Palette& colors);

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    Layer layer(); ///< the same for an owner that shows it itself
    std::string_view name() const override { return "naming"; }

    Signal<const std::string&> closed; ///< what was typed

private:
    NamingScreen(const Services& services, const GameData& data, NamingRequest request,
                 std::unique_ptr<Gen2NamingPage> page);

    NamingView view() const;

    const GameData& data_;
    NamingRequest request_;
    std::unique_ptr<Gen2NamingPage> page_;
    NamingKeyboard keyboard_;
    SharedBytes species_icon_;
    Palette colors_;
    SharedPicture picture_; ///< null: to be drawn
};

} // namespace tavrel
