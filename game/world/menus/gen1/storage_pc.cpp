/*
 * Runs the creature storage of a PC. StorageMenu picks an action, MonList a creature and
 * MonActions what to do with it; Storage then carries it out on the save, and its tell leads back
 * to a new StorageMenu. BoxChoice switches the current box and saves with it. Menus close
 * themselves before the next one opens, so they first copy out what the following steps need.
 * Nearly all of them read the party and boxes straight from the save, and so show its state at
 * that moment.
 */
#include <algorithm>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/screens/link_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field_rules.h"
#include "game/growth/stored_mon.h"
#include "game/render/page/services/service_page.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_data.h"
#include "game/save/save_storage.h"
#include "game/save/save_store.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/menus/boxes/box_menu.h"
#include "game/world/menus/boxes/box_print.h"
#include "game/world/menus/gen1/list_menu.h"
#include "game/world/menus/gen1/pc_visit.h"
#include "game/world/menus/menu_offer.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/stats_view.h"
#include "game/world/menus/start/save_question.h"
#include "game/world/overworld/people/companion.h"
#include "game/world/overworld/world_api.h"

namespace tavrel {
namespace {

// These are actions, not places in the menu: the rows of a game come from tobrixs_pc_rows, and
// each carries its action.
enum StorageRow { WITHDRAW, DEPOSIT, RELEASE, CHANGE_BOX, SEE_YA, PRINT_BOX };

/// Clips of the walking companion's voice.
constexpr int STORED_CLIP = 27, TAKEN_OUT_CLIP = 34, UNHAPPY_CLIP = 39;

/// The number of the current box, in a corner.
Layer box_number(const Gen2WorldServicePage& page, int box, Point corner) {
    Gen2WorldServicePage::View view;
    // Boxes count from 0 in the code and from 1 on the screen, so box 0 reads "1".
    view.note = {{corner.x, corner.y, 11, 4},
                 {{"BOX No.", {1, 2}}, {std::to_string(box + 1), {9, 2}}}};
    return page.layers(view).front();
}

struct Storage {
    Gen1PcVisit visit;

    MenuScreen& menu() const { return visit.menu; }
    Gen2SaveData& save() const { return *menu().game().save; }
    const std::vector<Gen2SaveMon>& mons(int row) const {
        // Any row but DEPOSIT means the current box, PRINT_BOX included. The result refers into
        // the save, so moving or releasing a creature changes it.
        return row == DEPOSIT ? save().party
                              : save().boxes[static_cast<std::size_t>(visit.box())].mons;
    }
    Gen2SaveStorage::Context context() const { return storage_of(menu()); }
    bool is_companion(const Gen2SaveMon& mon) const {
        return SaveBattleAdapter::is_walking_companion(menu().data(), save(), mon);
    }

    /// The text that says why not; empty if it can be.
    std::string_view refusal(int row) const {
        const auto party = save().party.size();
        const auto stored = save().boxes[static_cast<std::size_t>(visit.box())].mons.size();
        // The order decides which reason is given: with one creature in the party and a full box,
        // the player hears that the last one cannot be deposited. Release needs only a filled box,
        // and rows without a condition get the empty text.
        switch (row) {
            case DEPOSIT:
                return party <= 1                           ? "cant_deposit_last"
                       : stored >= Gen1Layout::BOX_CAPACITY ? "box_full"
                                                            : "";
            case WITHDRAW:
                return stored == 0                        ? "no_mon"
                       : party >= Gen2SaveData::MAX_PARTY ? "cant_take_mon"
                                                          : "";
            case RELEASE:
                return stored == 0 ? "no_mon" : "";
            default:
                return "";
        }
    }

    /// The last word of everything that is done here.
    void tell(const std::string& text) const {
        // The callback takes its own copy of the visit, as the Storage that speaks is often a
        // local of a menu already closed.
        visit.say(text, [visit = visit] { visit.open_storage(); });
    }
    void refuse(std::string_view name) const { tell(visit.text("tobrixs_pc", name)); }
    void refuse(const Result& refused, std::string_view name) const {
        // A failed save has a message of its own; other failures are told with the text the caller
        // names.
        is_unsaved(refused.reason) ? tell(SAVE_FAILED) : refuse(name);
    }

    void play_clip(int clip) const {
        menu().game().services.sound.play_zumbrel_clip(
            menu().data().sounds().gen1_zumbrel_cry(clip));
    }
    void cry(const Gen2SaveMon& mon, int companion_clip) const {
        if (is_companion(mon)) {
            play_clip(companion_clip);
        } else {
            menu().game().services.sound.play(menu().data().sounds().cry(mon.species));
        }
    }

    void deposit(int index) const {
        // Copied before the move, since the entry leaves the party while the cry and the text
        // still need the creature.
        const Gen2SaveMon mon = mons(DEPOSIT)[static_cast<std::size_t>(index)];
        const auto done = Gen2SaveStorage::deposit_party_to_box(context(), index, visit.box());
        if (!done) {
            refuse(done, "box_full");
            return;
        }
        please_companion(menu().world(), JOY_DEPOSITED, index);
        menu().party_changed();
        cry(mon, STORED_CLIP);
        tell(visit.text_of("tobrixs_pc", "mon_was_stored", mon));
    }
    void withdraw(int index) const {
        // As with a deposit, a copy is kept: after the move this index means another creature, or
        // none.
        const Gen2SaveMon mon = mons(WITHDRAW)[static_cast<std::size_t>(index)];
        const auto done = Gen2SaveStorage::withdraw_box_to_party(context(), visit.box(), index);
        if (!done) {
            refuse(done, "cant_take_mon");
            return;
        }
        menu().party_changed();
        // A walking companion answers with its clip, any other creature with the cry of its
        // species.
        cry(mon, TAKEN_OUT_CLIP);
        tell(visit.text_of("tobrixs_pc", "mon_is_taken_out", mon));
    }
    void release(int index) const {
        // The copy is all that is left of the creature once it has been released; its cry and name
        // come from there.
        const Gen2SaveMon mon = mons(RELEASE)[static_cast<std::size_t>(index)];
        const auto done = Gen2SaveStorage::release_box_slot(context(), visit.box(), index);
        if (!done) {
            refuse(done, "no_mon");
            return;
        }
        menu().game().services.sound.play(menu().data().sounds().cry(mon.species));
        tell(visit.text_of("tobrixs_pc_2", "mon_was_released", mon));
    }
};

/// What can be done with a creature of the list.
class MonActions : public MenuOffer {
public:
    MonActions(MenuScreen& menu, Storage storage, int row, int index)
        : MenuOffer(menu, box(), {row == DEPOSIT ? "DEPOSIT" : "WITHDRAW", "STATS", "CANCEL"},
                    true),
          storage_(std::move(storage)),
          row_(row),
          index_(index) {
        const std::string text = storage_.visit.text("tobrixs_pc", "what");
        // Where the storage asks, the question stands there at once whatever the text speed;
        // otherwise the choices are offered without words.
        Gen1PcHabits::of(menu.data()).storage_asks ? ask(text, true) : offer();
    }

private:
    static Gen2MenuBox box() {
        return Gen2MenuBox::from_coords(9, 10, 19, 17, Gen2MenuBox::STATICMENU_CURSOR);
    }

    void chosen(int action) override {
        constexpr int MOVE = 0, STATS = 1;
        if (action == STATS) {
            // The stats lie over this menu, which stays open. The cursor returns to the first row,
            // so it is there when the stats are closed.
            menu().open<StatsView>(storage_.mons(row_), index_);
            go_to(0);
            return;
        }
        // Closing comes next, and the members must not be used after it; storage, index and
        // direction are therefore taken out first.
        const Storage storage = storage_;
        const int index = index_;
        const bool deposits = row_ == DEPOSIT;
        menu().close(*this);
        // Only CANCEL is left here, as STATS has returned above. It goes back to the storage menu
        // and not to the list.
        if (action != MOVE) {
            storage.visit.open_storage();
        } else {
            deposits ? storage.deposit(index) : storage.withdraw(index);
        }
    }
    void refused() override {
        // The visit is copied because the storage it belongs to goes with this menu.
        const Gen1PcVisit visit = storage_.visit;
        menu().close(*this);
        visit.open_storage();
    }

    Storage storage_;
    int row_, index_;
};

class MonList : public Gen1ListMenu {
public:
    MonList(MenuScreen& menu, Storage storage, int row)
        : Gen1ListMenu(menu), storage_(std::move(storage)), row_(row) {
        // Said instantly, as the question only stands under the list and nothing waits for it.
        if (Gen1PcHabits::of(menu.data()).storage_asks) {
            say(storage_.visit.text("tobrixs_pc", "what"), LetterSpeed::INSTANT);
        }
    }

private:
    int count() const override { return static_cast<int>(storage_.mons(row_).size()); }
    ListRow row(int index) const override {
        const Gen2SaveMon& mon = storage_.mons(row_)[static_cast<std::size_t>(index)];
        return {.name = display_name(mon, menu().data()), .level = mon.level};
    }

    void leave() override {
        const Gen1PcVisit visit = storage_.visit;
        // Clears the shared flag before the storage menu opens, since that menu reads it when it
        // is built.
        visit.memory->instant = false;
        menu().close(*this);
        visit.open_storage();
    }

    void choose(int index) override {
        const Storage storage = storage_;
        const int row = row_;
        // Index is always that of a creature: this list holds no row, so A on CANCEL goes to
        // leave. The copy outlasts the close below.
        const Gen2SaveMon mon = storage.mons(row)[static_cast<std::size_t>(index)];
        storage.visit.memory->instant = false;
        // Release asks first and keeps the list open under the question, so that a "no" returns to
        // it. The walking companion is never asked about; it refuses further down.
        if (row == RELEASE && !storage.is_companion(mon)) {
            ask_to_release(index);
            return;
        }
        menu().close(*this);
        if (row == RELEASE) {
            storage.play_clip(UNHAPPY_CLIP);
            storage.tell(storage.visit.text_of("tobrixs_pc_unhappy", "unhappy", mon));
        } else if (row == DEPOSIT && storage.is_companion(mon) &&
                   sleeping_companion_slot(storage.menu().world()) >= 0) {
            storage.tell(storage.visit.text("tobrixs_pc_sleeping", "no_response"));
        } else {
            storage.menu().open<MonActions>(storage, row, index);
        }
    }

    void ask_to_release(int index) {
        const Gen2SaveMon& mon = storage_.mons(row_)[static_cast<std::size_t>(index)];
        menu().open<MenuQuestion>(storage_.visit.text_of("tobrixs_pc_2", "once_released", mon),
                                  [this, index](bool yes) {
                                      if (yes) {
                                          // The question holds a pointer to this list, which
                                          // therefore has to stay open until the answer. On "yes"
                                          // the storage is copied before the list closes, and the
                                          // release works on the copy alone.
                                          const Storage storage = storage_;
                                          menu().close(*this);
                                          storage.release(index);
                                      }
                                  });
    }

    Storage storage_;
    int row_;
};

class StorageMenu : public MenuOffer {
public:
    // The base class reads storage for its box and labels before storage_ takes it over.
    // Afterwards the parameter no longer holds the shared memory, so the body goes through
    // storage_.
    StorageMenu(MenuScreen& menu, Storage storage)
        : MenuOffer(menu, box(storage), labels(storage), false),
          storage_(std::move(storage)),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
        const auto& memory = *storage_.visit.memory;
        if (Gen1PcHabits::of(menu.data()).storage_asks) {
            // Both branches put the cursor on the row chosen last, so that it seems to be one menu
            // although it is built anew after each action.
            ask(storage_.visit.text("tobrixs_pc", "what"), memory.instant, memory.storage_row);
        } else {
            go_to(memory.storage_row);
            offer();
        }
    }

    std::vector<Layer> layers(const MenuOver& over) const override {
        std::vector<Layer> layers = MenuOffer::layers(over);
        // Hidden while a text is shown over the menu, as it sits in the lower part of the screen.
        if (page_ && !over.speech) {
            layers.push_back(box_number(*page_, storage_.visit.box(), {9, 14}));
        }
        return layers;
    }

private:
    static std::span<const Gen1Layout::PcRow> rows(const Storage& storage) {
        return Gen1Layout::tobrixs_pc_rows(storage.menu().data().id());
    }
    static std::vector<std::string> labels(const Storage& storage) {
        std::vector<std::string> labels;
        for (const auto& row : rows(storage)) {
            labels.emplace_back(row.label);
        }
        return labels;
    }
    static Gen2MenuBox box(const Storage& storage) {
        // The height follows the number of rows, which depends on the game.
        return Gen2MenuBox::from_coords(0, 0, 13, 11, Gen2MenuBox::STATICMENU_CURSOR)
            .fit_items(static_cast<int>(rows(storage).size()));
    }

    void refused() override { storage_.visit.go_back(this); }

    void chosen(int index) override {
        // The place is remembered, not the action, because the cursor is set by place when the
        // menu opens again.
        storage_.visit.memory->storage_row = index;
        const int row = rows(storage_)[static_cast<std::size_t>(index)].action;
        if (row == SEE_YA) {
            refused();
            return;
        }
        const Storage storage = storage_;
        // From here on only the local copy is used; the helpers below are static for the same
        // reason.
        menu().close(*this);
        if (row == CHANGE_BOX) {
            ask_to_change(storage.visit);
        } else if (row == PRINT_BOX) {
            print(storage);
        } else if (const std::string_view refusal = storage.refusal(row); !refusal.empty()) {
            storage.refuse(refusal);
        } else {
            storage.menu().open<MonList>(storage, row);
        }
    }

    static void ask_to_change(const Gen1PcVisit& visit) {
        visit.menu.open<MenuQuestion>(
            visit.text("change_box", "warning"),
            [visit](bool yes) {
                // Cleared for either answer, so the text of the next menu prints at the player's
                // speed.
                visit.memory->instant = false;
                yes ? visit.open_boxes() : visit.open_storage();
            },
            visit.speed());
    }

    static void print(const Storage& storage) {
        MenuScreen& menu = storage.menu();
        const auto page = Gen2WorldServicePage::from_data(menu.data(), menu.frame_style());
        // An empty box and a missing page end the same way: nothing is printed, and the text leads
        // back to the storage menu.
        if (storage.mons(PRINT_BOX).empty() || !page) {
            storage.tell(storage.visit.text("print_box", "no_mon"));
            return;
        }
        const LinkData& texts = menu.data().link();
        // The page is made with two status texts, one of them for no printer; when it ends, the
        // storage menu opens again.
        menu.open<BoxPrint>(page->gen1_box_print(texts.printer_status_string(NO_PRINTER),
                                                 texts.printer_status_string("press_b")),
                            [visit = storage.visit] { visit.open_storage(); });
    }

    Storage storage_;
    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
};

/// All boxes at once; a ball marks those where somebody lives.
class BoxChoice : public SpeakingPart {
public:
    BoxChoice(MenuScreen& menu, const Gen1PcVisit& visit)
        : SpeakingPart(menu),
          visit_(visit),
          cursor_(visit.box()),
          page_(Gen2WorldServicePage::from_data(menu.data(), menu.frame_style())) {
        say(visit.text("choose_box", "choose"), visit.speed());
    }

    std::vector<Layer> layers(const MenuOver& /*over*/) const override {
        if (!page_) {
            return {};
        }
        Gen2WorldServicePage::View view;
        view.box = words();
        // The list waits until the question has been printed, while the number of the current box
        // is shown from the start.
        if (!is_speaking()) {
            Gen2WorldServicePage::Menu list;
            list.box = Gen2MenuBox::from_coords(
                11, 0, 19, 13,
                Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_NO_TOP_SPACING);
            list.box.row_step = 1;
            list.box.over_textbox = true; // else the last box would be hidden
            list.content.cursor = cursor_;
            for (int box = 0; box < Gen1Layout::BOX_COUNT; ++box) {
                // Padding to two digits keeps the numbers in line: index 3 reads "BOX 4" with two
                // spaces' width for the number, index 9 "BOX10".
                list.content.items.push_back(format_text("BOX%2d", box + 1));
                if (!menu().game().save->boxes[static_cast<std::size_t>(box)].mons.empty()) {
                    // Matches the list's row step of 1 and its first item in row 1: box 3 gets its
                    // ball in row 4.
                    view.marks.push_back({18, 1 + box});
                }
            }
            view.menu = std::move(list);
        }
        std::vector<Layer> layers = page_->layers(view);
        // Shows the box that is current in the save, not the one under the cursor.
        layers.push_back(box_number(*page_, visit_.box(), {0, 0}));
        return layers;
    }

private:
    bool act(Button button) override {
        if (button == Button::A || button == Button::B) {
            menu().play(Gen2Sfx::SFX_READ_TEXT_2);
            const Gen1PcVisit visit = visit_;
            const int chosen = cursor_;
            // Visit and cursor are copied above because closing ends this menu; make_current is
            // static and needs nothing else.
            menu().close(*this);
            button == Button::A ? make_current(visit, chosen) : visit.open_storage();
        } else {
            cursor_ = std::clamp(cursor_ + list_step(button), 0, Gen1Layout::BOX_COUNT - 1);
        }
        return true;
    }

    /// The game is saved with the change, as the player was told before.
    static void make_current(const Gen1PcVisit& visit, int box) {
        const MenuWorld& game = visit.menu.game();
        // Keeps the number as it stood in the save, so that a failure can restore it exactly.
        // Going from 2 to 5, it sets 5 if the game was saved and 2 if not, and then opens the
        // storage menu.
        const auto change = [visit, box, before = int{game.save->current_box}](bool saved) {
            visit.menu.game().save->current_box = saved ? box : before;
            visit.open_storage();
        };
        // Set before writing, because the saved game has to contain the new box. Until a failed
        // write is settled, the save in memory already names it.
        game.save->current_box = box;
        // A game without a write function counts as saved, and the change simply stays.
        const Result written = game.write ? game.write() : Result::success();
        if (written.reason == Gen2SaveStore::CHANGED_ELSEWHERE) {
            // The save was changed elsewhere, so the player is asked before it is written over;
            // the answer reaches change as saved or not.
            visit.menu.open<SaveQuestion>(Gen2SavePrompt::Kind::LINK, change, game.write);
        } else if (!written) {
            // The old box comes back only after the message has been read, together with the
            // storage menu.
            visit.say(SAVE_FAILED, [change] { change(false); });
        } else {
            visit.open_storage();
        }
    }

    Gen1PcVisit visit_;
    int cursor_;
    std::unique_ptr<Gen2WorldServicePage> page_; ///< null without a font
};

} // namespace

void Gen1PcVisit::open_storage() const {
    if (menu.game().save) {
        menu.open<StorageMenu>(Storage{*this});
    } else {
        // No menu has been opened yet, so there is none to close: at a centre the top list
        // returns, elsewhere the PC switches off.
        go_back(); // nobody can be stored
    }
}

void Gen1PcVisit::open_boxes() const {
    menu.open<BoxChoice>(*this);
}

} // namespace tavrel
