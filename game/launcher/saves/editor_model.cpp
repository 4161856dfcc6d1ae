/*
 * Edits one save slot in memory and shows it to the pages as properties. load() builds the editor
 * from the slot; the editing calls pass a change to it and hand the Result to apply(), which
 * reports it and emits changed(), so that the pages read everything anew. The fields for map and
 * clock are kept apart in typed_ until movePlayer(), setClock() or save() takes them. Only save()
 * commits to the store. Reloading, leaving and closing the window go through ask_about_changes()
 * while something is unsaved.
 */
#include "game/launcher/saves/editor_model.h"

#include <algorithm>
#include <map>

#include "game/core/clock.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/growth/growth_habits.h"
#include "game/growth/stored_mon.h"
#include "game/launcher/look/qt_text.h"
#include "game/world/rules/pack/pack_rules.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/state_habits.h"

namespace tavrel {

namespace {

using Kind = LauncherStatus::Kind;

/// The engine flags of the badges that can be won on a cartridge.
std::vector<int> badge_flags(const GameData& data) {
    std::vector<int> flags;
    // Position 0 in the list stands for first_badge, not necessarily for badge 0. badges() and
    // setBadge() both build their list here, so an index means the same badge in both.
    for (int badge = StateHabits::of(data).first_badge; badge < BADGE_COUNT; ++badge) {
        flags.push_back(badge_flag(badge, data.is_quenloe_profile()));
    }
    return flags;
}

/// The editor hands on what the pack answers, which names its reason and says nothing.
std::string in_words(const std::string& refusal) {
    // Only these two reasons are put into words; any other message reaches the user unchanged.
    return refusal == refusals::POCKET_FULL       ? "there is no room for another kind of item"
           : refusal == refusals::ITEM_STACK_FULL ? "nobody can carry so many of one item"
                                                  : refusal;
}

// The fields of the map.
constexpr std::initializer_list<const char*> PLACE = {"group", "number", "x", "y"};
// The names must match the keys of stored_place(). Their order counts too: take_typed() answers in
// it, and take_time() reads the values by position, as take_place() does with those above.
constexpr std::initializer_list<const char*> TIME = {"day", "hour", "minute"};

/// Of a species, move or item, also of one that only a mod knew.
std::string shown_name(const auto& row, int number) {
    // A row numbered 0 counts as no row at all: 300 then reads "unknown 300". A row that exists
    // without a name reads "?".
    return row.number == 0    ? "unknown " + std::to_string(number)
           : row.name.empty() ? "?"
                              : row.name;
}

/// The name that the cartridge gives to all numbers without a real item: the one most often used.
std::string placeholder_name(const ItemData& items) {
    std::map<std::string, int> uses;
    for (int item = 1; item <= items.item_count(); ++item) {
        ++uses[items.item(item).name];
    }
    // The map is sorted by name, and max_element() keeps the first of equals, so a tie goes to the
    // name that sorts first.
    const auto most =
        std::ranges::max_element(uses, {}, [](const auto& use) { return use.second; });
    // A name counts as a placeholder from its second use on. With "A", "B", "X", "X" the answer is
    // "X"; with "A", "B", "X" the highest count is 1 and the answer is empty.
    return most != uses.end() && most->second > 1 ? most->first : std::string();
}

} // namespace

// data_ is read through parts_, as the parameter has been moved from by then; this needs parts_ to
// be declared before data_. If load() fails, editor_ stays null, which the calls below check for.
EditorModel::EditorModel(Parts parts, LauncherKit* kit)
    : parts_(std::move(parts)), shell_(kit), data_(parts_.session.selected_data()) {
    load();
}

// Everything is replaced only once the slot has been read. A failure leaves the former editor, its
// selection and the typed fields as they were.
bool EditorModel::load() {
    const int slot = parts_.session.selected_save_slot();
    if (!data_ || slot < 0) {
        return false;
    }
    const Gen2SaveStore::Loading loaded = parts_.store.load_result(slot, *data_);
    if (!loaded) {
        shell_.toast()->show({Kind::ERROR, "This slot could not be read.", loaded.message});
        return false;
    }
    editor_ = std::make_unique<Gen2SaveEditor>(*loaded.save, data_);
    // The old selection could name another creature or none in the new editor. box_ is kept, since
    // show_anew() checks it.
    member_ = box_slot_ = -1;
    typed_.clear();
    show_anew();
    return true;
}

// Ends an editing call, whether it worked or not. It needs an editor, because show_anew() uses it
// unchecked. After a refusal `done` is ignored, so callers may build it before they know the
// outcome.
void EditorModel::apply(const Result& result, const std::string& done) {
    if (result) {
        shell_.toast()->show({Kind::SUCCESS, done}); // without words it takes the last ones away
    } else {
        parts_.play_sound("error");
        shell_.toast()->show({Kind::ERROR, in_words(result.message), result.detail});
    }
    show_anew(); // a refused value goes back to what it was
}

void EditorModel::show_anew() {
    if (!editor_->has_box(box_)) { // nobody is left in one that the game doesn't have
        box_ = 0;
    }
    // The moment stands still while a time field is typed, so that the other fields don't run on
    // beside it: with a day typed at 10:59, hour and minute stay 10 and 59 until the time is
    // taken.
    if (!is_typed(TIME)) {
        shown_at_ = parts_.clock.unix_seconds();
    }
    Q_EMIT changed();
}

QString EditorModel::verdict() const {
    if (!editor_) {
        return "No save is open.";
    }
    const Result valid = editor_->validate();
    return valid ? "Validates clean" : qt(valid.message);
}

QString EditorModel::slot() const {
    // Slots count from 0 inside and from 1 for the user: slot 0 reads "Slot 1".
    return editor_ ? QString("Slot %1   %2")
                         .arg(editor_->save().slot + 1)
                         .arg(name_of_save(editor_->save().player_name))
                   : QString();
}

// Names.

std::string EditorModel::species_name(int species) const {
    // Needs data_. An editor is proof of it, as load() makes none without data, so callers check
    // only editor_.
    return shown_name(data_->creatures().species(species), species);
}

QString EditorModel::nameOf(const QString& kind, int number) const {
    if (!data_) {
        return QString::number(number);
    }
    // For moves and items 0 means an empty place. A species 0 goes through the lookup like other
    // numbers.
    if (number == 0 && kind != "species") {
        return "none";
    }
    const auto named = [&](const auto& row) {
        return QString::number(number) + " " + qt(shown_name(row, number));
    };
    // Whatever is neither a species nor a move is looked up as an item, which covers both "item"
    // and "held".
    return kind == "species" ? named(data_->creatures().species(number))
           : kind == "move"  ? named(data_->moves().move(number))
                             : named(data_->items().item(number));
}

QVariantList EditorModel::choices(const QString& kind) const {
    QVariantList choices;
    if (!data_) {
        return choices;
    }
    const auto offer = [&](int number) {
        choices << QVariantMap{{"number", number}, {"words", nameOf(kind, number)}};
    };
    // These two may be left empty, so 0 comes first and reads "none".
    if (kind == "move" || kind == "held") {
        offer(0);
    }
    if (kind == "species" || kind == "move") {
        const int count =
            kind == "species" ? data_->creatures().species_count() : data_->moves().move_count();
        for (int number = 1; number <= count; ++number) {
            offer(number);
        }
        return choices;
    }
    const ItemData& items = data_->items();
    const std::string placeholder = placeholder_name(items);
    for (int item = 1; item <= items.item_count(); ++item) {
        // Numbers without a real item are left out, as they would fill the list with one repeated
        // name.
        if (const std::string& name = items.item(item).name; !name.empty() && name != placeholder) {
            offer(item);
        }
    }
    return choices;
}

// Creatures.

MonPlace EditorModel::selected(bool in_box) const {
    // With nothing selected the slot is -1, and the place goes to the editor like that. Whoever
    // needs the creature itself must expect null from mon().
    return in_box ? MonPlace{box_, box_slot_} : MonPlace{.slot = member_};
}

QStringList EditorModel::party() const {
    QStringList party;
    // The editor is tested in the loop's condition, so without one the list is simply empty.
    for (int i = 0; editor_ && i < std::ssize(editor_->save().party); ++i) {
        const Gen2SaveMon& mon = editor_->save().party[static_cast<std::size_t>(i)];
        party << qt(format_text("%s  Lv%d  %d/%d HP", species_name(mon.species).c_str(), mon.level,
                                mon.hp, max_hp(mon, *data_)));
    }
    return party;
}

QVariantList EditorModel::boxes() const {
    QVariantList boxes;
    for (int box = 0; editor_ && box < Gen2SaveData::BOX_COUNT; ++box) {
        // The list holds box numbers, and those the game lacks are skipped. If 0, 1 and 3 exist,
        // the third entry is box 3, so a position must not be taken for a number.
        if (editor_->has_box(box)) {
            boxes << box;
        }
    }
    return boxes;
}

QStringList EditorModel::boxed() const {
    QStringList boxed;
    // Empty slots get a line as well, so that a line's position is the slot that selectBoxSlot()
    // takes. Only the printed number counts from 1.
    for (int slot = 0; editor_ && slot < Gen2SaveBox::CAPACITY; ++slot) {
        const Gen2SaveMon* const mon = editor_->mon({box_, slot});
        boxed << qt(std::to_string(slot + 1) + ". " +
                    (mon ? format_text("%s Lv%d", species_name(mon->species).c_str(), mon->level)
                         : "empty"));
    }
    return boxed;
}

QVariantMap EditorModel::form(MonPlace place) const {
    const Gen2SaveMon* const mon = editor_ ? editor_->mon(place) : nullptr;
    if (!mon) {
        return {};
    }
    const Gender gender = editor_->gender_of(*mon);
    // The same choice as in changeGender(), so that what is shown is what that call asks for: male
    // gives female, and everything else gives male.
    const Gender other = gender == Gender::MALE ? Gender::FEMALE : Gender::MALE;
    QVariantList moves;
    for (const int move : mon->moves) {
        moves << move;
    }
    return {{"species", mon->species},
            {"level", mon->level},
            {"hp", mon->hp},
            // Who is always well has no HP to edit.
            {"maxHp", place.box == MonPlace::PARTY || !GrowthHabits::of(*data_).boxes_heal
                          ? max_hp(*mon, *data_)
                          : 0},
            {"gender", gender == Gender::NONE ? "" : qt(BattleMon::gender_glyph(gender))},
            {"other", qt(BattleMon::gender_glyph(other))},
            {"happiness", mon->happiness},
            {"held", mon->item},
            {"moves", moves},
            {"dvs", QVariantList{Gen2Stats::attack_dv(mon->dvs), Gen2Stats::defense_dv(mon->dvs),
                                 Gen2Stats::speed_dv(mon->dvs), Gen2Stats::special_dv(mon->dvs)}}};
}

void EditorModel::selectMember(int member) {
    // A slot without a creature selects nothing, so a selection made here names one that exists.
    member_ = editor_ && editor_->mon({.slot = member}) ? member : -1;
    Q_EMIT changed();
}

void EditorModel::selectBox(int box) {
    box_ = editor_ && editor_->has_box(box) ? box : 0;
    // The slot belonged to the box shown before.
    box_slot_ = -1;
    Q_EMIT changed();
}

void EditorModel::selectBoxSlot(int slot) {
    box_slot_ = editor_ && editor_->mon({box_, slot}) ? slot : -1;
    Q_EMIT changed();
}

void EditorModel::add(bool inBox, int species, int level) {
    if (!editor_) {
        return;
    }
    const Gen2SaveEditor::Added added =
        editor_->add(inBox ? box_ : MonPlace::PARTY, species, level);
    // A refused creature has no place to select, so the former selection stays.
    if (added) {
        (inBox ? box_slot_ : member_) = added.place.slot;
    }
    // Slots are told from 1 on: slot 2 is "party member 3". After a refusal these words are made
    // in vain, and apply() drops them.
    const std::string place =
        inBox ? format_text("lies in box %d, slot %d", box_ + 1, added.place.slot + 1)
              : format_text("is party member %d", added.place.slot + 1);
    apply(added, species_name(species) + " " + place + ".");
}

void EditorModel::remove(bool inBox) {
    if (editor_) {
        // The name has to be taken now; after the removal the creature can't be asked for it.
        const Gen2SaveMon* const mon = editor_->mon(selected(inBox));
        const std::string name = mon ? species_name(mon->species) : std::string();
        // The selection says which creature goes, so it is cleared only afterwards. It is cleared
        // even after a refusal, and a number kept past a removal could name another creature.
        const Result removed = editor_->remove(selected(inBox));
        (inBox ? box_slot_ : member_) = -1;
        apply(removed, name + " is removed.");
    }
}

void EditorModel::set(bool inBox, const QString& what, int value, int slot) {
    if (!editor_) {
        return;
    }
    const MonPlace place = selected(inBox);
    // Any word not listed here is taken as "move", the only one that uses `slot`. No words are
    // given for success, so a change that worked just clears the last message.
    apply(what == "species"     ? editor_->set_species(place, value)
          : what == "level"     ? editor_->set_level(place, value)
          : what == "hp"        ? editor_->set_hp(place, value)
          : what == "happiness" ? editor_->set_happiness(place, value)
          : what == "held"      ? editor_->set_held_item(place, value)
                                : editor_->set_move(place, slot, value));
}

void EditorModel::setDvs(bool inBox, int attack, int defense, int speed, int special) {
    if (editor_) {
        apply(editor_->set_dvs(selected(inBox), attack, defense, speed, special));
    }
}

void EditorModel::changeGender(bool inBox) {
    const MonPlace place = selected(inBox);
    if (const Gen2SaveMon* const mon = editor_ ? editor_->mon(place) : nullptr) {
        const bool male = editor_->gender_of(*mon) == Gender::MALE;
        apply(editor_->set_gender(place, male ? Gender::FEMALE : Gender::MALE));
    }
}

// The world.

QVariantList EditorModel::bag() const {
    QVariantList bag;
    if (has_world()) {
        for (const auto& [item, count] : world().values().items) {
            bag << QVariantMap{
                {"item", item},
                {"words",
                 qt(format_text("%s ×%d", shown_name(data_->items().item(item), item).c_str(),
                                count))}};
        }
    }
    return bag;
}

int EditorModel::held(int item) const {
    return has_world() ? world().item_quantity(item) : 0;
}

QVariantList EditorModel::badges() const {
    QVariantList badges;
    // Without data there are no badges to list; with data but no world, each is shown as not
    // owned.
    for (const int flag : data_ ? badge_flags(*data_) : std::vector<int>()) {
        badges << (has_world() && world().is_engine_flag_active(flag));
    }
    return badges;
}

QVariantMap EditorModel::place() const {
    QVariantMap place = stored_place();
    // Typed values replace the stored ones under the same key: with 5 and 6 stored for x and y,
    // and 9 typed for x, the page shows 9 and 6.
    place.insert(typed_);
    return place;
}

QVariantMap EditorModel::stored_place() const {
    if (!has_world()) {
        return {};
    }
    const Gen2WorldSnapshot& there = *editor_->save().world;
    // The time is worked out for shown_at_ and not for the present, so that each reading agrees
    // with the others until show_anew() or take_time() moves it on.
    const WorldTime time = Gen2WorldClock::catch_up(there, shown_at_).time;
    return {{"group", there.map_id.group},
            {"number", there.map_id.number},
            {"x", there.player_cell.x},
            {"y", there.player_cell.y},
            {"day", time.day},
            {"hour", time.hour},
            {"minute", time.minute}};
}

QStringList EditorModel::dex() const {
    QStringList dex;
    if (has_world()) {
        for (const int species : world().values().seen_species) {
            dex << nameOf("species", species) +
                       (world().has_caught_species(species) ? "  caught" : "  seen");
        }
    }
    return dex;
}

void EditorModel::setMoney(int balance) {
    if (editor_) {
        apply(editor_->set_money(WorldValues::YOUR_MONEY, balance));
    }
}

void EditorModel::setCoins(int balance) {
    if (editor_) {
        apply(editor_->set_coins(balance));
    }
}

void EditorModel::setItem(int item, int quantity) {
    if (editor_) {
        const Result set = editor_->set_item_quantity(item, quantity);
        const std::string name = shown_name(data_->items().item(item), item);
        // The words come from the pack as it is after the change, not from the quantity asked for.
        apply(set, held(item) > 0 ? format_text("The pack holds %s ×%d.", name.c_str(), held(item))
                                  : "The pack holds no " + name + ".");
    }
}

void EditorModel::setBadge(int badge, bool owned) {
    // `badge` is a position in this list, not the badge's own number. Without an editor the list
    // is empty, so no position fits and nothing happens.
    const std::vector<int> flags = editor_ ? badge_flags(*data_) : std::vector<int>();
    if (badge >= 0 && badge < std::ssize(flags)) {
        apply(editor_->set_engine_flag(flags[static_cast<std::size_t>(badge)], owned));
    }
}

void EditorModel::setEventFlag(int flag, bool on) {
    if (editor_) {
        apply(editor_->set_event_flag(flag, on),
              format_text("Event flag %d is %s.", flag, on ? "set" : "clear"));
    }
}

void EditorModel::type(const QString& field, int value) {
    // Typing the stored value again takes the field back: 5, then 9, then 5 leaves no change. A
    // field that the save doesn't have, as without a world, falls back to `value` itself, so it
    // compares equal and is not kept.
    if (stored_place().value(field, value) == value) {
        typed_.remove(field);
    } else {
        typed_[field] = value;
    }
    Q_EMIT changed();
}

void EditorModel::movePlayer() {
    if (editor_) {
        const Result moved = take_place();
        // Read after take_place() has cleared the typed fields, so the message names where the
        // save puts the player.
        const QVariantMap there = place();
        apply(moved,
              format_text("The player stands on map %d/%d at %d, %d.", there["group"].toInt(),
                          there["number"].toInt(), there["x"].toInt(), there["y"].toInt()));
    }
}

void EditorModel::setClock() {
    if (editor_) {
        const Result set = take_time();
        // This reads back what the save holds now, at the moment that take_time() has just set.
        const QVariantMap time = place();
        apply(set, format_text("It is day %d, %02d:%02d.", time["day"].toInt(),
                               time["hour"].toInt(), time["minute"].toInt()));
    }
}

void EditorModel::setSeen(int species, bool seen) {
    if (editor_) {
        apply(editor_->set_seen_species(species, seen),
              species_name(species) + (seen ? " is marked as seen." : " is marked no longer."));
    }
}

void EditorModel::setCaught(int species) {
    if (editor_) {
        apply(editor_->set_caught_species(species),
              species_name(species) + " is marked as caught.");
    }
}

void EditorModel::registerOwned() {
    if (editor_) {
        apply(editor_->register_owned(), "Party and boxes are marked as caught.");
    }
}

// The slot.

/// Whether one of these fields of the map holds what the save does not.
bool EditorModel::is_typed(std::initializer_list<const char*> fields) const {
    return std::ranges::any_of(fields, [&](const char* field) { return typed_.contains(field); });
}

/// What these fields hold. From now on they show the save again, whatever becomes of it.
std::vector<int> EditorModel::take_typed(std::initializer_list<const char*> fields) {
    // Taken before the loop clears anything. Fields left alone are filled from the save: on map
    // 3/7 at 5, 6 with only x typed as 9, the answer for the place is 3, 7, 9, 6.
    const QVariantMap shown = place();
    std::vector<int> taken;
    for (const char* const field : fields) {
        taken.push_back(shown[field].toInt());
        typed_.remove(field);
    }
    return taken;
}

Result EditorModel::take_place() {
    const std::vector<int> typed = take_typed(PLACE);
    return editor_->set_player_position({typed[0], typed[1]}, {typed[2], typed[3]});
}

Result EditorModel::take_time() {
    const std::vector<int> typed = take_typed(TIME);
    // Moved on only after the fields are read, since those not typed depend on it. If the page
    // showed 10:59 and just the day was typed, 10:59 is what gets set, counted from the present
    // moment.
    shown_at_ = parts_.clock.unix_seconds();
    return editor_->set_clock(typed[0], typed[1], typed[2], shown_at_);
}

bool EditorModel::save() {
    if (!editor_) {
        return false;
    }
    // What was typed, but not confirmed with its button.
    const Result moved = is_typed(PLACE) ? take_place() : Result::success();
    // The time is taken even if the place was refused, so neither leaves typed fields behind.
    const Result set = is_typed(TIME) ? take_time() : Result::success();
    if (!moved || !set) {
        // Nothing is written if either was refused. If both were, the place is the one reported. A
        // part that was accepted stays in the editor.
        apply(moved ? set : moved);
        return false;
    }
    const Result saved = editor_->commit(parts_.store);
    // This refusal is put as a question instead of an error. The answer comes later, so save()
    // returns false for now, and "Save and leave" does not go on to leave.
    if (saved.reason == Gen2SaveStore::CHANGED_ELSEWHERE) {
        parts_.ask(std::make_unique<QuestionSheet>(QuestionSheet::Content{
            .title = "Replace what is in this slot?",
            .texts = {{"Another window has saved into it since you opened it here."}},
            .actions = {{"Replace", "save", Gen2LauncherTheme::DANGER,
                         [this] {
                             const Gen2SaveData& mine = editor_->save();
                             // This has to come before the second save(), which could otherwise
                             // meet the same refusal and ask again.
                             parts_.store.accept({mine.game_id, mine.rom_sha1}, mine.slot);
                             save();
                         }}},
            .careful = true}));
        return false;
    }
    // Shows a refusal, or refreshes the pages without words; the message of success follows once
    // the session has read the slot again.
    apply(saved);
    if (saved) {
        parts_.session.reload_selected_save();
        shell_.toast()->show({Kind::SUCCESS, "Saved."});
    }
    return saved.ok;
}

void EditorModel::reload() {
    if (editor_) {
        ask_about_changes(
            {.title = "Reload this slot?",
             .actions = {{"Reload", "", Gen2LauncherTheme::DANGER,
                          [this] {
                              // load() tells by itself when the slot can't be read, and then the
                              // unsaved changes are still there.
                              if (load()) {
                                  shell_.toast()->show({Kind::INFO, "Reloaded from disk."});
                              }
                          }}},
             .careful = true});
    }
}

void EditorModel::goBack() {
    // If this closed a sheet, the call ends here; leaving takes another one.
    if (!parts_.close_sheet()) {
        leave_by(parts_.leave);
    }
}

bool EditorModel::claim_closing(const std::function<void()>& close) {
    if (!has_changes()) {
        return false;
    }
    // closing_ turns null once the sheet is deleted, and `closed` covers the time while it still
    // fades. A question that is still open is left alone, so asking to close again doesn't stack a
    // second one.
    if (!closing_ || closing_->closed) {
        parts_.close_sheet();
        // There are changes at this point, so leave_by() asks and does not run `close` at once.
        closing_ = leave_by(close);
    }
    return true;
}

QuestionSheet* EditorModel::leave_by(const std::function<void()>& way) {
    // "Leave" must stay the last action, because that is the one ask_about_changes() runs when
    // there is nothing to lose.
    return ask_about_changes({.title = "Leave without saving?",
                              .actions = {{"Save and leave", "save", Gen2LauncherTheme::PRIMARY,
                                           [this, way] {
                                               // If saving is refused or raises a question, the
                                               // user stays on the page.
                                               if (save()) {
                                                   way();
                                               }
                                           }},
                                          {"Leave", "", Gen2LauncherTheme::DANGER, way}}});
}

bool EditorModel::has_changes() const {
    // Typed fields count although the editor doesn't know them yet: save() would take them, and
    // leaving would lose them.
    return editor_ && (editor_->dirty() || !typed_.isEmpty());
}

/// Its last action is what would lose them: without any it runs at once.
QuestionSheet* EditorModel::ask_about_changes(QuestionSheet::Content question) {
    if (!has_changes()) {
        // The caller must give at least one action, as back() needs one.
        question.actions.back().run();
        return nullptr;
    }
    question.texts = {{"What you have changed in this slot is lost."}};
    question.dismissal = "Keep editing";
    auto sheet = std::make_unique<QuestionSheet>(std::move(question));
    // Taken before ownership passes to ask(). The sheet may be deleted at any time after that,
    // which is why claim_closing() keeps it in a QPointer.
    QuestionSheet* const asked = sheet.get();
    parts_.ask(std::move(sheet));
    return asked;
}

} // namespace tavrel
