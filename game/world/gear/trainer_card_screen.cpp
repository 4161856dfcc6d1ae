/*
 * Shows the trainer card, turns it over and keeps its moving parts going. Buttons change the side
 * or close the card, while show compares what should be seen now with what was last drawn and
 * repaints when side, phase or minutes differ. The phase is worked out from the world's frame
 * counter, so the screen counts no frames itself. What sets the generations apart is held in one
 * small table, chosen when the screen is built.
 */
#include "game/world/gear/trainer_card_screen.h"

#include "game/core/handheld.h"
#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/screen_palette_data.h"
#include "game/render/picture/pic_image.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/overworld/overworld.h"
#include "game/world/state/progress.h"
#include "game/world/state/state_habits.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// Both cycles last 64 frames, 2 * 32 for the colon and 8 * 8 for the badges, so now() can take one
// remainder for the two. Changing one of these numbers alone would make the other cycle jump.
constexpr int COLON_FRAMES = 32, BADGE_FRAMES = 8, BADGE_LOOKS = 8;

/// Where each badge lies. It turns: its face, its edge and its back, which the last one has too.
constexpr Point BADGES[] = {{16, 88},  {48, 88},  {80, 88},  {112, 88},
                            {48, 112}, {16, 112}, {80, 112}, {112, 112}};
// MIRRORED is a flag laid over a tile number, which works while those numbers stay below 128; the
// highest used is 36 + 3.
constexpr int MIRRORED = 128, TWO_SIDED = 7;

// Gives the first of four tiles, with the flag if they are to be mirrored. Phases 0 and 4 show the
// face, the three after each show the turned looks. Badge 2 runs 8, 32, 36, 32 mirrored, then 8
// again; badge 7 has 28 at phase 0 and 28 mirrored at phase 4.
int badge_look(int badge, int phase) {
    constexpr int TURNED[] = {32, 36, 32 | MIRRORED};
    const int face = 4 * badge;
    return phase % 4 != 0                     ? TURNED[phase % 4 - 1]
           : phase == 4 && badge == TWO_SIDED ? face | MIRRORED
                                              : face;
}

} // namespace

/// In what the cards of the two generations differ.
struct TrainerCardScreen::Habits {
    static const Habits& of(const GameData& data);

    bool two_sided;    ///< the leaders stand on the back, where their badges turn
    bool colon_blinks; ///< in the time played
};

// The tables are static because the screen keeps a reference to the one it gets.
const TrainerCardScreen::Habits& TrainerCardScreen::Habits::of(const GameData& data) {
    static constexpr Habits FIRST_GENERATION = {.two_sided = false, .colon_blinks = false};
    static constexpr Habits SECOND_GENERATION = {.two_sided = true, .colon_blinks = true};
    return data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
}

std::unique_ptr<TrainerCardScreen> TrainerCardScreen::open(const Services& services,
                                                           const GameData& data,
                                                           const Gen2SaveData& save,
                                                           const Overworld& world) {
    auto page = Gen2TrainerCardPage::from_data(data, save.gender == Gen2SaveData::GENDER_FEMALE);
    // The constructor is private, out of reach of make_unique. The screen keeps references to
    // data, save and world, which must outlive it.
    return page ? std::unique_ptr<TrainerCardScreen>(
                      new TrainerCardScreen(services, data, save, world, std::move(page)))
                : nullptr;
}

TrainerCardScreen::TrainerCardScreen(const Services& services, const GameData& data,
                                     const Gen2SaveData& save, const Overworld& world,
                                     std::unique_ptr<Gen2TrainerCardPage> page)
    : HandheldScreen(services.options),
      data_(data),
      save_(save),
      world_(world),
      habits_(Habits::of(data)),
      page_(std::move(page)) {}

bool TrainerCardScreen::handle_button(Button button) {
    const bool leaders = side_ == Side::LEADERS;
    // On a two-sided card A first turns to the leaders and closes from there, while B closes from
    // either side. A result of false means the button had no use here.
    if (button == Button::B || (button == Button::A && (!habits_.two_sided || leaders))) {
        closed();
        return true;
    }
    if (!habits_.two_sided) {
        return false;
    }
    if (!leaders && (button == Button::A || button == Button::RIGHT)) {
        side_ = Side::LEADERS;
        return true;
    }
    if (leaders && button == Button::LEFT) {
        side_ = Side::STATUS;
        return true;
    }
    return false;
}

TrainerCardScreen::Badges TrainerCardScreen::badges() const {
    const int owned = badge_mask(*world_.state, data_.is_quenloe_profile());
    Badges badges{};
    for (int i = 0; i < std::ssize(badges); ++i) {
        // Badge i is the bit i places above first_badge in the mask.
        badges[static_cast<std::size_t>(i)] =
            (owned >> (StateHabits::of(data_).first_badge + i) & 1) != 0;
    }
    return badges;
}

TrainerCardScreen::Shown TrainerCardScreen::now() const {
    const auto frame = static_cast<int>(world_.frame_number % (COLON_FRAMES * 2));
    // At frame 40 the leaders' side is in phase 40 / 8 = 5 and the colon in phase 40 / 32 = 1,
    // which hides it. A card whose colon stands still remains in phase 0.
    const int phase = side_ == Side::LEADERS ? frame / BADGE_FRAMES % BADGE_LOOKS
                      : habits_.colon_blinks ? frame / COLON_FRAMES
                                             : 0;
    // The minutes are included so that a card with a still colon is repainted as time passes.
    return {side_, phase, save_.game_time.minutes};
}

TrainerCard TrainerCardScreen::card() const {
    const Gen2WorldState& state = *world_.state;
    return {.name = save_.player_name,
            .id = save_.player_id,
            .money = state.money(),
            .has_velldex = state.is_engine_flag_active(ENGINE_VELLDEX),
            .caught = static_cast<int>(state.values().caught_species.size()),
            .hours = save_.game_time.hours,
            .minutes = save_.game_time.minutes,
            .colon = shown_.phase == 0,
            .badges = badges()};
}

void TrainerCardScreen::stamp_badges(Picture& picture, int phase) const {
    const TileStrip sheet(data_.pictures().tile_indices("card_badges"));
    const auto colors = Gen2PicImage::lookup(data_.palettes().card_badge_palette());
    const Badges owned = badges();
    for (int badge = 0; badge < std::ssize(owned); ++badge) {
        if (!owned[static_cast<std::size_t>(badge)]) {
            continue;
        }
        const int look = badge_look(badge, phase);
        const bool mirrored = (look & MIRRORED) != 0;
        for (int quarter = 0; quarter < 4; ++quarter) {
            // Mirroring a badge takes two things: its left and right tiles change places here, and
            // each tile is flipped as it is drawn. Either alone would tear the picture apart.
            const int column = mirrored ? 1 - quarter % 2 : quarter % 2;
            Gen2PicImage::blit_tile(
                picture, sheet, (look & ~MIRRORED) + quarter,
                {BADGES[badge].x + column * TILE, BADGES[badge].y + quarter / 2 * TILE}, colors,
                {.flip_x = mirrored, .skip = Gen2PicImage::TRANSPARENT_INDEX});
        }
    }
}

void TrainerCardScreen::show(ScreenHost& host) {
    if (const Shown now = this->now(); !picture_ || now != shown_) {
        // Stored before card() is called, which reads the phase from it.
        shown_ = now;
        Picture picture = page_->picture(card(), side_);
        if (side_ == Side::LEADERS) {
            stamp_badges(picture, now.phase);
        }
        picture_ = share(std::move(picture));
    }
    host.display({picture_});
}

} // namespace tavrel
