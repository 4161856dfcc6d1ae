/*
 * Drives the save-slot screen: lists a cartridge's slots, describes the selected one for the page,
 * and starts, continues, renames or deletes games. The free functions turn a row from the store
 * into display words. The shared state is rows_, slot_ and save_: refresh() rereads the rows and
 * settles on a slot, then select() loads its save and signals the page to read the properties
 * again. Actions act on slot_, so it has to be right before they run. Ways out to other screens
 * set leaving_ first, which makes later presses do nothing. Failures are told through fail(),
 * which plays a sound and shows a toast.
 */
#include "game/launcher/saves/slots_model.h"

#include <QDateTime>
#include <QLocale>
#include <algorithm>

#include "game/core/clock.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/map_data.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/launcher/look/qt_text.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = LauncherStatus::Kind;
using Theme = Gen2LauncherTheme;

/// "OK", "SLEEP" or "FAINTED".
std::string condition_of(const Gen2SaveMon& mon) {
    // A status name wins over the hit points: a mon with 0 HP that still has a status shows that
    // status, not "FAINTED". Only an empty name lets the hit points decide.
    std::string name(Gen2Status::name_of(mon.status));
    for (char& letter : name) {
        // toupper is undefined for negative values, which a plain char may hold, hence the cast to
        // unsigned char first.
        letter = static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
    }
    return !name.empty() ? name : mon.hp > 0 ? "OK" : "FAINTED";
}

// state and tone point at string literals, so they need no owner. words owns its text because it
// may be built from the row.
struct SlotWords {
    const char *state, *tone;
    std::string words;
};

// The first match wins, so the order matters: a slot that needs a mod is told as such before valid
// is looked at, and would otherwise read "Unreadable" if it is also not valid.
SlotWords words_of(const SlotRow& row) {
    if (!row.exists) {
        return {"Empty", "muted", "No player data in this slot."};
    }
    if (!row.needs.empty()) {
        return {"Needs a mod", "warning", "Needs " + row.needs + "."};
    }
    if (!row.valid) {
        return {"Unreadable", "error", row.message};
    }
    return row.run_over ? SlotWords{"Run over", "error", "This Brennock ended."}
                        : SlotWords{"Ready", "success", "Ready to continue."};
}

/// "today 18:30", "2 Jan 18:30" or "2 Jan 2026".
QString moment_words(std::int64_t moment, std::int64_t now) {
    // Both moments are turned into local time, so "today" means the user's calendar day and not
    // the last 24 hours: a save from 23:50 looked at by 00:10 gets its date instead.
    const QDateTime then = QDateTime::fromSecsSinceEpoch(moment);
    const QDate today = QDateTime::fromSecsSinceEpoch(now).date();
    // The C locale keeps the month names English whatever the system's language is. The day is
    // compared before the year, since a moment of today also lies in this year.
    return QLocale::c().toString(then, then.date() == today                 ? "'today' HH:mm"
                                       : then.date().year() == today.year() ? "d MMM HH:mm"
                                                                            : "d MMM yyyy");
}

/// What tells a game without a name from the others: where its player is, how long he has played,
/// and when he saved.
QString traits_of(const SlotRow& row, const GameData& data, std::int64_t now) {
    QStringList traits;
    // A map the game data does not know simply leaves the place out; the play time is still shown.
    if (const Gen2WorldMap* const map = data.maps().world_map(row.map.group, row.map.number)) {
        const Gen2WorldMap* const before =
            data.maps().world_map(row.came_from.group, row.came_from.number);
        traits << name_of_save(
            data.town_map().landmark_name(data.town_map().map_landmark(map, before)));
    }
    // Hours of " 5" and minutes of "07" read "played 5:07"; trimming takes off the blank that
    // would stand after "played".
    traits << qt("played " + trimmed(row.played.hours_text()) + ":" + row.played.minutes_text());
    if (row.saved_at > 0) {
        traits << moment_words(saturate(row.saved_at), now);
    }
    // An empty trait, such as a landmark without a name, would leave a gap of two separators in
    // the joined text.
    traits.removeAll("");
    for (QString& trait : traits) { // lines end between them only
        // Blanks within a trait become non-breaking ones, while the separator put in by join()
        // keeps plain blanks, where a line may break.
        trait = trait.simplified().replace(' ', QChar::Nbsp);
    }
    return traits.join("   ");
}

// The user's own label comes first, then the traits of a readable save. A slot with neither shows
// the sentence of its state, so the reason it cannot be read appears on the card.
QVariantMap card_of(const SlotRow& row, const GameData& data, std::int64_t now) {
    const SlotWords words = words_of(row);
    return {{"title", qt("Slot " + std::to_string(row.slot + 1))},
            {"state", words.state},
            {"tone", words.tone},
            {"words", !row.label.empty() ? qt(row.label)
                      : row.valid        ? traits_of(row, data, now)
                                         : qt(words.words)}};
}

} // namespace

// Members are initialised in the order the class declares them, so data_ reads the session from
// parts_ after it was moved into place. data_ is set once here and may be null, which the methods
// have to check before they use it.
SlotsModel::SlotsModel(Parts parts, LauncherKit* kit)
    : parts_(std::move(parts)), shell_(kit), data_(parts_.session.data_or_any()) {}

// The session's slot is taken before refresh(), which keeps it if it still has a row and picks
// another if not.
void SlotsModel::open() {
    slot_ = parts_.session.selected_save_slot(); // whoever comes back from there finds it again
    refresh();
}

/// Looks at the slots again. Only one with a save stays selected, or else the one saved last is.
void SlotsModel::refresh() {
    if (!data_) {
        fail("No cartridge cache is ready.", "Return to the shelf and import a supported dump.");
        return;
    }
    // If the saves cannot be reached, the user has been told and the list is empty, which leaves
    // slot_ at -1 below.
    rows_ = reaches_slots() ? parts_.store.slots_for(*data_) : std::vector<SlotRow>();
    former_ = parts_.store.former_games(*data_);
    if (std::ranges::find(rows_, slot_, &SlotRow::slot) == rows_.end()) {
        // With slots 0, 2 and 5 saved at 100, 300 and 200, slot 2 is taken. Of equal times the
        // earlier row wins.
        slot_ = rows_.empty() ? -1 : std::ranges::max_element(rows_, {}, &SlotRow::saved_at)->slot;
    }
    // Goes through select() even for an unchanged slot, because the save behind it may have
    // changed and the page has to be signalled.
    select(slot_);
}

// Dereferences data_, so callers check it first. It reports the failure itself; they only have to
// stop.
bool SlotsModel::reaches_slots() {
    const Result reached = parts_.store.reach(dump_of(*data_));
    if (!reached) {
        fail("The saves of this cartridge cannot be read.", reached);
    }
    return reached.ok;
}

// Unlike refresh(), this accepts a slot without a row, which newSlot() relies on. slot_ has to be
// set before row(), which looks it up. save_ ends up null if the row is not valid or loading gives
// nothing.
void SlotsModel::select(int slot) {
    slot_ = slot;
    save_ = row().valid ? parts_.store.load_result(slot, *data_).save : nullptr;
    Q_EMIT changed();
}

void SlotsModel::tell(const LauncherStatus& status) {
    if (status.kind == Kind::ERROR) {
        parts_.play_sound("error");
    }
    shell_.toast()->show(status);
}

void SlotsModel::fail(const std::string& title, const std::string& detail) {
    tell({Kind::ERROR, title, detail});
}

/// A full disk, for one, is only named in the detail.
void SlotsModel::fail(const std::string& title, const Result& why) {
    // The detail goes on a line of its own below the message, and no empty line is added when
    // there is none.
    fail(title, why.message + (why.detail.empty() ? "" : "\n" + why.detail));
}

// Only hands over a sheet and returns; run is kept for the sheet's action. Callers therefore put
// what follows the answer into run, not after the call.
void SlotsModel::ask(std::string title, std::string words, std::string action,
                     std::function<void()> run, bool careful, Theme::Variant variant) {
    parts_.ask(std::make_unique<QuestionSheet>(
        QuestionSheet::Content{.title = std::move(title),
                               .texts = {{std::move(words)}},
                               .actions = {{std::move(action), "", variant, std::move(run)}},
                               .careful = careful}));
}

std::string SlotsModel::number() const {
    return std::to_string(slot_ + 1);
}

// Returns a copy, so it stays usable after rows_ is replaced. A slot that is not listed, as for a
// new game, gets the store's empty row.
SlotRow SlotsModel::row() const {
    const auto found = std::ranges::find(rows_, slot_, &SlotRow::slot);
    return found == rows_.end() ? Gen2SaveStore::empty_slot_row(slot_) : *found;
}

// What the page shows.

QString SlotsModel::cartridge() const {
    return data_ ? qt(data_->title()) : "No cartridge selected";
}

QVariantList SlotsModel::cards() const {
    QVariantList cards;
    for (const SlotRow& row : rows_) {
        // rows_ is only filled when data_ is there, so the loop body is not entered without it.
        cards << card_of(row, *data_, parts_.clock.unix_seconds());
    }
    return cards;
}

// A card's index is not its slot number: with rows for slots 0 and 3, selecting slot 3 gives card
// 1. A free slot chosen for a new game has no card and gives -1.
int SlotsModel::selected_card() const {
    const auto found = std::ranges::find(rows_, slot_, &SlotRow::slot);
    return found == rows_.end() ? -1 : static_cast<int>(found - rows_.begin());
}

QVariantMap SlotsModel::details() const {
    if (!data_ || slot_ < 0) {
        return {};
    }
    const SlotRow row = this->row();
    QVariantMap details = card_of(row, *data_, parts_.clock.unix_seconds());
    // Replaces the label or traits that card_of() put there with the sentence about the slot's
    // state; the label gets an entry of its own below.
    details["words"] = qt(words_of(row).words);
    details["exists"] = row.exists;
    details["readable"] = save_ != nullptr;
    details["waits"] = !row.needs.empty();
    details["over"] = row.run_over;
    details["label"] = qt(row.label);
    details["battery"] = data_->generation() != RomRegistry::GEN3;
    // The entries from here on exist only when the save was loaded, so the page has to look at
    // "readable" before it uses them.
    if (save_) {
        // A save without run rules counts as a vanilla game.
        const std::string_view challenge = save_->run_rules
                                               ? std::string_view(save_->run_rules->challenge())
                                               : Gen2Rules::CHALLENGE_VANILLA;
        details["lines"] = QStringList{"Player: " + name_of_save(save_->player_name),
                                       "Mode: " + qt(Gen2Rules::challenge_title(challenge)),
                                       QString("Resets: %1").arg(save_->reset_count)};
        details["gifts"] = save_->mystery_gift.daily_partners != Gen2MysteryGift::LOCKED;
        details["members"] = members();
        details["run"] = run();
    }
    return details;
}

QVariantMap SlotsModel::member(const Gen2SaveMon& mon) const {
    const std::string condition = condition_of(mon);
    const int most = max_hp(mon, *data_);
    const std::string health = format_text("HP %d/%d", mon.hp, most);
    const std::string level = format_text("Lv.%d   ", mon.level);
    QVariantMap member{{"name", name_of_save(display_name(mon, *data_))}};
    // An egg gets only its name and words; species, moves and health are left out.
    if (mon.is_egg) {
        member["words"] = "Waits to hatch";
        return member;
    }
    QStringList moves;
    // The first empty move ends the list, so moves stored after a gap are not shown.
    for (std::size_t slot = 0; slot < mon.moves.size() && mon.moves[slot] != 0; ++slot) {
        moves << qt(format_text("%s %d/%d", data_->moves().move(mon.moves[slot]).name.c_str(),
                                mon.pp[slot], max_pp(mon, *data_, static_cast<int>(slot))));
    }
    // The blanks at the end of level separate it from health: "Lv.12   HP 20/35   OK".
    member["words"] = qt(level + health + "   " + condition);
    member["kind"] = qt(data_->creatures().species(mon.species).name + "   " + level + health);
    member["condition"] = qt(condition);
    member["tone"] = condition == "OK" ? "success" : "warning";
    // A share from the hit points, such as 15 of 60 giving 0.25. The check avoids a division by
    // zero.
    member["health"] = most > 0 ? static_cast<double>(mon.hp) / most : 0.0;
    member["held"] = mon.item == 0 ? QString() : qt(data_->items().item(mon.item).name);
    member["moves"] = moves;
    return member;
}

// Gives MAX_PARTY entries whatever the party's size, so unfilled places show as, say, "5. Empty".
// save_ must not be null; details() checks that.
QVariantList SlotsModel::members() const {
    QVariantList members;
    for (int i = 0; i < Gen2SaveData::MAX_PARTY; ++i) {
        QVariantMap member = i < std::ssize(save_->party)
                                 ? this->member(save_->party[static_cast<std::size_t>(i)])
                                 : QVariantMap{{"name", "Empty"}};
        member["title"] = QString("%1. %2").arg(i + 1).arg(member["name"].toString());
        members << member;
    }
    return members;
}

/// Of a run with one catch per area; nothing for the others.
QVariantMap SlotsModel::run() const {
    if (!save_->run_rules || !save_->run_rules->is_brennock()) {
        return {};
    }
    const Gen2Brennock& run = save_->brennock;
    std::vector<std::string> lost;
    for (const Gen2Brennock::Grave& grave : run.graveyard) {
        lost.push_back(format_text("%s Lv.%d", Gen2Brennock::grave_name(*data_, grave).c_str(),
                                   static_cast<int>(grave.level)));
    }
    // One area and two graves read "1 area met, 2 lost."; four areas in a finished run begin with
    // "This run is over. 4 areas met".
    return {{"words", qt(format_text("%s%zu area%s met, %zu lost.",
                                     run.run_over() ? "This run is over. " : "", run.areas.size(),
                                     run.areas.size() == 1 ? "" : "s", lost.size()))},
            {"lost", name_of_save(join_texts(lost, ", "))},
            {"tone", run.run_over() ? "error" : "muted"}};
}

// A new game.

QStringList SlotsModel::challenges() const {
    // Keeps the order of CHALLENGES, because the page hands back an index into this list.
    QStringList titles;
    for (const std::string_view challenge : Gen2Rules::CHALLENGES) {
        titles << qt(Gen2Rules::challenge_title(challenge));
    }
    return titles;
}

void SlotsModel::choose_challenge(int challenge) {
    // Indexes outside the list are ignored. challenge_detail() and startGame() index CHALLENGES
    // with challenge_ unchecked and rely on this.
    if (challenge >= 0 && challenge < std::ssize(Gen2Rules::CHALLENGES)) {
        challenge_ = challenge;
        Q_EMIT challengeChanged();
    }
}

QString SlotsModel::challenge_detail() const {
    return qt(
        Gen2Rules::challenge_detail(Gen2Rules::CHALLENGES[static_cast<std::size_t>(challenge_)],
                                    data_ ? data_->generation() : RomRegistry::GEN2));
}

void SlotsModel::selectCard(int card) {
    if (card >= 0 && card < std::ssize(rows_)) {
        naming_ = false;
        // The slot is copied out before refresh() replaces rows_. If its save has gone in the
        // meantime, refresh() moves on to the one saved last.
        slot_ = rows_[static_cast<std::size_t>(card)].slot;
        refresh();
    }
}

void SlotsModel::newSlot() {
    if (!data_ || !reaches_slots()) {
        return;
    }
    const int free = parts_.store.next_free_slot(dump_of(*data_));
    if (free < 0) {
        fail("No new slot is available.", "Delete a save to free one.");
        return;
    }
    // naming_ is set first because select() signals the page. refresh() would not do here: it
    // drops a slot that has no row.
    naming_ = true;
    select(free);
}

// Nothing is overwritten yet, even after "Replace": this only opens the form, and startGame()
// hands the slot to the session.
void SlotsModel::newGame() {
    const auto show_form = [this] {
        naming_ = true;
        Q_EMIT changed();
    };
    if (row().exists) {
        ask("Replace slot " + number() + "?", "The save in it is overwritten by a new game.",
            "Replace", show_form, true);
    } else {
        show_form();
    }
}

void SlotsModel::cancelNewGame() {
    naming_ = false;
    Q_EMIT changed();
}

void SlotsModel::startGame(const QString& label) {
    if (leaving_) {
        return;
    }
    if (!data_) {
        fail("New game unavailable.", "No imported cartridge cache is selected.");
        return;
    }
    // With no slot selected, as when the cartridge has no saves yet, the game goes into a free
    // one.
    const int slot = slot_ >= 0 ? slot_ : parts_.store.next_free_slot(dump_of(*data_));
    if (slot < 0) {
        fail("New game was not created.", "Every save slot is in use.");
        return;
    }
    // Trimmed before counting, so blanks around the name do not use up its length.
    const std::string name = trimmed(label.toStdString());
    if (character_count(name) > Gen2SaveData::MAX_LABEL) {
        fail("New game was not started.",
             format_text("A save name is at most %d characters.", Gen2SaveData::MAX_LABEL));
        return;
    }
    // Tried before the session is touched, so that a failure leaves the user on the form with the
    // slot and name unchanged.
    if (const Result tried = parts_.store.try_writing(dump_of(*data_)); !tried) {
        fail("New game was not started.", tried);
        return;
    }
    parts_.session.begin_new_game(
        data_->id(), slot, name,
        std::string(Gen2Rules::CHALLENGES[static_cast<std::size_t>(challenge_)]));
    leaving_ = true;
    parts_.change_screen(parts_.ways.opening);
}

// Into play.

bool SlotsModel::enter_slot(const std::string& problem, const std::string& detail) {
    // The session is asked only with a cartridge and a slot at hand. All three failures end in the
    // caller's message and false.
    if (data_ && slot_ >= 0 && parts_.session.select_save_slot(data_->id(), slot_)) {
        return true;
    }
    fail(problem, detail);
    return false;
}

void SlotsModel::leave_for(const App::MakeScreen& screen, const char* problem) {
    // leaving_ is tested first, so a second press neither selects again nor brings up an error.
    if (!leaving_ && enter_slot(problem, "Select a readable slot first.")) {
        leaving_ = true;
        parts_.change_screen(screen);
    }
}

// A null save_ covers a missing cartridge too, since saves are only loaded with data_ there.
void SlotsModel::play() {
    if (leaving_ || !save_) {
        return;
    }
    if (row().run_over) {
        fail("This run is over.", "A Brennock that wiped cannot be continued.");
        return;
    }
    const auto enter = [this] {
        // Checked again because this may run from the question sheet, some time after the checks
        // above.
        if (leaving_ || !enter_slot("Could not select save slot.",
                                    "The selected cartridge is not in the registry.")) {
            return;
        }
        leaving_ = true; // a second press must not launch again
        parts_.play_sound("power");
        shell_.flash([this] { parts_.change_screen(parts_.ways.world); }, false);
    };
    // A slot that cannot be written does not forbid playing; the user is asked first and told the
    // reason.
    if (const Result tried = parts_.store.try_writing(dump_of(*data_), slot_); !tried) {
        const bool saves_all = save_->run_rules && save_->run_rules->is_brennock();
        ask("Play without saving?",
            std::string(saves_all ? "What you do will be lost, and a Brennock neither catches nor "
                                    "uses anything that it cannot save. "
                                  : "What you do will be lost. ") +
                tried.message,
            "Play", enter, true);
        return;
    }
    enter();
}

void SlotsModel::showParty() {
    if (save_) {
        shell_.select("party");
    }
}

// If the slot no longer has a save, refresh() selects another, and the party shown is that one's.
// With no readable save the page stays where it is.
void SlotsModel::open_party(int slot) {
    slot_ = slot;
    refresh();
    showParty();
}

void SlotsModel::openBoxes() {
    leave_for(parts_.ways.boxes, "The storage could not open.");
}

void SlotsModel::startBattle() {
    leave_for(parts_.ways.battle, "The battle could not begin.");
}

void SlotsModel::edit() {
    leave_for(parts_.ways.editor, "The editor could not open.");
}

void SlotsModel::exchangeGifts() {
    leave_for(parts_.ways.gift, "No gift can be exchanged.");
}

void SlotsModel::goBack() {
    // close_sheet() does the closing within the condition, so one press closes one sheet and goes
    // no further. The branches below likewise undo one thing per press, and the shelf comes last.
    if (leaving_ || parts_.close_sheet()) {
        return;
    }
    if (dialog_.connected()) {
        dialog_.end();
    } else if (shell_.current() == "party") {
        shell_.select("saves");
    } else if (naming_) {
        cancelNewGame();
    } else {
        goToShelf();
    }
}

void SlotsModel::goToShelf() {
    if (!leaving_) {
        leaving_ = true;
        shell_.flash([this] { parts_.change_screen(parts_.ways.launcher); });
    }
}

// Its name and its end.

void SlotsModel::rename(const QString& label) {
    if (!data_) {
        return;
    }
    const Result renamed = parts_.store.rename_slot(slot_, label.toStdString(), *data_);
    // Tested before the general failure because the slot itself was renamed: the user is warned,
    // but the reloading below still has to happen.
    if (renamed.reason == Gen2SaveStore::NO_BACKUP) {
        fail("Renamed slot " + number() + ", but not its backup.", renamed.detail);
    } else if (!renamed) {
        fail("The slot was not renamed.", renamed);
        return;
    } else {
        tell({Kind::SUCCESS, "Renamed slot " + number() + ".", label.toStdString()});
    }
    // The session holds its own view of the selected save, which would keep the old name without
    // this.
    parts_.session.reload_selected_save();
    refresh();
}

void SlotsModel::remove() {
    if (!row().exists) {
        return;
    }
    ask(
        "Delete slot " + number() + "?", "This cannot be undone.", "Delete",
        [this] {
            // slot_ is read when the user confirms, while the question's title was made when it
            // was asked.
            if (const Result gone = parts_.store.delete_slot(dump_of(*data_), slot_); !gone) {
                fail("The slot was not deleted.", gone);
                refresh(); // another window may have saved into it
                return;
            }
            parts_.session.reload_selected_save();
            // Told before slot_ is reset, since number() would give 0 for -1.
            tell({Kind::INFO, "Deleted slot " + number() + "."});
            slot_ = -1;
            refresh();
            // Sent after refresh(), so that listeners already find the new selection.
            Q_EMIT removed();
        },
        true, Theme::DANGER);
}

} // namespace tavrel
