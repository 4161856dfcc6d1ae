/*
 * Plays a battle on the real screen without a person, for tests that read what is said.
 * BattlePlayer advances the screen frame by frame, notes each new page of text and presses buttons
 * once the screen waits. World stands in for the rest of the game: it supplies items, results of
 * throws and prizes from fields that a test sets beforehand, and records what the battle reports
 * back. Every loop here also ends at a common limit of frames, so a battle that hangs makes a test
 * fail instead of running for ever.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/battle/screen/battle_screen.h"
#include "game/core/text.h"
#include "test_game/test_services.h"

namespace tavrel {

/// Has balls and potions, catches whatever it is told to, and remembers what it hears.
struct World : BattleHost {
    static constexpr int VELL_BALL = 5, POTION = 18;

    std::vector<BagRow> bag() override { return owned; }
    // Goes by left alone and not by the balls in owned, so a test that wants none has to set left
    // to 0.
    std::vector<BagRow> balls() override { return {{VELL_BALL, left}}; }
    // Notes the use but takes nothing out of owned. A test that needs the item gone removes it
    // itself.
    void item_used(int item, int) override { used.push_back(item); }
    bool sort_pocket(const std::vector<BagRow>&, int cursor, int& held) override {
        held = cursor;
        return false;
    }
    Throw throw_ball(int) override { return next_throw; }
    BattleEarnings earnings(bool won, bool) override {
        // A battle that is not won yields neither a prize nor anything found, whatever the fields
        // say.
        return won ? BattleEarnings{{.wallet = prize, .shown = prize, .line = prize_line}, found}
                   : BattleEarnings{};
    }
    bool show_index_entry(int species, std::function<void()> closed) override {
        entries.push_back(species);
        // Closes the entry at once, within the call, so the battle goes on without a press.
        closed();
        return true;
    }
    bool ask_nickname(int, std::function<void(std::string)> named) override {
        // While the player is still thinking, the callback is never called and the battle stays at
        // this question.
        if (!thinks_of_a_name) {
            named("PUDDLES");
        }
        return true;
    }
    Result keep(const BattleEarnings&) override {
        // Counts attempts: a save that fails by way of kept is counted too.
        ++saved;
        return kept;
    }
    void enemy_seen(int species, int /*form*/) override { seen.push_back(species); }
    void finished(const BattleEnding& how) override { endings.push_back(how); }

    std::vector<BagRow> owned{{VELL_BALL, 3}, {POTION, 2}};
    Throw next_throw{.ok = true, .wobbles = 3, .caught = true};
    Result kept = Result::success();
    int left = 3, prize = 0, found = 0, saved = 0;
    PrizeMoney::Line prize_line = PrizeMoney::Line::KEPT_IT_ALL;
    bool thinks_of_a_name = false;
    std::vector<int> used, entries, seen;
    std::vector<BattleEnding> endings;
};

/// Watches a battle and presses a button whenever one is waited for.
struct BattlePlayer {
    BattlePlayer(const GameData& data, BattleOrder order, bool scene = true, bool style_set = false)
        : screen(services_with(scene, style_set), data, std::move(order), world) {}
    BattlePlayer(const GameData& data, BattleOrder order, SoundPort& heard)
        : services(heard), screen(services_with(true, false), data, std::move(order), world) {}
    // The services with mods are kept in a member, because the screen gets a reference to them and
    // a temporary would be gone.
    BattlePlayer(const GameData& data, BattleOrder order, ModHooks& mods)
        : with_mods(services.with(mods)), screen(*with_mods, data, std::move(order), world) {}

    // Called while the screen is being initialised, so the options are set before the screen sees
    // them.
    const Services& services_with(bool scene, bool style_set) {
        services.options.battle_scene = scene;
        services.options.battle_style_set = style_set;
        return services.services;
    }

    /// The next time that the battle waits, or its end.
    void watch() {
        // Stops after three frames in a row in which the screen waits or shows a menu. A frame
        // without either starts the count again, so a pause of one or two frames does not pass for
        // a stop.
        for (int idle = 0; idle < 3 && !screen.finished() && frames < limit; ++frames) {
            screen.advance_frame();
            idle = screen.waits() || screen.menu_open() ? idle + 1 : 0;
            note_page();
        }
        // Counts stops at a menu, not different menus: watching twice in front of the same one
        // adds two.
        menus += screen.menu_open() ? 1 : 0;
    }
    void note_page() {
        // Skips empty pages and those equal to the last one noted, as a page stands for many
        // frames. The same words said twice in a row are therefore noted once.
        if (std::string page = join_texts(screen.text_lines(), " ");
            !page.empty() && (read.empty() || read.back() != page)) {
            read.push_back(std::move(page));
        }
    }
    // Waits first and presses then. What the press brings is seen by the next watch, so a test
    // that checks the last page has to watch once more.
    void press(Button button) {
        watch();
        screen.handle_button(button);
    }
    /// With A through everything that is said, to a menu or the end.
    void read_on() {
        for (watch(); !screen.menu_open() && !screen.finished() && frames < limit; watch()) {
            screen.handle_button(Button::A);
        }
    }
    /// The same, until these words stand there.
    void read_to(std::string_view words) {
        const auto stand = [&] {
            // Looks at the newest page alone. If the words are missing, find gives npos, which is
            // never below the size.
            return !read.empty() && read.back().find(words) < read.back().size();
        };
        for (watch(); !stand() && !screen.finished() && frames < limit; watch()) {
            screen.handle_button(Button::A);
        }
    }
    /// The first one in the pack.
    void throw_ball() {
        read_on();
        // DOWN and A open the pack from the main menu, RIGHT turns to the balls, and two more A
        // take the first one and use it.
        for (const Button button : {Button::DOWN, Button::A, Button::RIGHT, Button::A, Button::A}) {
            press(button);
        }
    }
    /// As far as the next menu, but out of others; false at the end.
    bool comes_to_menu() {
        for (read_on(); !screen.finished() && frames < limit; read_on()) {
            if (screen.menu_stage() == "main") {
                return true;
            }
            // The mimic menu is answered with A and not backed out of with B like the others.
            press(screen.menu_stage() == "mimic" ? Button::A : Button::B);
        }
        return false;
    }
    void attack_to_the_end() {
        while (!screen.finished() && frames < limit) {
            press(Button::A);
        }
        watch();
    }

    /// The same, but nobody is called back when the next opponent is announced.
    void attack_without_changes() {
        while (!screen.finished() && frames < limit) {
            watch();
            // A chooses the first entry of whatever is open, so a battle is fought with FIGHT and
            // the first move; B declines the question.
            screen.handle_button(was_asked_to_change() ? Button::B : Button::A);
        }
    }
    bool was_asked_to_change() {
        const bool asked = !read.empty() && read.back().find("change") != std::string::npos;
        // Asking has a side effect, so it should be asked once per stop or the offers are counted
        // twice.
        changes_offered += asked ? 1 : 0;
        return asked;
    }

    std::optional<BattleEnding::Outcome> outcome() const {
        // Empty as long as the battle goes on, and also if it should report more than one ending.
        return world.endings.size() == 1 ? std::optional(world.endings[0].outcome) : std::nullopt;
    }

    // World, services and services with mods stand before the screen, which holds on to them:
    // members are built in this order and destroyed in reverse.
    World world;
    TestServices services;
    std::optional<Services> with_mods;
    Gen2BattleScreen screen;
    std::vector<std::string> read;
    // The limit holds for the whole battle, since frames is not reset between calls. Frames that a
    // test advances itself count only if it adds them.
    int menus = 0, changes_offered = 0, frames = 0, limit = 100'000;
};

} // namespace tavrel
