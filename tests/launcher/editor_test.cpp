/*
 * Drives the save editor at three depths: Gen2SaveEditor by direct calls, EditorModel through its
 * injected callbacks, and the rendered pages through keys and clicks. Edits gather in memory and
 * reach the store on a commit or save, so many tests load the slot again and judge what was
 * written. The store, clock and save come from the fixtures, and time passes where a test advances
 * the clock. Questions from the model land in the sheet pointer, where a test answers them with
 * act(0) or act(1) or drops them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/gen1/layout/facilities.h"
#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/pressable.h"
#include "game/launcher/saves/editor_model.h"
#include "game/world/rules/world_clock.h"
#include "game/world/state/engine_flags.h"
#include "launcher_window.h"
#include "session_fixture.h"
#include "walk.h"

namespace tavrel {
namespace {

struct SaveEditorTest : SessionFixture {
    // Runs inside the initializer of editor, after the base fixture has built store, save and
    // game. The save therefore already has its slot on disk when the editor receives it, which the
    // later commit and load_result calls build on.
    const Gen2SaveData& stored() {
        EXPECT_TRUE(store.save(save, *game));
        return save;
    }
    const Gen2SaveMon& first() const { return editor.save().party[0]; }

    // Must stay a default member initializer that calls stored(): an editor built from the bare
    // save would come before the first write to the store.
    Gen2SaveEditor editor{stored(), shared()};
    static constexpr MonPlace FIRST{.slot = 0};
};

TEST_F(SaveEditorTest, RefusesInWordsAndChangesNothing) {
    // The calls run while the array is being filled, one after another on the same editor, so a
    // refusal that still changed something could disturb the cases after it. Indexes passed in
    // count from 0 and messages count from 1: box 14 is reported as box 15, and move index 4 as
    // slot 5.
    const struct {
        const char* message;
        Result result;
    } cases[] = {
        {"no Mirelk is selected", editor.set_level({.slot = 5}, 5)},
        {"level is 1 to 100", editor.set_level(FIRST, 101)},
        {"species 99 is not in this cartridge cache", editor.add(MonPlace::PARTY, 99, 5)},
        {"there is no box 15", editor.add(14, OTTER, 5)},
        {"there is no party member 0", editor.remove({})},
        {"that box slot is empty", editor.remove({3, 0})},
        {"fill move slot 3 first", editor.set_move(FIRST, 3, BITE)},
        {"move 77 is not in this cartridge cache", editor.set_move(FIRST, 0, 77)},
        {"there is no move slot 5", editor.set_move(FIRST, 4, BITE)},
        {"item 9 is not in this cartridge cache", editor.set_held_item(FIRST, 9)},
        {"that status combination cannot exist", editor.set_status(FIRST, 0x18)},
        {"this species cannot be genderless", editor.set_gender(FIRST, Gender::NONE)},
        {"there is no luck stat experience", editor.set_stat_exp(FIRST, "luck", 1)},
        {"the player name cannot be empty", editor.set_player_name("  ")},
        {"map 1/1 is not in this cartridge cache", editor.set_player_position({1, 1}, {})},
        {"that cell is outside map 24/7", editor.set_player_position({24, 7}, {99, 0})},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.result.message, c.message);
    }
    // The messages alone would not show a change made before the refusal; the dirty flag covers
    // all the calls together.
    EXPECT_FALSE(editor.dirty());
}

TEST_F(SaveEditorTest, KeepsCreaturesSound) {
    // Clearing a move closes the gap instead of leaving a hole, and the PP travel with their move:
    // SPLASH arrives in slot 0 with its own 40.
    EXPECT_TRUE(editor.set_move(FIRST, 0, Gen2SaveEditor::NO_MOVE));
    EXPECT_EQ(first().moves[0], SPLASH) << "the others move up";
    EXPECT_EQ(first().pp[0], 40);
    EXPECT_TRUE(editor.set_level(FIRST, 50));
    // Too much HP is cut to the maximum rather than refused. That puts the creature at full
    // health, so the lower maximum after the DVs drop to 0 must pull its HP down too.
    EXPECT_TRUE(editor.set_hp(FIRST, 999));
    const int healthy = first().hp;
    EXPECT_TRUE(editor.set_dvs(FIRST, 0, 0, 0, 0));
    EXPECT_LT(first().hp, healthy);
    // Adding cuts level 200 to 100, unlike set_level, which refuses 101. It also enters the
    // species as caught, even though the newcomer goes into a box.
    EXPECT_TRUE(editor.add(2, HERON, 200));
    EXPECT_EQ(editor.mon({2, 0})->level, 100);
    EXPECT_TRUE(editor.save().world->world_state.has_caught_species(HERON));
    EXPECT_TRUE(editor.move_party_member(0, 1));
    EXPECT_EQ(first().species, HERON);
    const Result valid = editor.validate();
    EXPECT_TRUE(valid) << valid.message;
}

TEST_F(SaveEditorTest, WhoIsPutElsewhereLeavesTheLift) {
    constexpr MapId ROOM{24, 7}, LIFT{24, 9};
    // Both rounds end in ROOM and differ only in where they start. A move within the same map
    // keeps the lift's record, while arriving from LIFT must drop it.
    for (const MapId from : {ROOM, LIFT}) {
        save.world->map_id = from;
        save.world->gen1_lift = WarpPoint{2, ROOM};
        Gen2SaveEditor mover(save, shared());
        EXPECT_TRUE(mover.set_player_position(ROOM, {1, 1}));
        EXPECT_EQ(mover.save().world->gen1_lift.has_value(), from == ROOM);
    }
}

TEST_F(SaveEditorTest, WhoIsMadeHereIsLikeACatch) {
    ASSERT_TRUE(editor.add(MonPlace::PARTY, OTTER, 5));
    // The stored party has two members, so the newcomer lands at index 2.
    const MonPlace added{.slot = 2};
    EXPECT_EQ(editor.mon(added)->nickname, "OTTER");
    EXPECT_EQ(editor.mon(added)->original_trainer, "MIRA");
    EXPECT_EQ(editor.mon(added)->ot_id, save.player_id);
    // The nickname follows the species as long as it is just the species name. Once a name of its
    // own is given, as with Bo below, a change of species leaves it alone.
    EXPECT_TRUE(editor.set_species(added, HERON));
    EXPECT_EQ(editor.mon(added)->nickname, "HERON");
    EXPECT_TRUE(editor.set_nickname(added, "Bo"));
    EXPECT_TRUE(editor.set_species(added, OTTER));
    EXPECT_EQ(editor.mon(added)->nickname, "Bo");
}

struct FirstGenerationEditor : SaveFixture {
    FirstGenerationEditor() : SaveFixture("tarsel") {}
};

TEST_F(FirstGenerationEditor, HasBoxesThatTheGameLacksOnlyForThoseWhoLieThere) {
    // Put in place before the editor exists, because the editor itself refuses to add to a box
    // beyond the game's own.
    save.boxes[12].put(mon(OTTER, 5));
    // The aliasing constructor with an empty owner gives a shared_ptr that points at the fixture's
    // game without owning it. Nothing is deleted when the editor goes, and the fixture must
    // outlive it.
    Gen2SaveEditor editor(save, std::shared_ptr<GameData>(std::shared_ptr<void>(), &*game));
    EXPECT_TRUE(editor.has_box(12));
    EXPECT_FALSE(editor.add(13, OTTER, 5));
    EXPECT_TRUE(editor.remove({12, 0}));
    // A surplus box counts as present only while somebody lies in it, so removing the last
    // occupant takes the box away as well.
    EXPECT_FALSE(editor.has_box(12));
}

TEST_F(FirstGenerationEditor, WhoIsPutElsewhereIsFreeToDoWhatOneDoesThere) {
    constexpr int RIDE = ENGINE_ALWAYS_ON_BIKE;
    save.world->map_id = {0, 118};
    save.world->world_state.set_engine_flag(RIDE);
    save.world->world_state.set_event_flag(Gen1Layout::IN_SAFARI_ZONE_EVENT);
    Gen2SaveEditor editor(save, std::shared_ptr<GameData>(std::shared_ptr<void>(), &*game));
    // A reference into the editor's save, so both rounds below read the flags as they stand after
    // the latest move.
    const Gen2WorldState& state = editor.save().world->world_state;
    // Staying has to come first: moving to map 2 clears both flags, and nothing here would set
    // them again for a second round.
    for (const bool stays : {true, false}) {
        EXPECT_TRUE(editor.set_player_position({0, stays ? 118 : 2}, {1, 1}));
        EXPECT_EQ(state.is_engine_flag_active(RIDE), stays);
        EXPECT_EQ(state.is_event_flag_active(Gen1Layout::IN_SAFARI_ZONE_EVENT), stays);
    }
}

TEST_F(SaveEditorTest, AClockSetByHandGoesOnAndNoDayIsForgotten) {
    constexpr int DAY = 24 * 3600;
    // Taken before the clock moves, as the base from which all later days are counted.
    const WorldTime saved = Gen2WorldClock::catch_up(*save.world, clock.unix_seconds()).time;
    clock.advance(3 * DAY);
    // Reads the file anew and lets it catch up to the present, as a game that continues from this
    // save would see it.
    const auto shown = [&] {
        return Gen2WorldClock::catch_up(*store.load_result(save.slot, *game).save->world,
                                        clock.unix_seconds())
            .time;
    };
    // An edit that has nothing to do with time. The commit must not swallow the three days that
    // have passed since the save; they still count on loading.
    ASSERT_TRUE(editor.set_money(0, 5000));
    ASSERT_TRUE(editor.commit(store));
    EXPECT_EQ(shown(), (WorldTime{saved.day + 3, saved.hour, saved.minute, saved.cur_day + 3}));

    ASSERT_TRUE(editor.set_clock(4, 12, 0, clock.unix_seconds()));  // a slip: no week goes by
    ASSERT_TRUE(editor.set_clock(9, 30, 75, clock.unix_seconds())); // within their ranges
    // The values above are cut to day 6, 23:59. The set time is tied to the moment it was set, so
    // this minute before the commit counts and carries the clock over to day 0, 00:00.
    clock.advance(60);
    ASSERT_TRUE(editor.commit(store));
    // Skipped days run from the real present to the final setting, ignoring the slip between. If
    // saved.day were 2, today would be 5 and skipped 1, so the day count grows by 3 + 1 + 1 = 5.
    // Counting the slip from 5 back to 4 as well would add a whole week.
    const int skipped = 6 - (saved.day + 3);
    EXPECT_EQ(shown(), (WorldTime{0, 0, 0, saved.cur_day + 3 + skipped + 1}));
    EXPECT_EQ(editor.save().world->world_cur_day, saved.cur_day)
        << "the game lives through these days when it goes on";
}

TEST_F(SaveEditorTest, ThePagesSaveWhatIsTypedAndAskAboutTheRest) {
    ASSERT_TRUE(session.select_save_slot("quenloe", save.slot));
    int left = 0;
    // The callbacks stand in for the launcher around the model: a question is kept in sheet
    // instead of being shown, close_sheet reports that there was none to close, and left counts
    // the departures.
    EditorModel model({.session = session,
                       .store = store,
                       .clock = clock,
                       .play_sound = [](const char*) {},
                       .ask = [&](auto question) { sheet = std::move(question); },
                       .close_sheet = [] { return false; },
                       .leave = [&] { ++left; }});
    ASSERT_TRUE(model.is_open());
    EXPECT_EQ(model.verdict(), "Validates clean");
    EXPECT_EQ(model.party().size(), 2);
    EXPECT_EQ(model.choices("held").size(), 3) << "none, and the items";

    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show(R"(
        PointSpace {
            id: page
            property var model
            property int number: 10
            EditorPick { editor: page.model; kind: "species"; number: page.number }
        })",
                                         {{"model", QVariant::fromValue<QObject*>(&model)}});
    const std::string there = window.focused();
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(window.focused(), there) << "a list opens on what is chosen";
    window.press(Qt::Key_Escape);
    // No species 99 exists in this game's data, so the list has no row to start on and the focus
    // falls to its Close button.
    page->setProperty("number", 99);
    window.settle();
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(window.focused(), "Close") << "or on nothing";
    // The page holds a plain pointer to the local model, so it is replaced while the model is
    // still alive.
    window.show("Item { }");

    // Typed values wait until they are applied, and saving applies them. A refused one stops the
    // save, yet it does not linger: the next save, with a valid x, goes through.
    model.type("number", 99);
    EXPECT_FALSE(model.save());
    EXPECT_NE(model.place()["number"], 99);
    model.type("x", 1);
    EXPECT_TRUE(model.save());
    EXPECT_EQ(store.load_result(save.slot, *game).save->world->player_cell.x, 1);

    const double stamp = save.world->world_clock_stamp;
    clock.advance(300); // while the page stands open
    EXPECT_TRUE(model.save());
    EXPECT_EQ(store.load_result(save.slot, *game).save->world->world_clock_stamp, stamp)
        << "nobody touched the clock";

    // A second store on the same folder plays another program that changes the slot behind the
    // model's back. The model must notice, leave the file alone and ask first.
    Gen2SaveStore other(folder.path() / "save_slots", clock, log);
    ASSERT_TRUE(other.rename_slot(save.slot, "theirs", *game));
    EXPECT_FALSE(model.save());
    ASSERT_TRUE(sheet);
    EXPECT_TRUE(sheet->careful());
    EXPECT_EQ(store.load_result(save.slot, *game).save->label, "theirs");
    // Answer 0 overwrites the other change. The exchange empties sheet before the answer runs and
    // keeps the question alive until act returns, so a question asked meanwhile would not be lost.
    std::exchange(sheet, nullptr)->act(0);
    EXPECT_NE(store.load_result(save.slot, *game).save->label, "theirs");

    EXPECT_FALSE(model.claim_closing({})) << "nothing is lost with the window";
    model.selectMember(0);
    model.remove(false);
    EXPECT_EQ(model.member(), -1);
    bool closed = false;
    const auto close = [&] { return model.claim_closing([&] { closed = true; }); };
    // True means the model holds the closing back, because the removed member is not saved yet.
    // The callback is kept for the answer.
    EXPECT_TRUE(close());
    const QuestionSheet* const asked = sheet.get();
    EXPECT_TRUE(close());
    EXPECT_EQ(sheet.get(), asked) << "whoever insists finds it as it stands";
    // An open question is reused, but one marked closed no longer counts, so the next attempt has
    // to ask afresh.
    sheet->closed = true; // dismissed
    EXPECT_TRUE(close());
    EXPECT_NE(sheet.get(), asked);
    // Answer 1 goes ahead without saving. The removal therefore stays pending, which is why goBack
    // asks again and the file still holds two members at the end.
    std::exchange(sheet, nullptr)->act(1);
    EXPECT_TRUE(closed);
    model.goBack();
    EXPECT_EQ(left, 0);
    ASSERT_TRUE(sheet);
    sheet->act(1);
    EXPECT_EQ(left, 1);
    EXPECT_EQ(store.load_result(save.slot, *game).save->party.size(), 2U);
}

// The model is built in show() and not in the constructor, so a test can first change the save and
// store it again for the model to load.
struct EditorPagesTest : SessionFixture {
    EditorPagesTest() {
        EXPECT_TRUE(store.save(save, *game));
        EXPECT_TRUE(session.select_save_slot("quenloe", save.slot));
    }
    ~EditorPagesTest() override { LauncherWindow::open(); } // the pages go before what they show

    LauncherWindow& show(int width = 960, int height = 720) {
        // Opening comes before the new model is assigned: on a repeated call the old pages must be
        // gone before the model they show is destroyed.
        LauncherWindow& window = LauncherWindow::open(width, height);
        model = std::make_unique<EditorModel>(
            EditorModel::Parts{.session = session,
                               .store = store,
                               .clock = clock,
                               .play_sound = [](const char*) {},
                               .ask = [this](auto question) { sheet = std::move(question); },
                               .close_sheet = [] { return false; },
                               .leave = [this] { ++left; }});
        window.show("EditorPages { }", {{"editor", QVariant::fromValue<QObject*>(model.get())}});
        window.settle();
        return window;
    }

    int left = 0;
    std::unique_ptr<EditorModel> model;
};

TEST_F(EditorPagesTest, KeysLeadToEveryControl) {
    for (const auto& [width, height] : WINDOW_SIZES) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        LauncherWindow& window = show(width, height);
        // A selected member is needed for its fields to be on the page and take part in the walk.
        model->selectMember(0);
        for (const QVariant& page : model->shell().pages()) {
            model->shell().select(page.toMap()["name"].toString());
            window.settle();
            EXPECT_THAT(walk(window), testing::IsEmpty()) << model->shell().current().toStdString();
        }
    }
}

TEST_F(EditorPagesTest, EveryControlCanBePressed) {
    LauncherWindow& window = show();
    for (const char* const page : {"party", "boxes", "items", "events", "map", "dex"}) {
        // The callback restores the starting state, page and selection alike, since a press may
        // switch pages or remove the selected member.
        const auto complaints = press_all(window, [&] {
            model->shell().select(page);
            model->selectMember(0);
            window.run();
        });
        EXPECT_THAT(complaints, testing::IsEmpty()) << page;
    }
}

TEST_F(EditorPagesTest, WhoIsChosenInABoxIsSeenAtOnce) {
    save.boxes[0].put(mon(OTTER, 5));
    // Stored again before show(), or the model would load the slot without the creature in the
    // box.
    ASSERT_TRUE(store.save(save, *game));
    LauncherWindow& window = show(390, 844);
    model->shell().select("boxes");
    window.settle();
    window.tap(*window.find("1. OTTER Lv5"));
    window.settle();
    // In this narrow, tall window the details must come into view by themselves after the tap, in
    // the upper half and below the top bar's area.
    const double y = LauncherWindow::middle_of(*window.find("Held item")).y();
    EXPECT_GT(y, 100);
    EXPECT_LT(y, 400);
}

TEST_F(EditorPagesTest, WhatWasDoneIsToldAndWhoWasAddedIsSelected) {
    LauncherWindow& window = show(390, 844);
    const auto told = [&] { return model->shell().toast()->heading().toStdString(); };
    // The second child of a labelled field is the control itself. The cast is unchecked, so this
    // relies on that layout of the field.
    window.kit.input().focus(static_cast<Pressable*>(window.find("Level")->childItems()[1]));
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Add");
    model->add(false, OTTER, 5);
    EXPECT_EQ(model->member(), 2);
    EXPECT_EQ(told(), "OTTER is party member 3.");

    model->shell().select("boxes");
    window.settle();
    EXPECT_LT(LauncherWindow::middle_of(*window.find("Add")).y(),
              LauncherWindow::middle_of(*window.find("1. empty")).y());
    // The two additions fill slots 0 and 1 of the first box. The model counts from 0 and the
    // notice from 1, hence box_slot 1 and the words slot 2.
    model->add(true, HERON, 5);
    model->add(true, OTTER, 5);
    EXPECT_EQ(model->box_slot(), 1);
    EXPECT_EQ(told(), "OTTER lies in box 1, slot 2.");

    model->setEventFlag(12, true);
    EXPECT_EQ(told(), "Event flag 12 is set.");
    clock.advance(120);
    model->type("day", 3);
    model->type("hour", 0);
    model->type("minute", 0);
    model->setClock();
    EXPECT_EQ(told(), "It is day 3, 00:00.") << "however long one typed";
    model->type("x", 2);
    model->movePlayer();
    EXPECT_THAT(told(), testing::HasSubstr(" at 2, "));
    // A refusal reaches the user through the same notice as a success, in the editor's own words.
    model->type("x", 999);
    model->movePlayer();
    EXPECT_THAT(told(), testing::StartsWith("that cell is outside"));
}

TEST_F(EditorPagesTest, AddStaysInSightWhileTheListAboveItGrows) {
    LauncherWindow& window = show(440, 320);
    window.kit.input().focus(static_cast<Pressable*>(window.find("Add")));
    // Four additions to the two stored members fill the party to six, so the list above the button
    // grows as long as it can.
    for (int i = 0; i < 4; ++i) {
        model->add(false, OTTER, 5);
        window.settle();
        EXPECT_LT(LauncherWindow::middle_of(*window.find("Add")).y(), 200) << "above the notice";
    }
}

TEST_F(EditorPagesTest, EveryTabStaysInASmallWindow) {
    const LauncherWindow& window = show(320, 568);
    for (const char* const tab : {"Party", "Dex"}) {
        // Both edges of the caption are checked, as a middle inside the window could still leave
        // the text cut off.
        const QQuickItem& caption = *window.find(tab);
        EXPECT_GE(caption.mapToScene({0, 0}).x(), 0);
        EXPECT_LE(caption.mapToScene({caption.width(), 0}).x(), 320);
    }
}

TEST_F(EditorPagesTest, NothingTypedIsLostWithoutAQuestion) {
    LauncherWindow& window = show();
    model->shell().select("map");
    window.settle();
    const QPointF x = window.find("X")->childItems()[1]->mapToScene({20, 20});
    // Replaces a column of one digit: click into the field, delete, type. No key confirms the
    // entry, so the buttons clicked afterwards must take notice of text that is still being
    // edited.
    const auto type_column = [&](const char* column) {
        window.mouse(QEvent::MouseButtonPress, x);
        window.mouse(QEvent::MouseButtonRelease, x);
        window.press(Qt::Key_Backspace);
        window.type(column);
    };
    type_column("2");
    window.click(*window.find("Close"));
    ASSERT_TRUE(sheet);
    EXPECT_EQ(sheet->dismissal(), "Keep editing");
    EXPECT_EQ(left, 0);
    sheet.reset();
    window.click(*window.find("Reload"));
    ASSERT_TRUE(sheet);
    // The question exists only in the test's pointer and covers nothing, so Save can still be
    // clicked while it is pending.
    window.click(*window.find("Save"));
    EXPECT_EQ(store.load_result(save.slot, *game).save->world->player_cell.x, 2);
    sheet.reset();
    // With everything saved there is nothing to lose, and reloading asks no question.
    model->reload();
    EXPECT_FALSE(sheet);

    type_column("1");
    window.click(*window.find("Close"));
    ASSERT_TRUE(sheet);
    // Answer 0 saves and then leaves, so the new column is in the file.
    sheet->act(0);
    EXPECT_EQ(left, 1);
    EXPECT_EQ(store.load_result(save.slot, *game).save->world->player_cell.x, 1);
}

TEST_F(EditorPagesTest, WhatIsTypedStandsWhateverElseIsDone) {
    LauncherWindow& window = show();
    // End and two Backspaces empty a field of up to two digits, whatever it held before.
    const auto type = [&](const char* field, const char* digit) {
        const QPointF place = window.find(field)->childItems()[1]->mapToScene({20, 20});
        window.mouse(QEvent::MouseButtonPress, place);
        window.mouse(QEvent::MouseButtonRelease, place);
        for (const int key : {Qt::Key_End, Qt::Key_Backspace, Qt::Key_Backspace}) {
            window.press(key);
        }
        window.type(digit);
    };
    model->shell().select("map");
    window.settle();
    type("X", "2");
    type("Minute", "7");
    // Ten minutes pass between typing and saving. The typed minute must be stored as 7 and not
    // move on, and leaving the page must not discard it or the column.
    clock.advance(600);
    model->shell().select("party");
    model->selectMember(0);
    window.settle();
    type("Speed DV", "3");
    window.click(*window.find("Save"));
    const auto saved = store.load_result(save.slot, *game).save;
    EXPECT_EQ(saved->world->player_cell.x, 2);
    EXPECT_EQ(saved->world->world_minute, 7);
    EXPECT_EQ(Gen2Stats::speed_dv(saved->party[0].dvs), 3);
}

TEST_F(EditorPagesTest, WhatIsChosenAndTypedOnEveryPageEndsInTheFile) {
    save.boxes[0].put(mon(OTTER, 5));
    ASSERT_TRUE(store.save(save, *game));
    LauncherWindow& window = show(1000, 1800); // all of a page at once
    const auto open = [&](const char* page) {
        model->shell().select(page);
        window.settle();
    };
    // A failed ASSERT_TRUE leaves only this lambda, not the test; it keeps a missing item from
    // being dereferenced, and the test goes on to the next step.
    const auto press = [&](const QQuickItem* item) {
        ASSERT_TRUE(item);
        window.click(*item);
        window.settle();
    };
    const auto field = [&](const char* name) { return window.find(name)->childItems()[1]; };
    const auto choose = [&](const char* name, const char* choice) {
        press(field(name));
        press(window.find(choice));
    };
    // Focus comes from the launcher's input here, not from a click, and the digits then replace
    // the old value: Money ends as exactly 4321 without a Backspace.
    const auto type = [&](const char* name, const char* number) {
        window.kit.input().focus(static_cast<Pressable*>(field(name)));
        window.type(number);
    };

    for (const bool boxed : {false, true}) {
        open(boxed ? "boxes" : "party");
        press(window.find(boxed ? model->boxed()[0] : model->party()[0]));
        choose("Held item", "5 BERRY");
        // Level, HP and happiness lie beside it; whoever is in a box is always well.
        for (const std::string number : {"50", "7", "200"}) {
            // The HP round is skipped whole for a boxed creature, the step to the right included;
            // otherwise each later number would land one field too far.
            if (!boxed || number != "7") {
                window.press(Qt::Key_Right);
                window.type(number);
            }
        }
        window.press(Qt::Key_Right);
        window.press(Qt::Key_Return); // another gender
        // Move 3 comes first because slots must be filled without gaps. With two moves known, the
        // third can be filled, and clearing the first then shifts SPLASH and BITE up. The other
        // way round only one move would remain, and slot 3 could not be filled yet.
        for (const auto& [move, way] :
             {std::pair{"Move 3", Qt::Key_Down}, {"Move 1", Qt::Key_Up}}) {
            press(field(move)); // two rows from what it is: to the last move, and to none
            for (const int key : {way, way, Qt::Key_Return}) {
                window.press(key);
            }
            window.settle();
        }
    }
    open("items");
    type("Money", "4321");
    type("Coins", "77");
    // Two items go in and the first is taken out again, which shows that Remove acts on the
    // selected entry and leaves the other with its 3.
    for (const char* const item : {"5 BERRY", "6 ROOT"}) {
        choose("Item", item);
        type("Quantity", "3");
        press(window.find("Add"));
    }
    press(window.find("BERRY ×3"));
    press(window.find("Remove"));
    open("events");
    // The label counts from 1 while badge_flag counts from 0, so Badge 2 is checked as index 1.
    press(window.find("Badge 2"));
    open("dex");
    press(window.find("Register party and boxes"));
    press(window.find("1 unknown 1"));
    press(window.find("10 OTTER"));
    press(window.find("Clear"));
    press(window.find("Seen"));
    // The marks that follow are meant for HERON. OTTER must not be touched by them, as it has to
    // end up seen but not caught.
    press(window.find("10 OTTER"));
    press(window.find("11 HERON"));
    press(window.find("Clear"));
    press(window.find("Caught"));
    press(window.find("Save"));

    const auto saved = store.load_result(save.slot, *game).save;
    for (const Gen2SaveMon& otter : {saved->party[0], saved->boxes[0].mons[0]}) {
        EXPECT_EQ(otter.item, BERRY);
        EXPECT_EQ(otter.level, 50);
        EXPECT_EQ(otter.happiness, 200);
        // Gender is read back from the DVs, so the change made on the page has to be stored there.
        EXPECT_EQ(BattleMon::gender_for(*game, OTTER, otter.dvs), Gender::FEMALE);
        EXPECT_THAT(otter.moves, testing::ElementsAre(SPLASH, BITE, 0, 0));
        EXPECT_THAT(otter.pp, testing::ElementsAre(40, 25, 0, 0));
    }
    // Only the party member was given HP, so the boxed one is left out of this check.
    EXPECT_EQ(saved->party[0].hp, 7);
    const Gen2WorldState& state = saved->world->world_state;
    EXPECT_EQ(state.money(), 4321);
    EXPECT_EQ(state.coins(), 77);
    EXPECT_EQ(state.item_quantity(BERRY), 0);
    EXPECT_EQ(state.item_quantity(BERRY + 1), 3);
    EXPECT_TRUE(state.is_engine_flag_active(badge_flag(1, game->is_quenloe_profile())));
    EXPECT_TRUE(state.has_seen_species(OTTER));
    EXPECT_FALSE(state.has_caught_species(OTTER));
    EXPECT_TRUE(state.has_caught_species(HERON));
}

} // namespace
} // namespace tavrel
