/*
 * Places the pictures of people and creatures that stand on maps, and the table by which the game
 * finds them by number. write_first_walkers() gathers people, creatures and, in the third edition,
 * the companion and its rider, and passes those of the right size to a Numbering. This gives out
 * numbers, places the pictures and remembers the names; write_records() has to come last, because
 * it fills the gaps with walkers already named. The order of the list matters: who comes first is
 * served first while there is room.
 */
#include <algorithm>

#include "cartridge_kit/gen1/world/first_world.h"
#include "cartridge_kit/land/walkers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/sprites.h"
#include "game/gen1/layout/field_effects.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

constexpr int PLAYER = 1, SURFER = 60;
constexpr std::size_t WALKING_PICTURES = 6;
constexpr std::string_view BICYCLE = "boy_cycling", COMPANION = "BROLLYFROG";
constexpr std::string_view FROG_RIDER = "frog_rider";

/// People whom the game knows by number.
struct Known {
    std::string_view name;
    int number;
    bool third = false; ///< only in the third edition
};
// Numbering::add() keeps these numbers free for their owners. Outside the third edition, the last
// two are open to others.
constexpr Known KNOWN[] = {{"boy", PLAYER},
                           {"surfer", SURFER},
                           {"VANECROW", Gen1Layout::SPRITE_BIRD},
                           {FROG_RIDER, 52, true},
                           {COMPANION, 61, true}};

KitBlock pictures_of(const Walker& walker) {
    KitBlock pictures;
    for (const PixelBuffer& picture : walker.pictures) {
        pictures.add(VellTiles::encode_tiles(picture));
    }
    return pictures;
}

/// Creatures look the same from everywhere, and hop.
std::vector<Walker> read_creatures(Gen1Kit& kit) {
    constexpr int SIDE = 16, FACINGS = 3;
    std::vector<Walker> creatures;
    for (const CreatureIcon& icon : read_icons(kit)) {
        Walker creature{.kind = Walker::Kind::WALKING};
        for (std::size_t picture = 0; picture < WALKING_PICTURES; ++picture) {
            PixelBuffer frame(SIDE, SIDE);
            // Pictures 0 to 2 show the upper half of the icon, from row 0, and pictures 3 to 5 the
            // lower half, from row 16.
            frame.blit(icon.picture, {0, picture < FACINGS ? 0 : SIDE, SIDE, SIDE}, 0, 0);
            creature.pictures.push_back(std::move(frame));
        }
        // Creatures that share an icon become walkers of their own, so each of them asks for a
        // number.
        for (const std::string& name : icon.creatures) {
            creature.name = name;
            creatures.push_back(creature);
        }
    }
    return creatures;
}

/// Whoever crosses the water on the companion's back: his head, and its own below.
Walker rider(const Walker& player, const Walker& companion) {
    // Rows 0 to 9 are the player's, and rows 10 to 15 are the companion's rows 6 to 11. Both
    // walkers must bring six pictures; read_companion() sees to that for the companion.
    constexpr int SIDE = 16, HEAD = 10, EYES = 6;
    Walker rider{.name = std::string(FROG_RIDER), .kind = Walker::Kind::WALKING};
    for (std::size_t picture = 0; picture < WALKING_PICTURES; ++picture) {
        PixelBuffer both(SIDE, SIDE);
        both.blit(player.pictures[picture], {0, 0, SIDE, HEAD}, 0, 0);
        both.blit(companion.pictures[picture], {0, EYES, SIDE, SIDE - HEAD}, 0, HEAD);
        rider.pictures.push_back(std::move(both));
    }
    return rider;
}

/// The third edition's companion, and whoever rides it.
void add_companion(Gen1Kit& kit, std::vector<Walker>& all) {
    const auto player = std::ranges::find(all, "boy", &Walker::name);
    if (player == all.end()) {
        return kit.complain("walkers.txt: Nobody rides the companion.");
    }
    Walker companion{.name = std::string(COMPANION),
                     .kind = Walker::Kind::WALKING,
                     .pictures = read_companion(kit)};
    // The rider is drawn before anything is added, because push_back() may move the list and leave
    // player pointing nowhere.
    Walker both = rider(*player, companion);
    all.push_back(std::move(both));
    all.push_back(std::move(companion));
}

/// Gives numbers to all for whom there is room: below a certain one everybody walks.
class Numbering {
public:
    /// The player's bicycle lies right in front of the player.
    Numbering(Gen1Kit& kit, KitBlock bicycle) : kit_(kit), bicycle_(std::move(bicycle)) {}

    // A walker for whom there is no room gets no number, no name and no pictures, and nobody
    // complains.
    void add(const Walker& walker) {
        // The count of pictures decides here, not the walker's kind.
        const bool walks = walker.pictures.size() == WALKING_PICTURES;
        int number = walks ? PLAYER : first_still();
        if (const Known* known = find_known(&Known::name, walker.name)) {
            number = known->number;
        } else {
            // Passes over numbers already given and those kept for known people. As 1 is the
            // player's, other walkers start at 2 at the earliest.
            while (names_.contains(number) || find_known(&Known::number, number)) {
                ++number;
            }
        }
        // Those who walk must stay below first_still(), while those who stand still may go up to
        // count() itself. Known numbers have to pass this too.
        if (number < (walks ? first_still() : count() + 1)) {
            names_[number] = walker.name;
            kit_.names.add("sprite", walker.name, number);
            // The mark is set after the bicycle, so the label points at the player's own pictures
            // and the bicycle lies just before them.
            KitBlock pictures = number == PLAYER ? bicycle_ : KitBlock();
            pictures.mark("walkers." + walker.name);
            pictures.add(pictures_of(walker));
            kit_.place("walkers.number." + std::to_string(number), std::move(pictures));
        }
    }

    /// Numbers that nobody has look like the first of their kind.
    void write_records() const {
        using namespace Gen1Layout;
        KitBlock records;
        for (int number = PLAYER; number <= count(); ++number) {
            const bool still = number >= first_still();
            const auto own = names_.find(number);
            // The player and the first still number must have names by now, since a gap takes its
            // label from one of them without a test.
            const std::string label =
                "walkers." +
                (own != names_.end() ? own : names_.find(still ? first_still() : PLAYER))->second;
            records.add_address(label);
            records.add((still ? SPRITE_STILL_TILES : SPRITE_WALKING_TILES) *
                        VellTiles::TILE_BYTES);
            records.add_bank(label);
        }
        kit_.place("@overworld_sprites", std::move(records));
    }

private:
    // type_identity_t keeps the second argument out of deduction. Value comes from the field
    // alone, so a std::string can be looked up in a string_view field.
    template <typename Value>
    const Known* find_known(Value Known::*field, std::type_identity_t<Value> value) const {
        const auto* found = std::ranges::find(KNOWN, value, field);
        return found != std::end(KNOWN) && (kit_.third() || !found->third) ? found : nullptr;
    }
    int first_still() const { return Gen1Layout::first_still_sprite(kit_.id()); }
    int count() const { return Gen1Layout::sprite_count(kit_.id()); }

    Gen1Kit& kit_;
    const KitBlock bicycle_;
    std::map<int, std::string> names_;
};

} // namespace

// Answers with six pictures in any case, blank ones after the complaint, so that rider() can count
// on them.
std::vector<PixelBuffer> read_companion(Gen1Kit& kit) {
    const std::vector<SourceLine> lines = kit.country("first/companion.txt");
    for (const Statement& statement : statements_of(lines)) {
        if (statement.text == "walks") {
            std::vector<PixelBuffer> pictures = read_small_pictures(statement.below);
            if (pictures.size() == WALKING_PICTURES) {
                return pictures;
            }
        }
    }
    kit.complain("first/companion.txt: It walks in six pictures.");
    return std::vector<PixelBuffer>(WALKING_PICTURES, PixelBuffer(16, 16));
}

void write_first_walkers(Gen1Kit& kit) {
    std::vector<Walker> all = read_walkers(kit);
    std::ranges::move(read_creatures(kit), std::back_inserter(all));
    if (kit.third()) {
        add_companion(kit, all);
    }
    // Without a bicycle no walker is placed at all, because the player's block begins with it.
    const auto cycling = std::ranges::find(all, BICYCLE, &Walker::name);
    if (cycling == all.end()) {
        return kit.complain("walkers.txt: Nobody rides a bicycle.");
    }
    Numbering numbering(kit, pictures_of(*cycling));
    for (const Walker& walker : all) {
        // What is drawn thrice, or larger, is for the second generation.
        const bool small = walker.pictures[0].height == 16;
        // The bicycle is already part of the player's block and takes no number.
        if (small && walker.name != BICYCLE &&
            (walker.kind == Walker::Kind::WALKING || walker.kind == Walker::Kind::STILL)) {
            numbering.add(walker);
        }
    }
    numbering.write_records();
}

} // namespace tavrel
