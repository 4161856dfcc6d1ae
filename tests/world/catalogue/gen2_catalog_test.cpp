/*
 * Builds a country of one map in which three gifts depend on one another, and checks both the rows
 * the catalogue reads from its scripts and the search that decides whether it can be finished. The
 * friend gives the machine and sends the guard away, the leader behind the guard gives the badge,
 * and machine and badge together open the water to the hermit. The tests patch single rows, in the
 * game's content or just for one question, and watch what stays within reach.
 */
#include <gtest/gtest.h>

#include "game/world/catalogue/catalog.h"
#include "game/world/catalogue/progression.h"
#include "game/world/rules/field/field_moves.h"
#include "test_game/test_maps.h"
#include "test_game/test_scripts.h"

namespace tavrel {

namespace {

// The script text in the constructor writes 245, 5, 30 and 300 as plain numbers, so a change here
// has to be made there as well.
constexpr int HM_SURF = 245, TEA = 5, SURF_BADGE = 3, SURF_FLAG = 30, GUARD_LEFT = 300;

/// The player's room, a room behind a guard, and an island:
class SmallCountry {
public:
    SmallCountry() {
        List moves;
        for (int machine = 1; machine <= 57; ++machine) {
            // Machine 53 alone teaches Surf; the others teach move 1.
            moves.push_back(machine == 53 ? Gen2WorldFieldMove::MOVE_SURF : 1);
        }
        cartridge.section(RomCache::TMHM_MOVES, moves);
        for (int item = 1; item <= 250; ++item) {
            cartridge.item(item);
        }
        at = add_scripts(cartridge, R"(
script guard
    end
script friend
    giveitem 245 1
    setevent 300
    end
script leader
    setflag 30
    end
script hermit
    checkevent 301
    iftrue thanks
    giveitem 5 2
    setevent 301
    end
script thanks
    end
)");
        home.events.objects = {
            {.cell = {6, 2}, .movement = 6, .script = at["guard"], .event_flag = GUARD_LEFT},
            {.cell = {1, 1}, .movement = 6, .script = at["friend"]},
            {.cell = {8, 1}, .movement = 6, .script = at["leader"]},
            {.cell = {2, 7}, .movement = 6, .script = at["hermit"]},
        };
        add_map(cartridge, home);
        game.emplace(cartridge.build(world_catalogs()));
    }

    // An id points at the command that gives, so offset is the distance in bytes from the script's
    // label to that command.
    std::int64_t check(CheckKind kind, const char* script, int offset = 0) {
        return script_check_id(kind, SCRIPT_BANK, at[script] + offset);
    }

    TestGameBuilder cartridge{"quenloe"};
    std::map<std::string, int, std::less<>> at;
    // Column 6 is open only in row 2, where the guard stands. Rows 4 and 5 are water from column 0
    // to 5, and the hermit stands below them.
    TestMap home{{24, 7},
                 {"......#...", "......#...", "..........", "......#...", "~~~~~~####",
                  "~~~~~~####", "......####", "......####"}};
    // Filled at the end of the constructor, since the game is built from the finished cartridge.
    std::optional<TestGame> game;
};

TEST(Gen2WorldCatalog, KnowsWhatPlacesGiveAndWhen) {
    SmallCountry country;
    const Gen2WorldCatalog& catalog = *country.game.value()->catalog();
    EXPECT_EQ(catalog.rows()->rows.size(), 3u);
    // The checkevent and iftrue before giveitem take six bytes together.
    const std::int64_t tea = country.check(CheckKind::ITEM, "hermit", 6);
    const SharedRecord row = catalog.check(tea);
    ASSERT_TRUE(row);
    EXPECT_EQ(int_of(*row, "item"), TEA);
    EXPECT_EQ(int_of(*row, "quantity"), 2);
    EXPECT_EQ(value_of(*row, "requires"), (List{Record{{"event", 301}, {"clear", true}}}));
    EXPECT_EQ(value_of(*row, "map"), (List{24, 7}));
    EXPECT_EQ(value_of(*row, "cell"), (List{2, 7}));
    EXPECT_EQ(int_of(*catalog.check(country.check(CheckKind::BADGE, "leader")), "badge"),
              SURF_BADGE);

    country.game->content().patch("check", "mod", tea, {{"item", 9}});
    EXPECT_EQ(int_of(*catalog.check(tea), "item"), 9);
    const auto stored = CheckRows::from_value(catalog.rows()->to_record());
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->to_record(), catalog.rows()->to_record());
    EXPECT_EQ(int_of(*stored->rows.at(tea), "item"), TEA) << "a mod's changes are never stored";
    // Each round spoils a fresh copy in one field, so neither refusal can hide behind the other.
    for (const auto& [field, value] : {std::pair("version", Value(5)), {"rows", Value(List())}}) {
        Record broken = catalog.rows()->to_record();
        broken[field] = value;
        EXPECT_FALSE(CheckRows::from_value(broken)) << field;
    }
}

TEST(Gen2WorldProgression, TellsWhetherAPlacementCanBePlayed) {
    SmallCountry country;
    const Gen2WorldProgression progression(*country.game.value());
    const std::int64_t machine = country.check(CheckKind::ITEM, "friend"),
                       badge = country.check(CheckKind::BADGE, "leader"),
                       tea = country.check(CheckKind::ITEM, "hermit", 6);
    const PlacementVerdict own = progression.validate();
    EXPECT_TRUE(own.ok);
    EXPECT_EQ(own.reached, 3);
    EXPECT_EQ(own.critical, 2);

    // With the machine on the island, the water that has to be crossed to reach it stays closed,
    // so only two of the three checks are reached.
    const PlacementVerdict lost =
        progression.validate({{machine, {{"item", TEA}}}, {tea, {{"item", HM_SURF}}}});
    EXPECT_EQ(lost.to_record(),
              (Record{{"ok", false},
                      {"reason", "unreachable_check"},
                      {"reached", 2},
                      {"critical", 2},
                      {"missing", Record{{"check", tea},
                                         {"kind", "item"},
                                         {"requirement", Record{{"map", List{24, 7}}}}}}}));

    // Badge 0 takes the place of badge 3, and the id -1, which no row has, must not show up among
    // the reached checks.
    const Gen2WorldProgression::Patches other_badge{{badge, {{"badge", 0}}}, {-1, {{"item", 1}}}};
    using Ids = std::vector<std::int64_t>;
    EXPECT_EQ(progression.reachable(other_badge), (Ids{machine, badge}));
    // A player who starts with badge 3 does not need the leader's and reaches the hermit with the
    // machine alone.
    EXPECT_EQ(progression.reachable(other_badge, {.badges = {SURF_BADGE}}),
              (Ids{machine, tea, badge}));
    const PlacementVerdict gone = progression.validate(other_badge);
    EXPECT_FALSE(gone.ok) << "nobody gives it any more";
    EXPECT_EQ(gone.requirement, (Record{{"badge", SURF_BADGE}}));
    EXPECT_TRUE(progression.validate().ok) << "what was asked before leaves no trace";
}

} // namespace

} // namespace tavrel
