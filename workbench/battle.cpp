/*
 * Plays a whole battle without a person at the buttons, films it and records its texts. party_of()
 * builds both sides from the options, Battle::create() joins them, and the screen runs the battle
 * with Host as the world around it. The loop advances the screen one frame at a time and presses a
 * button once something has waited long enough. It ends when the screen reports the end through
 * Host::finished(), or at the frame limit.
 */
#include <algorithm>

#include "game/battle/screen/battle_screen.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/growth/experience.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"
#include "workbench/played_mods.h"

namespace tavrel::workbench {

namespace {

/// A world with a full bag, in which a ball that wobbles three times holds.
struct Host : BattleHost {
    Host(const GameData& data, std::string_view items, int wobbles)
        : ball(CreatureHabits::of(data).balls.front()), wobbles(wobbles), rows{{ball, 10}} {
        // The first ball is in the bag already, so "18,57" makes three rows: ten of the ball, five
        // of item 18 and five of item 57.
        for (const std::string& item : split_text(items, ',')) {
            rows.push_back({static_cast<int>(number_of_text(item)), 5});
        }
    }
    // These stand before rows because members are initialised in the order of their declaration,
    // and the first row is built from ball.
    const int ball, wobbles;
    std::vector<BagRow> rows;
    std::vector<BagRow> bag() override { return rows; }
    std::vector<BagRow> balls() override { return {{ball, 10}}; }
    Throw throw_ball(int) override {
        // The outcome depends on --wobbles alone, whichever ball is thrown: 3 catches, 2 or 4 does
        // not. Nothing is taken from the rows.
        return {.ok = true, .wobbles = wobbles, .caught = wobbles == 3};
    }
    BattleEarnings earnings(bool won, bool) override {
        return {{.wallet = 120, .shown = won ? 120 : 0}, 0};
    }
    void finished(const BattleEnding&) override { over = true; }
    bool over = false;
};

// An empty list gives no numbers at all, which party_of() takes to mean that the option was not
// given.
std::vector<int> numbers_of(std::string_view list) {
    std::vector<int> numbers;
    for (const std::string& text :
         list.empty() ? std::vector<std::string>() : split_text(list, ',')) {
        numbers.push_back(static_cast<int>(number_of_text(text)));
    }
    return numbers;
}

/// Battlers that soon reach their next level. The options of a side begin with `side`: "own" or
/// "foe"; what they say of the first battler goes for the others where nothing else is said.
Party party_of(const Call& call, const GameData& data, std::string_view list, int level,
               const std::string& side) {
    const auto said = [&](const char* what) {
        return numbers_of(call.launch.value_of("--" + side + "-" + what));
    };
    const std::vector<int> taught = said("moves"), items = said("held"), health = said("hp"),
                           status = said("status");
    std::vector<BattleMon> mons;
    for (const int number : numbers_of(list)) {
        // Picks the value for the battler about to be added, and repeats the last one when the
        // list is too short: with "--own-hp 5,1", three battlers get 5, 1 and 1. The place counts
        // battlers that were created, so a species that fails uses up no value.
        const auto nth = [place = mons.size()](const std::vector<int>& given, int usual) {
            return given.empty() ? usual : given[std::min(place, given.size() - 1)];
        };
        // A list of moves goes to each battler as a whole, unlike the other options, which are
        // dealt out one value apiece.
        if (auto mon = BattleMon::create(
                data, {}, number, level,
                taught.empty() ? data.creatures().moves_at_level(number, level) : taught)) {
            const int growth = data.creatures().species(number).growth_rate;
            // One point short of the next level: at level 12 this is the total for level 13 minus
            // 1.
            mon->exp = Gen2Experience::total_exp_at(growth, level + 1, {}, true) - 1;
            mon->item = nth(items, 0);
            // The option can only lower the HP. A number above what the battler was created with
            // leaves it at that.
            mon->hp = std::min(nth(health, mon->hp), mon->hp);
            mon->status = nth(status, 0);
            mons.push_back(*std::move(mon));
        }
    }
    std::optional<Party> party = Party::create(std::move(mons));
    // A party in which everybody was given 0 HP is refused here too, before a battle is made of
    // it.
    if (!party || party->is_wiped()) {
        throw Refusal("Nobody of \"" + std::string(list) +
                      "\" can fight: name species that there are, with some HP.");
    }
    return *std::move(party);
}

Button button_of(char letter) {
    constexpr std::pair<char, Button> LETTERS[] = {
        {'a', Button::A},    {'b', Button::B},     {'u', Button::UP},    {'d', Button::DOWN},
        {'l', Button::LEFT}, {'r', Button::RIGHT}, {'s', Button::SELECT}};
    const auto* found = std::ranges::find(LETTERS, letter, &std::pair<char, Button>::first);
    // The letters are looked up as they are pressed, so a wrong one is refused only when its turn
    // comes, and no film is written then.
    return found != std::end(LETTERS) ? found->second
                                      : throw Refusal(std::string("There is no button \"") +
                                                      letter + "\": say a, b, u, d, l, r or s.");
}

Record battle(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.any();
    const auto value = [&call](std::string_view name, std::string usual) {
        const std::string given = call.launch.value_of(name);
        return given.empty() ? usual : given;
    };
    const auto number = [&call](std::string_view name, int usual) {
        return call.number(name, usual);
    };
    HeardSounds heard(call);
    TestServices services(heard.port());
    PlayedMods mods(call, services, games.library, data);
    // Seeded before the battle is created with this generator, so that all its draws follow from
    // --seed.
    services.random.reseed(static_cast<std::uint64_t>(number("--seed", 1)));
    services.options.battle_style_set = number("--set", 0) != 0;
    const int trainer = number("--trainer", 0);
    BattleOrder order;
    order.battle = Battle::create(
        *data, services.random,
        {.player = party_of(call, *data, value("--party", "1,4"), number("--own", 12), "own"),
         .enemy = party_of(call, *data, value("--foes", "7"), number("--level", 8), "foe"),
         .is_trainer_battle = trainer > 0,
         .hooks = mods.host.battle_hooks()});
    if (trainer > 0) {
        order.battle->init_enemy_trainer(trainer);
        order.win_text = "You are good!";
    }
    // Set before the tutorial flag, which is derived from it, and before the order is moved into
    // the screen. After that move the order must not be used again.
    order.battle->battle_type = number("--type", 0);
    order.tutorial = order.battle->battle_type == BattleType::TUTORIAL;
    order.player_name = value("--name", "TOVAN");
    Host host(*data, value("--items", "18,57"), number("--wobbles", 3));
    Gen2BattleScreen screen(mods.services, *data, std::move(order), host);

    // A press whenever something waits for one; after the last letter it is always A.
    const std::string& buttons = call.arguments[0];
    Film film(call, 12, 64);
    List said; // with the frame and, where a press was needed, an arrow
    std::vector<std::string> lines;
    std::size_t next = 0;
    int idle = 0;
    // The limit ends battles that never come to a close, for instance when pressing A leads round
    // in a circle. "over" is then false in the answer.
    for (int frame = 1; !host.over && frame < 100000; ++frame) {
        screen.advance_frame();
        heard.end_frame();
        // Counts the frames in a row in which something waits. A single frame without a menu or a
        // wait starts the count afresh.
        idle = screen.menu_open() || screen.waits() ? idle + 1 : 0;
        if (auto now = screen.text_lines(); now != lines) {
            lines = std::move(now);
            said.emplace_back(std::to_string(frame) + " " + join_texts(lines, "/"));
        }
        // The press falls on the twentieth waiting frame, and the next one needs twenty more. With
        // BUTTONS "ad", the first press is A, the second DOWN, and each one after that A.
        if (idle >= 20) {
            idle = 0;
            // Only a text that waited for the press gets the arrow. An open menu waits for a
            // choice, not for the text to be read.
            if (!said.empty() && !screen.menu_open()) {
                said.back() = std::string(said.back().as_string()) + " ▼";
            }
            screen.handle_button(next < buttons.size() ? button_of(buttons[next++]) : Button::A);
        }
        film.frame([&] { return flatten(screen.frame(call.window())); });
    }
    Record result = film.write(call.arguments[1]);
    result["over"] = host.over;
    result["said"] = std::move(said);
    mods.tell(result);
    heard.tell(result);
    return result;
}

const Registered BATTLE{
    {"battle", "BUTTONS OUT.png",
     "Plays a battle, films it and tells what was said. BUTTONS holds a letter for each press that "
     "is waited for: a b u d l r s; then A is pressed to the end.",
     filming({{"--game GAME", "on that cartridge"},
              {"--party 1,4", "your species"},
              {"--own 12", "their level"},
              {"--own-moves 1,2", "what they know"},
              {"--own-held 3,0", "the item that each holds"},
              {"--own-hp 1", "how much each has left"},
              {"--own-status 8", "how each fares, as the cartridge writes it"},
              {"--foes 7", "the foe's species"},
              {"--level 8", "their level"},
              {"--foe-moves 1,2", "this and the next three as for your own"},
              {"--foe-held 3,0", ""},
              {"--foe-hp 1", ""},
              {"--foe-status 8", ""},
              {"--trainer 3", "against a trainer of that class"},
              {"--type 1", "a battle of that type, as the cartridge counts them"},
              {"--set 1", "nobody is asked to switch"},
              {"--items 18,57", "what is in the pack"},
              {"--wobbles 3", "how often a thrown ball moves"},
              {"--name NERA", "the player's name"},
              {"--seed 1", "other luck"},
              SIZE,
              MODS,
              HEARD}),
     battle}};

} // namespace

} // namespace tavrel::workbench
