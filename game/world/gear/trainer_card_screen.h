#pragma once

#include <array>
#include <memory>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/trainer_card_page.h"

namespace tavrel {

class Gen2SaveData;
struct Overworld;
struct Services;

/// The player's card: figures on one side, leaders and their badges on the other. The first
/// generation's has one side.
class TrainerCardScreen : public HandheldScreen {
public:
    /// Null where the cartridge lacks the card.
    static std::unique_ptr<TrainerCardScreen> open(const Services& services, const GameData& data,
                                                   const Gen2SaveData& save,
                                                   const Overworld& world);

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "trainer card"; }

    Signal<> closed;

private:
    struct Habits;

    using Side = Gen2TrainerCardPage::Side;
    using Badges = std::array<bool, 8>;

    /// What changes while it lies there.
    struct Shown {
        Side side = Side::STATUS;
        int phase = -1; ///< of the colon, or of the badges that turn
        int minutes = 0;
        bool operator==(const Shown&) const = default;
    };

    TrainerCardScreen(const Services& services, const GameData& data, const Gen2SaveData& save,
                      const Overworld& world, std::unique_ptr<Gen2TrainerCardPage> page);

    Shown now() const;
    TrainerCard card() const;
    Badges badges() const;
    void stamp_badges(Picture& picture, int phase) const;

    const GameData& data_;
    const Gen2SaveData& save_;
    const Overworld& world_;
    const Habits& habits_;
    std::unique_ptr<Gen2TrainerCardPage> page_;
    Side side_ = Side::STATUS;
    Shown shown_;
    SharedPicture picture_;
};

} // namespace tavrel
