/*
 * Builds a small region whose map scripts are written as Game Boy assembly, has them translated by
 * the importer, and plays one continuous game through it. Free helpers turn recurring script steps
 * into assembler text, and Story places that text in one bank, with a slot for each map. All maps
 * have to be added before begin() composes the cartridge, reads the scripts back and starts the
 * game. After that, play() walks, answers questions and decides fights, then saves and starts the
 * game anew, so each scene builds on what the scenes before it have saved.
 */
#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/gen1/importer/world/map_reader.h"
#include "game/save/save_data.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/battle_end.h"
#include "game/world/screen/scripts/script_menu.h"
#include "game/world/screen/world_saving.h"
#include "game/world/state/world_state.h"
#include "test_game/test_maps.h"
#include "tests/gen1/script_cases.h"
#include "tests/world/screen/played_world.h"

namespace tavrel {
namespace {

// The second number is the map's number in the world, not its index into map_scripts. There LAB
// has byte 0, TOWN 1, GYM 2, LEAGUE 3 and HALL 4; the other maps keep no state.
constexpr MapId TOWN{0, 0}, LAB{0, 40}, GYM{0, 54}, DOCK{0, 94}, SHIP{0, 95}, HALL{0, 120},
    FLOOR{0, 123}, LIFT{0, 127}, LEAGUE{0, 245};

// What cartridges write over and over again.

const std::string END = "jp text_script_end |";

// Text numbers count from 1 in the order of the map's "texts" words, so show(5) in the lab speaks
// "takes", the fifth of them. The snippet overwrites register a, so callers load what they need
// after it.
std::string show(int text) {
    return "ld a, " + std::to_string(text) + "| ldh [text_id_hram], a | call display_text_id |";
}
// States count from 0 in the order of the rows given to states(). With "waits, goes, chooses,
// begins, ends", go_on(0, 3) lets the lab continue with "begins".
std::string go_on(int map, int state) {
    return "ld a, " + std::to_string(state) + "| ld [map_scripts + " + std::to_string(map) +
           "], a |";
}
// The byte picks a row of the table, and what comes back in a is stored into it again. The
// snippet's code ends in ret, so whatever stands behind it is reached by label. "states" is a
// fixed label and can stand in a map's code once.
std::string states(int map, const std::string& rows) {
    const std::string byte = "[map_scripts + " + std::to_string(map) + "]";
    return "ld de, states | ld a, " + byte + "| call execute_map_script | ld " + byte +
           ", a | ret | states: | word " + rows + ", 255 |";
}
// Flags are packed eight to a byte: set_flag(25) sets bit 1 of event_flags + 3, which is the bit
// that "enters" in the hall tests. It leaves hl changed.
std::string set_flag(int number) {
    return "ld hl, event_flags + " + std::to_string(number / 8) + "| set " +
           std::to_string(number % 8) + ", [hl] |";
}
// Writes the same button once for each step, upward from simulated_joypad_end, and then the number
// of steps as the index. UNTIL_HE_STANDS waits for that index to become zero.
std::string walk(int button, int steps) {
    std::string code = "ld hl, simulated_joypad_end | ld a, " + std::to_string(button) + "|";
    for (int step = 0; step < steps; ++step) {
        code += "ld [hl+], a |";
    }
    return code + "ld a, " + std::to_string(steps) +
           "| ld [simulated_joypad_index], a | call start_simulating_joypad |";
}
// Returns from the state while steps are still to be made. The state number stays as it is, so the
// same test is made again when the map's script next runs.
const std::string UNTIL_HE_STANDS = "ld a, [simulated_joypad_index] | and a | ret nz |";
// Needs a label "resets" in the same map, which puts the map back to state 0, so that a lost fight
// can be tried again. "ends" in the lab goes without this test, so its story moves on after a
// defeat too.
const std::string IF_LOST = "ld a, [is_in_battle] | cp 255 | jp z, resets |";

/// A region told in machine code, and one game in it that is saved after every scene.
class Story {
public:
    Story() {
        TestGameBuilder& cartridge = country_.cartridge();
        cartridge = TestGameBuilder::on_country("tarsel");
        cartridge.list(RomCache::WORLD_TILESETS).clear(); // its maps are drawn by the test
        cartridge.list(RomCache::WORLD_MAPS).clear();
        cartridge.manifest("town_map",
                           Record{{"fly_warps", List{Record{{"map", 0}, {"x", 1}, {"y", 5}}}}});
        // Leads from the index that scripts use for a species to its number. Only 1, 4 and 7 are
        // filled in, the three that the balls hand out; the other entries stay 0.
        Bytes numbers(190);
        for (const int species : {1, 4, 7}) {
            numbers[static_cast<std::size_t>(Gen1Kit::index_of(species) - 1)] =
                static_cast<std::uint8_t>(species);
        }
        scripts_.kit.place("@dex_order", std::move(numbers));
        scripts_.kit.place("header", Bytes(0x50), Place::at(0x100)); // holds the checksums
        // Scripts choose these by position, through register a: 0 hides an object, 1 heals the
        // party, 2 opens the floor menu of the lift and 3 replaces a block. Another order would
        // change what each "call predef" below does.
        scripts_.add_predefined(
            {"@hide_object", "@heal_party", "@elevator_floor_menu", "@replace_tile_block"});
    }

    /// Where these words lie.
    std::string words(std::string_view text) { return place(scripts_.kit.text(text)); }
    // The counter gives each text a name of its own, and that name is the label which the code
    // loads into hl. Bank 0 stays mapped on a Game Boy, so the text can be read while a map's bank
    // is switched in.
    std::string place(Bytes text) {
        const std::string name = "texts.said" + std::to_string(texts_++);
        scripts_.kit.place(name, std::move(text), Place::in_bank(0));
        return name;
    }

    std::string say(std::string_view text) {
        return "ld hl, " + words(text) + "| call print_text |";
    }

    /// A trainer's text, who is beaten once the flag is set.
    std::string trainer(const std::string& name, int flag, int range, std::string_view before,
                        std::string_view after) {
        // One text serves as both of the last two words of the header.
        const std::string lost = words("I lost.");
        // The header holds the flag's bit, the range in the high half of a byte, the address of
        // the flag's byte, and the texts. For "guide" with flag 17 and range 4 that makes 1, 64
        // and event_flags + 2. The 255 behind it ends the list of headers.
        return name + ": | byte 8 | ld hl, " + name + "_header | call talk_to_trainer |" + END +
               name + "_header: | byte " + std::to_string(flag % 8) + ", " +
               std::to_string(range * 16) + "| word event_flags + " + std::to_string(flag / 8) +
               ", " + words(before) + ", " + words(after) + ", " + lost + ", " + lost +
               "| byte 255 |";
    }

    /// `code` has the labels "texts", in front of so many words, and "script".
    void add(TestMap map, int texts, const std::string& code) {
        // Each map gets a slot of SIZE bytes, the second one 0x400 behind the first, and its code
        // has to fit in there. The slot is counted before the map is stored below, so the first
        // map gets slot 0.
        const int address = RomFile::BANK_SIZE + static_cast<int>(maps_.size()) * SIZE;
        // The jump in front takes three bytes, so "texts" has to be the first thing in `code`:
        // begin() reads the words at address + 3. The map's number is used here because the map is
        // moved away in the next statement.
        scripts_.place("map" + std::to_string(map.number), "jp script |" + code,
                       Place::at(RomFile::linear(ScriptCases::BANK, address)));
        maps_.push_back({std::move(map), texts, address});
    }

    // To be called once, after the last add() and after all changes to the cartridge. play() and
    // map() need the game that it creates.
    void begin(Cell cell);

    /// Walks there, first down, at last up. Then a button for each question, and an end for each
    /// fight: "w" or "l". A direction at the beginning turns the player to somebody and speaks to
    /// him.
    std::string play(Cell to, std::string_view keys);

    TestGameBuilder& cartridge() { return country_.cartridge(); }
    MapId map() { return map_id(game_->world()); }

private:
    static constexpr int SIZE = 0x400;
    struct Map {
        TestMap map;
        int texts, address;
    };

    void walk_to(Cell to);
    void fight(BattleOutcome outcome);

    ScriptCases scripts_;
    std::vector<Map> maps_;
    int texts_ = 0;
    SmallWorld country_{"tarsel"};
    // Handed to each game in turn. fight() changes the party through this pointer, and the next
    // game is started from the same object.
    std::shared_ptr<Gen2SaveData> save_ = std::make_shared<Gen2SaveData>();
    // Empty until begin(), and replaced at the end of each play(). As the last member it is
    // destroyed first, before the country and the save it was started from.
    std::optional<PlayedWorld> game_;
};

// Goes the whole way from source to game: the kit composes a ROM, the translator drafts the texts
// and scripts of each map, and the finished rows are put into the test's maps before those are
// added to the cartridge.
void Story::begin(Cell cell) {
    const ComposedCartridge cartridge = scripts_.kit.compose();
    ASSERT_EQ(cartridge.message, "");
    const RomFile rom = RomFile::from_bytes(cartridge.dump, scripts_.kit.id());
    ScriptTranslator translator(rom, scripts_.kit.layout);
    ScriptTranslator::WalkLog log;
    translator.log = &log;
    std::vector<Gen1Import::MapDraft> drafts;
    for (const auto& [map, texts, address] : maps_) {
        Gen1Import::MapDraft& draft = drafts.emplace_back();
        draft.number = map.number;
        draft.bank = ScriptCases::BANK;
        draft.script = address;
        draft.texts_at = address + 3;
        // The number of words has to be passed along, since nothing in the table marks its end. It
        // is the `texts` given to add().
        Gen1Import::read_texts(translator, draft, draft.texts_at, texts, draft.texts);
        Gen1Import::read_scripts(translator, draft);
    }
    // Takes the drafts of all maps together, so it has to wait until the loop above has read the
    // last map, and to come before the loop below moves the drafts away.
    Gen1Import::reach_states_set_elsewhere(translator, drafts);
    for (std::size_t i = 0; i < maps_.size(); ++i) {
        TestMap& map = maps_[i].map;
        for (ObjectEvent& person : map.events.objects) {
            // A person's text counts from 1 and the drafts from 0, so each person needs a text
            // between 1 and the map's number of texts. The draft has to be looked at before
            // finish_map() takes it.
            if (const auto& trainer =
                    drafts[i].texts[static_cast<std::size_t>(person.text - 1)].trainer) {
                // Sight and flag come from the header in the machine code, not from the map in the
                // test. For the guide these are the range 4 and the flag 17 that trainer() wrote
                // down.
                person.object_type = 2;
                person.sight_range = trainer->sight_range;
                person.trainer = TrainerEvent{.event_flag = trainer->event_flag};
            }
        }
        const Record row = Gen1Import::finish_map(translator, std::move(drafts[i]), 0);
        const Record& stored = record_of(row, "scripts");
        map.texts = list_of(row, "texts");
        map.scripts.entry = list_of(stored, "entry");
        map.scripts.states = list_of(stored, "states");
        for (const Value& callback : list_of(stored, "callbacks")) {
            map.scripts.callbacks.push_back({.mask = small_int_of(as_record(callback), "mask"),
                                             .nodes = list_of(as_record(callback), "nodes")});
        }
        add_map(country_.cartridge(), map);
    }
    // ADD_FAILURE does not stop the test, so one run names all refusals.
    for (const auto& refusal : log.refusals) {
        ADD_FAILURE() << refusal.row << " refused at " << refusal.at;
    }
    save_->game_id = country_.data().id();
    save_->rom_sha1 = country_.data().sha1();
    save_->slot = 0;
    save_->player_name = "ANA";
    game_.emplace(country_, TOWN, cell, save_);
    // Given once, with the shop in mind; later games go on with what has been saved.
    game_->world().state->apply_changes({.money = {{WorldValues::YOUR_MONEY, 500}}});
}

// Chooses the direction anew on each frame and stops when the map changes or a text appears. The
// goal may therefore lie one row below the map: {4, 8} does not exist in the lab, but the way
// there leads over the door at {4, 7}, and the change of map ends the walk.
void Story::walk_to(Cell to) {
    // Running out of frames is no failure here. A scene uses this to push against the shut exit of
    // the league, and the map it expects afterwards shows that the player got no further.
    constexpr int PATIENCE = 600;
    const MapId map = map_id(game_->world());
    for (int frame = 0; frame < PATIENCE && game_->world().player.cell != to; ++frame) {
        const Cell at = game_->world().player.cell;
        if (map_id(game_->world()) != map || game_->stage().text_box.visible) {
            return;
        }
        game_->hold(at.y < to.y   ? Button::DOWN
                    : at.x < to.x ? Button::RIGHT
                    : at.x > to.x ? Button::LEFT
                                  : Button::UP,
                    1);
    }
}

// No battle is played out. The transition into it is dropped, the party gets HP that fit the
// result, and a made-up report goes to end_battle(). A defeat leaves everybody at 0 HP, which the
// world has to deal with from there on.
void Story::fight(BattleOutcome outcome) {
    game_->stage().fight.transition.reset();
    for (Gen2SaveMon& mon : save_->party) {
        mon.hp = outcome == BattleOutcome::LOST ? 0 : 10;
    }
    FoughtBattle fought;
    fought.report.outcome = outcome;
    fought.report.wish.kind = BattleWish::Kind::TRAINER;
    end_battle(game_->stage(), std::move(fought));
}

std::string Story::play(Cell to, std::string_view keys) {
    // Counts quiet frames in a row. A fight, a menu or a busy script sets the count back to 0, so
    // a long scene may take far more than 300 frames altogether.
    constexpr int PATIENCE = 300;
    walk_to(to);
    game_->frames(20);
    // With no keys left it answers 'B', which refuses a question and, as it is not 'w', loses a
    // fight. The loop goes on, and the pages collected show what was not expected.
    const auto next = [&keys] {
        const char key = keys.empty() ? 'B' : keys.front();
        keys.remove_prefix(keys.empty() ? 0 : 1);
        return key;
    };
    if (keys.starts_with('^')) {
        next();
        game_->turn(Button::UP);
        game_->press(Button::A);
    }
    std::vector<std::string> told;
    for (int frame = 0; frame < PATIENCE; ++frame) {
        game_->frames(1);
        for (std::string& page : game_->read()) {
            told.push_back(std::move(page));
        }
        if (battle_under_way(game_->stage())) {
            told.emplace_back("!");
            fight(next() == 'w' ? BattleOutcome::WON : BattleOutcome::LOST);
            frame = 0;
        } else if (game_->stage().overlays.is_open(OverlaySlot::NICKNAME)) {
            // Takes no key, so a scene in which a creature is received does not have to mention
            // that its nickname is declined.
            game_->press(Button::B);
        } else if (game_->stage().overlays.is_open(OverlaySlot::SERVICE)) {
            game_->frames(40);
            const char key = next();
            // The page that asks is collected here, while the menu is open. This is how "This
            // one?" gets into the result in front of what the answer brings.
            if (script_menu_open(game_->stage()) && game_->stage().text_box.visible) {
                told.push_back(join_texts(game_->stage().text_box.page_lines(), " "));
            }
            // 'v' only moves the cursor, so choosing the second entry of a list takes two keys,
            // "vA". A key that is neither 'v' nor 'A' presses B.
            game_->press(key == 'v' ? Button::DOWN : key == 'A' ? Button::A : Button::B);
            game_->frames(20);
            frame = 0;
        } else if (script_busy(game_->world())) {
            frame = 0;
        }
    }
    // Keys left over mean that fewer questions or fights came than the scene has answers for.
    EXPECT_EQ(keys, "") << "nobody has asked";
    const MapId map = map_id(game_->world());
    const Cell cell = game_->world().player.cell;
    // The running game is given up and another one started from the save, so whatever was not
    // saved is missing in the scenes that follow. Map and cell are remembered beforehand and
    // passed in separately.
    EXPECT_TRUE(save_world(game_->stage()));
    game_.emplace(country_, map, cell, save_);
    EXPECT_EQ(map_id(game_->world()), map);
    return join_texts(told, " / ");
}

// Six cells wide and floor throughout; callers draw doors and walls over it. The lift and the hall
// have tilesets of their own. The other rooms share tileset 4, so a block added for one of them
// belongs to the others as well.
TestMap room(MapId id, int height, std::vector<WarpEvent> doors,
             std::vector<ObjectEvent> people = {}) {
    TestMap map(id, std::vector<std::string>(static_cast<std::size_t>(height), "......"));
    map.tileset = id == LIFT ? 5 : id == HALL ? 6 : 4;
    map.events.warps = std::move(doors);
    map.events.objects = std::move(people);
    return map;
}

TEST(Gen1Story, IsPlayedInOneGame) {
    Story story;
    const auto says = [&story](const std::string& name, std::string_view words) {
        return name + ": | byte 8 |" + story.say(words) + END;
    };

    // Three balls, the rival's answer, and the first fight
    std::string balls;
    // A ball's number is also that of its person and its text. Ball 3 gives species 4, leaves 7 to
    // the rival, and vanishes through toggle 3 + 41 = 44. Each text puts his species into
    // which_trade and jumps to "chosen" with the player's own in a and the ball in b.
    for (const auto& [ball, own, his] :
         {std::tuple(2, 1, 4), std::tuple(3, 4, 7), std::tuple(4, 7, 1)}) {
        const auto index = [](int species) { return std::to_string(Gen1Kit::index_of(species)); };
        balls += "ball" + std::to_string(ball) + ": | byte 8 | ld a, " + index(his) +
                 "| ld [which_trade], a | ld a, " + index(own) + "| ld b, " + std::to_string(ball) +
                 "| jp chosen |";
    }
    // Accepting a ball leads from "waits" to "goes", which sends the rival off, and "chooses"
    // returns until bit 0 of status_flags_5 is clear. Then he takes his species and flag 0 is set,
    // after which the balls answer "One will do." "begins" waits until the player stands at y 5,
    // and "ends" heals the party and goes back to state 0. get_mon_name has to come before a text
    // with <RAM_CD6D>, which shows the name it left there.
    story.add(room(LAB, 8, {{.cell = {4, 7}, .destination = 0, .map = TOWN}},
                   {{.cell = {1, 2}, .sprite = 1, .text = 1},
                    {.cell = {3, 2}, .sprite = 1, .text = 2, .toggle_index = 43},
                    {.cell = {4, 2}, .sprite = 1, .text = 3, .toggle_index = 44},
                    {.cell = {5, 2}, .sprite = 1, .text = 4, .toggle_index = 45}}),
              7,
              "texts: | word rival, ball2, ball3, ball4, takes, has, fight | script: |" +
                  states(0, "waits, goes, chooses, begins, ends") + "waits: | ret |" +
                  says("rival", "Choose!") + says("takes", "Then this.") +
                  says("has", "He has <RAM_CD6D>.") + says("fight", "Fight me!") + balls +
                  "chosen: | ld [cur_party_species], a | ld a, b | ld [sprite_index_wram], a |"
                  "ld a, [event_flags] | bit 0, a | jr z, asks |" +
                  story.say("One will do.") + END + "asks: |" + story.say("This one?") +
                  "call yes_no_choice | ld a, [current_menu_item] | and a | jr nz, leaves |"
                  "ld a, [cur_party_species] | ld [player_starter], a | ld [num_set_bits], a |"
                  "call get_mon_name | ld a, [sprite_index_wram] | add a, 41 |"
                  "ld [toggleable_index], a | xor a | call predef |" +
                  story.say("It is <RAM_CD6D>!") +
                  "xor a | ld [mon_data_location], a | ld a, 5 | ld [cur_enemy_level], a |"
                  "ld a, [cur_party_species] | ld [num_set_bits], a | call add_party_mon |" +
                  go_on(0, 1) + "leaves: |" + END +
                  "goes: | ld a, 1 | ldh [text_id_hram], a | ld de, path | call move_sprite |" +
                  go_on(0, 2) + "ret | path: | byte $C0, $FF |" +
                  "chooses: | ld a, [status_flags_5] | bit 0, a | ret nz |" + show(5) +
                  "ld a, [which_trade] | ld [rival_starter], a | ld [num_set_bits], a |"
                  "call get_mon_name |" +
                  show(6) + set_flag(0) + go_on(0, 3) + "ret |" +
                  "begins: | ld a, [player_y] | cp 5 | ret nz |" + show(7) +
                  "ld a, 225 | ld [cur_opponent], a | ld a, 1 | ld [trainer_no], a |" +
                  go_on(0, 4) + "ret | ends: | ld a, 1 | call predef |" + show(1) + go_on(0, 0) +
                  "ret");

    // A town with a guard who asks for a badge, a gift, a question behind another, somebody who
    // walks away when he has cried, and a shop behind which the bag and the money count
    TestMap town(TOWN, std::vector<std::string>(12, std::string(14, '.')));
    // The five doors stand in the order of the warps below, and other maps refer to them by that
    // index: destination 3 in the lift is the door at {7, 1}. Moving a warp means changing those
    // numbers too.
    town.cells[1] = ".D.D.D.D.D....";
    town.events.warps = {{.cell = {1, 1}, .destination = 0, .map = LAB},
                         {.cell = {3, 1}, .destination = 0, .map = GYM},
                         {.cell = {5, 1}, .destination = 0, .map = LEAGUE},
                         {.cell = {7, 1}, .destination = 0, .map = LIFT},
                         {.cell = {9, 1}, .destination = 0, .map = DOCK}};
    town.events.objects = {{.cell = {2, 4}, .sprite = 1, .text = 1},
                           {.cell = {4, 4}, .sprite = 1, .text = 2},
                           {.cell = {6, 4}, .sprite = 1, .text = 3, .toggle_index = 46},
                           {.cell = {8, 4}, .sprite = 1, .text = 4}};
    // The gate lists y before x, so 9, 1 is the cell {1, 9}. Without a badge the player is walked
    // a step and "stands" waits for the end of it; with one, flag 8 silences the guard for good.
    // "asks" keeps the first answer on the stack because the second question overwrites
    // current_menu_item, so each of its branches has to pop once. "cries" starts "runs", and
    // "gone" hides the person through toggle 46 when his walk is over.
    story.add(
        town, 6,
        "texts: | word gives, asks, cries, sells, needs, passes | script: |" +
            states(1, "guards, stands, runs, gone") +
            "guards: | ld a, [event_flags + 1] | bit 0, a | ret nz | ld hl, gate |"
            "call player_coords_in_array | ret nc | ld a, [obtained_badges] | and 1 | cp 1 |"
            "jr z, lets_pass |" +
            show(5) + walk(64, 1) + go_on(1, 1) + "ret | lets_pass: |" + show(6) + set_flag(8) +
            "ret | gate: | byte 9, 1, 9, 2, 255 | stands: |" + UNTIL_HE_STANDS + go_on(1, 0) +
            "ret |" + says("needs", "No badge?") + says("passes", "Go ahead.") +
            "gives: | byte 8 | ld a, [event_flags + 1] | bit 1, a | jr nz, gave |"
            "ld b, 20 | ld c, 1 | call give_item | jr nc, gave |" +
            set_flag(9) + story.say("<RAM_CF4B> for you.") + END + "gave: |" +
            story.say("Use it.") + END + "asks: | byte 8 |" + story.say("Left?") +
            "call yes_no_choice | ld a, [current_menu_item] | push af |" + story.say("Sure?") +
            "call yes_no_choice | ld a, [current_menu_item] | and a | jr nz, unsure |"
            "pop af | and a | jr nz, right |" +
            story.say("Left.") + END + "right: |" + story.say("Right.") + END +
            "unsure: | pop af |" + story.say("Think again.") + END + "cries: | byte 8 |" +
            story.say("Krr!") + "ld a, 3 | call play_cry | call wait_for_sound |" + go_on(1, 2) +
            END + "runs: | ld a, 3 | ldh [text_id_hram], a | ld de, path | call move_sprite |" +
            go_on(1, 3) +
            "ret | path: | byte $C0, $C0, $FF | gone: |"
            "ld a, [status_flags_5] | bit 0, a | ret nz | ld a, 46 |"
            "ld [toggleable_index], a | xor a | call predef |" +
            go_on(1, 0) + "ret | sells: | byte 8 | ld hl, " + story.place({254, 1, 4, 255}) +
            "| call print_text |"
            "ld b, 4 | call is_item_in_bag | jr z, bought_none |" +
            story.say("Good choice.") + END + "bought_none: |" + story.say("Nothing?") + END);

    // A gym leader, and the trainer beside him
    story.add(
        room(GYM, 10, {{.cell = {1, 9}, .destination = 1, .map = TOWN}},
             {{.cell = {1, 1}, .sprite = 1, .text = 1, .trainer_class = 34, .trainer_number = 1},
              {.cell = {4, 5},
               .sprite = 1,
               .movement = Gen2WorldObject::MOVEMENT_FIXED_LEFT,
               .text = 2,
               .trainer_class = 5,
               .trainer_number = 1}}),
        3,
        "texts: | word leader, guide, badge | script: |" +
            states(2, "looks, starts, over, beaten") +
            "looks: | jp check_map_trainers | starts: | jp start_trainer_battle |"
            "over: | jp end_trainer_battle | resets: |" +
            go_on(2, 0) + "ret | beaten: |" + IF_LOST + show(3) + set_flag(16) +
            "ld hl, obtained_badges | set 0, [hl] | jp resets |" +
            says("badge", "Here is my badge.") +
            story.trainer("guide", 17, 4, "Me first!", "He is strong.") +
            "leader: | byte 8 | ld a, [event_flags + 2] | bit 0, a | jr z, fights |" +
            story.say("Train on.") + END + "fights: |" + story.say("So you came.") +
            "ldh a, [text_id_hram] | ld [sprite_index_wram], a | call engage_map_trainer |"
            "call init_battle_enemy | ld a, 1 | ld [gym_leader_no], a |" +
            go_on(2, 3) + END);

    // A league of two rooms: the first one's exit opens when its lady is beaten
    TestMap first =
        room(LEAGUE, 8,
             {{.cell = {1, 7}, .destination = 2, .map = TOWN},
              {.cell = {1, 0}, .destination = 0, .map = HALL}},
             {{.cell = {3, 3}, .sprite = 1, .text = 1, .trainer_class = 34, .trainer_number = 1}});
    first.cells[0][1] = 'D';
    // Block 7 is solid, and "shuts" puts it at block 0, 0, over the door at {1, 0}. The 7 here has
    // to agree with the one loaded there.
    add_block(story.cartridge(), "####", first.tileset, 7);
    // Bit 5 is cleared as it is tested, so "shuts" runs once each time it has been set, and it
    // does nothing once flag 24 is set. After a victory, show(1) runs the lady's own text again,
    // which now gives "Go on." Her range is 0, so the scene has to speak to her.
    story.add(first, 1,
              "texts: | word lady | script: | ld hl, map_script_flags | bit 5, [hl] | res 5, [hl] |"
              "call nz, shuts |" +
                  states(3, "looks, starts, over") +
                  "shuts: | ld a, [event_flags + 3] | bit 0, a | ret nz | ld a, 7 |"
                  "ld [new_tile_block], a | ld b, 0 | ld c, 0 | ld a, 3 | call predef | ret |"
                  "looks: | jp check_map_trainers | starts: | jp start_trainer_battle | resets: |" +
                  go_on(3, 0) + "ret | over: | call end_trainer_battle |" + IF_LOST + show(1) +
                  "ret |" + story.trainer("lady", 24, 0, "You are here.", "Go on."));
    // "enters" walks the player in and "fights" waits for the last step before the champion
    // speaks. Both results end in state 0. After a defeat flag 25 is still clear, so the next
    // visit starts the walk and the fight again; after a victory "enters" returns at once.
    story.add(room(HALL, 8, {{.cell = {1, 7}, .destination = 1, .map = LEAGUE}},
                   {{.cell = {1, 2}, .sprite = 1, .text = 1}}),
              2,
              "texts: | word champion, prize | script: |" + states(4, "enters, fights, beaten") +
                  "resets: |" + go_on(4, 0) +
                  "ret | enters: | ld a, [event_flags + 3] | bit 1, a | ret nz |" + walk(64, 3) +
                  go_on(4, 1) + "ret | fights: |" + UNTIL_HE_STANDS + show(1) +
                  "ld a, 243 | ld [cur_opponent], a | ld a, 1 | ld [trainer_no], a |" +
                  go_on(4, 2) + "ret | beaten: |" + IF_LOST + show(2) + set_flag(25) +
                  "jp resets |" + says("champion", "I am the champion.") +
                  says("prize", "You are, now."));

    // A lift
    TestMap lift = room(LIFT, 4, {{.cell = {1, 3}, .destination = 3, .map = TOWN}});
    lift.cells[0][3] = '#';
    lift.events.bg_events = {{.cell = {3, 0}, .text = 1}};
    // The doors are pairs of warp and map, in the order of the floors: 86 leads to warp 3 of the
    // town, 87 to warp 0 of map 123. In the scenes "^AvA" takes the second entry and "^AA" the
    // first.
    story.add(lift, 1,
              "texts: | word panel | script: | ret | panel: | byte 8 | ld hl, floors |"
              "call load_item_list | ld hl, doors | ld a, 2 | call predef |" +
                  END + "floors: | byte 2, 86, 87, 255 | doors: | byte 3, 0, 0, 123");
    story.add(room(FLOOR, 4, {{.cell = {1, 3}, .destination = 0, .map = LIFT}}), 0,
              "texts: | script: | ret");

    // A ship that leaves once her captain has been helped
    TestMap dock(DOCK, std::vector<std::string>(8, std::string(20, '.')));
    dock.events.warps = {{.cell = {14, 0}, .destination = 4, .map = TOWN},
                         {.cell = {14, 4}, .destination = 0, .map = SHIP}};
    dock.cells[0][14] = dock.cells[4][14] = 'D';
    // Bits 0, 1 and 2 of this byte are the flags 32, 33 and 34. Nothing happens until the captain
    // has set flag 32 and the player arrives through warp 1, the ship's. The first run then sets
    // bit 1 for the departure, and the next one sets bit 2 and walks him from the door at {14, 4}
    // to the one at {14, 0}. Bit 2 keeps it from happening again.
    story.add(dock, 0,
              "texts: | script: | ld hl, event_flags + 4 | bit 2, [hl] | ret nz | bit 0, [hl] |"
              "ret z | ld a, [destination_warp_id] | cp 1 | ret nz | bit 1, [hl] |"
              "jp z, @ss_caledra_leaves | set 2, [hl] |" +
                  walk(64, 5) + "ret | @ss_caledra_leaves: | set 1, [hl] | ld sp, hl");
    story.add(room(SHIP, 4, {{.cell = {1, 3}, .destination = 1, .map = DOCK}},
                   {{.cell = {1, 0}, .sprite = 1, .text = 1}}),
              1,
              "texts: | word captain | script: | ret | captain: | byte 8 |" +
                  story.say("We sail.") + set_flag(32) + END);

    story.begin({1, 5});
    // One story in a fixed order: a scene starts at the place, and with the flags, party and bag,
    // that the last one left, so none can be moved or taken out alone. `told` holds the pages
    // joined by " / ", with "!" for a fight, and `then` is the map at the end. An empty `what`
    // carries on the scene above.
    const struct {
        const char* what;
        Cell to;
        const char *keys, *told;
        MapId then;
    } scenes[] = {
        {"the player goes to the lab", {1, 1}, "", "", LAB},
        {"he cannot decide", {3, 3}, "^B", "This one?", LAB},
        {"he takes another one, and the rival answers",
         {4, 3},
         "^A",
         "This one? / It is KILNKIT! / Then this. / He has PUDDLEPUP.",
         LAB},
        {"there is only one", {5, 3}, "^", "One will do.", LAB},
        {"the first fight, where a defeat costs nothing",
         {5, 5},
         "l",
         "Fight me! / ! / Choose!",
         LAB},
        {"", {4, 5}, "", "", LAB},
        {"", {4, 8}, "", "", TOWN},
        {"a guard", {1, 9}, "", "No badge?", TOWN},
        {"a gift", {2, 5}, "^", "HEDGE TEA for you.", TOWN},
        {"which is given once", {2, 5}, "^", "Use it.", TOWN},
        {"a question behind a question", {4, 5}, "^AA", "Left? / Sure? / Left.", TOWN},
        {"and its other answers", {4, 5}, "^BA", "Left? / Sure? / Right.", TOWN},
        {"", {4, 5}, "^AB", "Left? / Sure? / Think again.", TOWN},
        {"somebody cries, and walks away", {6, 5}, "^", "Krr!", TOWN},
        {"he stays away", {6, 4}, "^", "", TOWN},
        {"who buys nothing", {8, 5}, "^B", "Nothing?", TOWN},
        {"and who buys something", {8, 5}, "^AAAAAABBBBB", "Good choice.", TOWN},
        {"a trainer wins", {3, 1}, "", "", GYM},
        {"", {1, 5}, "l", "Me first! / !", TOWN},
        {"and loses", {3, 1}, "", "", GYM},
        {"", {1, 5}, "w", "Me first! / !", GYM},
        {"the leader wins", {1, 2}, "^l", "So you came. / !", TOWN},
        {"and loses", {3, 1}, "", "", GYM},
        {"", {1, 2}, "^w", "So you came. / ! / Here is my badge.", GYM},
        {"", {1, 2}, "^", "Train on.", GYM},
        {"", {1, 10}, "", "", TOWN},
        {"the guard sees the badge", {1, 9}, "", "Go ahead.", TOWN},
        {"and remembers it", {2, 10}, "", "", TOWN},
        {"a league of two rooms", {5, 1}, "", "", LEAGUE},
        {"whose first one is shut", {1, 0}, "", "", LEAGUE},
        {"", {3, 4}, "^w", "You are here. / ! / Go on.", LEAGUE},
        {"its champion wins", {1, 0}, "l", "I am the champion. / !", TOWN},
        {"", {5, 1}, "", "", LEAGUE},
        {"and has to be beaten once", {1, 0}, "w", "I am the champion. / ! / You are, now.", HALL},
        {"", {1, 8}, "", "", LEAGUE},
        {"", {1, 8}, "", "", TOWN},
        {"a lift", {7, 1}, "", "", LIFT},
        {"", {3, 1}, "^AvA", "", LIFT},
        {"", {1, 3}, "", "", LIFT},
        {"leads where one has chosen", {1, 4}, "", "", FLOOR},
        {"", {1, 4}, "", "", LIFT},
        {"and back", {1, 4}, "", "", FLOOR},
        {"", {1, 4}, "", "", LIFT},
        {"", {3, 1}, "^AA", "", LIFT},
        {"", {1, 3}, "", "", LIFT},
        {"", {1, 4}, "", "", TOWN},
        {"a ship", {9, 1}, "", "", DOCK},
        {"", {14, 4}, "", "", SHIP},
        {"", {1, 1}, "^", "We sail.", SHIP},
        {"leaves as soon as the player has left it", {1, 4}, "", "", TOWN},
    };
    // Both checks let the loop go on, so after one wrong scene the later ones may fail merely
    // because they start from the wrong place. The first failure is the one to look at.
    for (const auto& scene : scenes) {
        SCOPED_TRACE(std::string(scene.what) + " " + std::to_string(scene.to.x) + ", " +
                     std::to_string(scene.to.y));
        EXPECT_EQ(story.play(scene.to, scene.keys), scene.told);
        EXPECT_EQ(story.map(), scene.then);
    }
}

} // namespace
} // namespace tavrel
