/*
 * Runs the frame of a PC visit: the machine's top list, the texts said on entering each PC, the
 * rating, and the way back or out. Each step opens the next menu from a callback that holds its
 * own copy of the visit, and the copies share one Memory, so a flag set in one step is seen by the
 * later ones. open_gen1_pc decides whether the visit begins at the top list or directly in one PC,
 * and go_back follows that same decision at the end.
 */
#include "game/world/menus/gen1/pc.h"

#include <algorithm>

#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field_rules.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/text_filling.h"
#include "game/rom/cartridge_words.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/menus/gen1/pc_visit.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/pc/fame_part.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/rules/index_rating.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// The professor rates the creature index, if the player wants it.
void ask_for_rating(const Gen1PcVisit& visit) {
    // Shared ending of every path here: the closing text, then the top list again.
    const auto close = [visit] {
        visit.say(visit.text("hollicks_pc", "closed"), [visit] { visit.open_top(); });
    };
    const auto rate = [visit, close] {
        MenuScreen& menu = visit.menu;
        const IndexRating rating = rate_index(menu.data(), menu.host().state());
        // The opinion is the second page; without one there is nothing to play a jingle for, and
        // the visit goes straight to the closing text.
        if (rating.pages.size() < 2) {
            close();
            return;
        }
        // The rating is captured by value because this callback runs after rate has returned.
        visit.say(rating.pages[0], [visit, close, rating] {
            MenuScreen& screen = visit.menu;
            MenuMessage& opinion = screen.open<MenuMessage>(rating.pages[1], close, visit.speed());
            opinion.end_silently();
            opinion.when_printed([&screen, caught = rating.caught] {
                SoundPort& sound = screen.game().services.sound;
                const auto fanfare = Gen1Sfx::rating_effect(caught);
                Sound jingle = screen.data().sounds().gen1_sound(fanfare.bank, fanfare.id);
                jingle.kind = SoundKind::MUSIC; // takes its bank along
                // Everything else is silenced before the jingle starts. As it plays in place of
                // the map's music, that music has to be started again once the hold is over.
                sound.stop_all();
                sound.play(jingle);
                screen.hold_for_jingle(
                    [&screen, &sound] { sound.play(map_music(screen.world())); });
            });
        });
    };
    visit.menu.open<MenuQuestion>(
        visit.text("hollicks_pc", "get_rated"), [rate, close](bool yes) { yes ? rate() : close(); },
        visit.speed());
}

/// The list of a centre's machine. Nobody says anything.
class TopMenu : public MenuOffer {
public:
    struct Row {
        std::string label;
        std::string_view run, text; ///< said when it has been entered
        void (*enter)(const Gen1PcVisit&);
    };

    // The base class is built before the members, so it can still read the labels from rows before
    // rows_ takes them over.
    TopMenu(MenuScreen& menu, const Gen1PcVisit& visit, std::vector<Row> rows)
        : MenuOffer(menu, box_for(rows.size()), labels_of(rows), true),
          visit_(visit),
          rows_(std::move(rows)) {
        offer();
    }

private:
    static Gen2MenuBox box_for(std::size_t rows) {
        return Gen2MenuBox::from_coords(0, 0, 15, 9, Gen2MenuBox::STATICMENU_CURSOR)
            .fit_items(static_cast<int>(rows));
    }
    static std::vector<std::string> labels_of(const std::vector<Row>& rows) {
        std::vector<std::string> labels;
        std::ranges::transform(rows, std::back_inserter(labels), &Row::label);
        return labels;
    }

    bool clicks() const override { return false; }
    void refused() override { visit_.switch_off(); }
    void chosen(int index) override {
        // Row and visit are copied into the callback, so the text and what follows it do not
        // depend on this menu's members. The views in a row point to string literals and stay
        // valid.
        const Row row = rows_[static_cast<std::size_t>(index)];
        // LOG OFF is the row without an enter function and ends like a refusal.
        if (!row.enter) {
            refused();
            return;
        }
        menu().play_own(Gen1Sfx::SFX_ENTER_PC);
        menu().close_when_silent(*this, [visit = visit_, row] {
            visit.say(visit.text(row.run, row.text), [visit, row] { row.enter(visit); });
        });
    }

    Gen1PcVisit visit_;
    std::vector<Row> rows_;
};

} // namespace

void Gen1PcVisit::open_top() const {
    // Whoever comes back from the storage or the items has this flag still set; it is cleared so
    // that the texts of the next choice follow the player's option again.
    memory->instant = false;
    const Gen2WorldState& state = *menu.world().state;
    const std::string& player = menu.world().player.name;
    const CartridgeWords& words = menu.data().words();
    // The same flag picks both the label and the text said on entering, so the two agree on
    // whether the owner is named.
    const bool met = state.is_event_flag_active(Gen1Layout::MET_TOBRIX_EVENT);
    std::vector<TopMenu::Row> rows{{(met ? words.inventor : "SOMEONE") + "'s PC", "pc",
                                    met ? "accessed_tobrixs" : "accessed_someones",
                                    [](const Gen1PcVisit& visit) {
                                        visit.memory->instant = true;
                                        visit.open_storage();
                                    }},
                                   {(player.empty() ? "PLAYER" : player) + "'s PC", "pc",
                                    "accessed_mine", [](const Gen1PcVisit& visit) {
                                        visit.memory->instant = true;
                                        visit.open_items();
                                    }}};
    // The league's row is nested in this condition: it needs the hall of fame and the engine flag
    // together. LOG OFF is pushed after all of them and so stays last, whichever rows are there.
    if (state.is_engine_flag_active(ENGINE_VELLDEX)) {
        rows.push_back(
            {"PROF." + words.professor + "'s PC", "hollicks_pc", "accessed", ask_for_rating});
        if (hall_of_fame(state)) {
            rows.push_back({"<MRLK>LEAGUE", "hof_pc", "accessed", [](const Gen1PcVisit& visit) {
                                visit.menu.open<FamePart>([visit] { visit.open_top(); });
                            }});
        }
    }
    rows.push_back({"LOG OFF", {}, {}, nullptr});
    menu.open<TopMenu>(*this, std::move(rows));
}

void Gen1PcVisit::go_back(const MenuPart* from) const {
    // Without a top list behind it, leaving the PC means switching it off, and the menu is not
    // closed first. At a centre the old menu goes before the list opens; from is null when no menu
    // had been opened.
    if (!memory->centre) {
        switch_off();
        return;
    }
    if (from) {
        menu.close(*from);
    }
    open_top();
}

void Gen1PcVisit::switch_off() const {
    menu.play_own(Gen1Sfx::SFX_TURN_OFF_PC);
    // Leaving waits for the sound, or the screen would be gone while it plays.
    menu.hold_for_sound([&screen = menu] { screen.leave(); });
}

LetterSpeed Gen1PcVisit::speed() const {
    // Read from the shared memory at the moment a text opens, so a change of instant affects the
    // next text and not one already printing.
    return memory->instant ? LetterSpeed::INSTANT : LetterSpeed::OPTION;
}

const Gen1PcHabits& Gen1PcHabits::of(const GameData& data) {
    static constexpr Gen1PcHabits FIRST_TWO = {.storage_asks = true,
                                               .item_texts_stand_at_once = false},
                                  OSTRIN = {.storage_asks = false,
                                            .item_texts_stand_at_once = true};
    return data.id() == RomRegistry::OSTRIN ? OSTRIN : FIRST_TWO;
}

int Gen1PcVisit::box() const {
    // Bounds the saved number, since callers use the result directly as an index into the boxes.
    return std::clamp<int>(menu.game().save->current_box, 0, Gen1Layout::BOX_COUNT - 1);
}

std::string Gen1PcVisit::text(std::string_view run, std::string_view name) const {
    const Overworld& world = menu.world();
    // Only the two names are filled in here; the numbered gaps stay for text_of.
    return filled(menu.data().texts().special_text(run, name), {},
                  {{"<PLAYER>", world.player.name}, {"<RIVAL>", world.rival_name}});
}

std::string Gen1PcVisit::text_of(std::string_view run, std::string_view name,
                                 const Gen2SaveMon& mon) const {
    const std::string called = display_name(mon, menu.data());
    if (name == "mon_was_stored") { // in a box
        // This text takes the box as a second filling, counted from 1: box 0 is told as "1".
        return filled(text(run, name), {called, std::to_string(box() + 1)});
    }
    return filled(text(run, name), {called});
}

void Gen1PcVisit::say(const std::string& words, Then then) const {
    // An empty text opens no message, yet the visit must go on, so then runs at once.
    if (words.empty()) {
        then();
    } else {
        menu.open<MenuMessage>(words, std::move(then), speed());
    }
}

std::unique_ptr<MenuScreen> open_gen1_pc(const MenuWorld& game, requests::Pc::Mode mode) {
    using Mode = requests::Pc::Mode;
    // Only the two direct modes skip the top list. They also start with instant texts, as if the
    // player had just entered that PC from the list.
    const bool centre = mode != Mode::GEN1_PLAYERS_PC && mode != Mode::GEN1_TOBRIXS_PC;
    auto opened = open_talk(game);
    const Gen1PcVisit visit{*opened, std::make_shared<Gen1PcVisit::Memory>(Gen1PcVisit::Memory{
                                         .centre = centre, .instant = !centre})};
    // The first menu is opened on the screen before it is returned, so the caller gets one that is
    // ready to run.
    mode == Mode::GEN1_PLAYERS_PC   ? visit.open_items()
    : mode == Mode::GEN1_TOBRIXS_PC ? visit.open_storage()
                                    : visit.open_top();
    return opened;
}

} // namespace tavrel
