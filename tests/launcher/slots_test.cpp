/*
 * Drives SlotsModel, the page of saved games, partly by direct calls and partly through keys, taps
 * and clicks on the page in a LauncherWindow. A test writes saves into a store, calls open() to
 * build the model over them, acts, and then looks at the cards, the details, the toast, the sheet
 * or the count of screen changes. File dialogs and sheets do not answer by themselves: they lie in
 * paths.last and sheet until the test calls them, so each step between question and answer can be
 * checked. The session and the store outlive a model and carry a choice over to the next. A page
 * has to go before the model that it shows.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/core/files/files.h"
#include "game/launcher/kit/open_sheet.h"
#include "game/launcher/saves/slots_model.h"
#include "launcher_window.h"
#include "platform/main_window.h"
#include "session_fixture.h"
#include "tests/save/battery_file.h"
#include "walk.h"

namespace tavrel {
namespace {

using testing::HasSubstr;
namespace fs = std::filesystem;

/// Answers every question with the next of some paths.
struct Paths : FileDialogs {
    // Only keeps the question and its answer. The test calls last itself, with a path of its
    // choice, and may call it again to answer the same question twice.
    Connection ask(const FileQuestion& question, Answer answer) override {
        questions.push_back(question);
        last = std::move(answer);
        return connect_work([] {});
    }
    std::vector<FileQuestion> questions;
    // The answer to the latest question only; a further question overwrites it, even while it
    // runs.
    Answer last;
};

// What the ways out of the page would lead to. The fixture only counts changes of screen, so it
// need not draw anything.
struct EmptyScreen : Screen {
    void advance_frame() override {}
    ScreenFrame frame(Size) override { return {}; }
};

struct SlotsTest : SessionFixture {
    // The game is moved into the base first; its id is then selected in the session, which the
    // model is given.
    explicit SlotsTest(TestGame made = small_game("quenloe")) : SessionFixture(std::move(made)) {
        session.select_game(game->id());
    }
    // The body runs before the members are destroyed, so slots is still alive while the window
    // lets go of its page.
    ~SlotsTest() override { LauncherWindow::open(); } // the page goes before what it shows

    // Stores the one save that all calls share, so whatever a test has changed in it also goes
    // into the slots written later. Slots count from 0 but their titles from 1: slot 1 is shown as
    // "Slot 2".
    void write(int slot, const std::string& label) {
        save.slot = slot;
        save.label = label;
        ASSERT_TRUE(store.save(save, *game));
    }
    // Makes a new model with each call, as if the player came back from another screen. The former
    // model is destroyed here, so a second call also tells what is remembered outside of it.
    SlotsModel& open() {
        const App::MakeScreen screen = [] { return std::make_unique<EmptyScreen>(); };
        // The sheet is kept instead of shown, and closing it tells whether there was one. A change
        // of screen is only counted, and the screen is never made.
        slots = std::make_unique<SlotsModel>(SlotsModel::Parts{
            .session = session,
            .store = store,
            .facts = facts,
            .clock = clock,
            .files = paths,
            .play_sound = [](const char*) {},
            .ask = [this](auto question) { sheet = std::move(question); },
            .close_sheet = [this] { return std::exchange(sheet, nullptr) != nullptr; },
            .change_screen = [this](const App::MakeScreen&) { ++changes; },
            .ways = {screen, screen, screen, screen, screen, screen, screen}});
        slots->open();
        return *slots;
    }
    // Gives the shell 20 steps of 0.02, so 0.4 seconds in all, without spending real time.
    // Launching is looked at after this.
    void wait() const {
        for (int i = 0; i < 20; ++i) {
            slots->shell().advance(0.02);
        }
    }
    // Hands the page a plain pointer to the current model, so open() has to come first. The window
    // settles before anything is looked for in it.
    LauncherWindow& show(int width = 960, int height = 720) const {
        LauncherWindow& window = LauncherWindow::open(width, height);
        window.show("SlotsPage { }", {{"slots", QVariant::fromValue<QObject*>(slots.get())}});
        window.settle();
        return window;
    }
    std::string told() const { return slots->shell().toast()->heading().toStdString(); }
    std::string detail() const { return slots->shell().toast()->detail().toStdString(); }
    // The index counts cards, not slots: with saves in slots 1, 4 and 6, card 2 is slot 6. An
    // entry that is not there reads as an empty text.
    std::string card(int index, const char* entry) const {
        return slots->cards()[index].toMap()[entry].toString().toStdString();
    }

    Paths paths;
    // How often the model has asked for another screen.
    int changes = 0;
    // Null until the first open().
    std::unique_ptr<SlotsModel> slots;
};

// What is changed after the first write reaches only slots 4 and 6, so the card of slot 1 keeps
// its label and its healthy party.
TEST_F(SlotsTest, TellWhatTheyHold) {
    write(1, "first");
    save.game_time.hours = 12;
    save.game_time.minutes = 34;
    // Both have no HP left, but the second is also an egg, and that is what its words must tell.
    save.party[0].hp = save.party[1].hp = 0;
    save.party[1].is_egg = true;
    write(4, "");
    write(6, "");
    // Save and backup are both spoiled, so that neither can stand in for the other.
    for (const fs::path& path : {store.path_for(dump, 6), store.backup_path_for(dump, 6)}) {
        ASSERT_TRUE(write_file(path, "nonsense"));
    }
    open();
    // The clock has not moved between the writes, so none of the three was saved later than
    // another.
    EXPECT_EQ(slots->selected_card(), 0) << "the first that there is";
    EXPECT_EQ(card(0, "title") + " " + card(0, "words"), "Slot 2 first");
    EXPECT_THAT(card(1, "words"), HasSubstr("12:34")) << "played so long";
    EXPECT_EQ(card(2, "state"), "Unreadable");

    slots->selectCard(1);
    const QVariantMap details = slots->details();
    EXPECT_EQ(details["lines"].toStringList()[0], "Player: MIRA");
    const QVariantList members = details["members"].toList();
    // All six places are listed although the party has only two members; the rest are told as
    // empty.
    ASSERT_EQ(members.size(), 6);
    EXPECT_THAT(members[0].toMap()["words"].toString().toStdString(), HasSubstr("Lv.5   HP 0/"));
    EXPECT_EQ(members[0].toMap()["condition"], "FAINTED");
    EXPECT_FALSE(members[0].toMap()["moves"].toStringList().isEmpty());
    EXPECT_EQ(members[1].toMap()["words"], "Waits to hatch");
    EXPECT_EQ(members[2].toMap()["title"], "3. Empty");
    slots->selectCard(2);
    EXPECT_FALSE(slots->details()["readable"].toBool());
    EXPECT_TRUE(slots->details()["exists"].toBool()) << "its file can still be taken out";
}

TEST_F(SlotsTest, BeginAtTheOneSavedLast) {
    // Slot 1 is written last but is neither the first nor the highest, so only the time of saving
    // can lead to it.
    for (const int slot : {0, 2, 1}) {
        clock.advance(60);
        write(slot, "");
    }
    open();
    EXPECT_EQ(slots->selected_card(), 1);
    slots->selectCard(2);
    // Going to edit slot 2 has to outweigh the time of saving: slot 1 is still the latest, yet the
    // new model begins at slot 2.
    slots->edit();
    open(); // back from there
    EXPECT_EQ(slots->selected_card(), 2);
}

TEST_F(SlotsTest, ShowTheOneSavedLastToKeysAndFingersAlike) {
    for (int slot = 0; slot < 12; ++slot) {
        clock.advance(60);
        write(slot, "");
    }
    open();
    LauncherWindow& window = show(640, 480);
    // The middle of the label has to lie clear of both ends of the window: between 100 and 408 at
    // a height of 480, and between 100 and 772 at 844.
    const auto expect_seen = [&](int height) {
        const double y = LauncherWindow::middle_of(*window.find("Slot 12")).y();
        EXPECT_GT(y, 100);
        EXPECT_LT(y, height - 72);
    };
    expect_seen(480);
    show(390, 844);
    // The tap comes before the page is built anew, so that this time it opens for a finger and not
    // for keys.
    window.tap(*window.find("Save data"));
    window.show("SlotsPage { }", {{"slots", QVariant::fromValue<QObject*>(slots.get())}});
    window.settle();
    expect_seen(844);
}

TEST_F(SlotsTest, OfferGiftsOnceTheGameKnowsOfThem) {
    write(0, "");
    // Zero already counts as known. The first save keeps what the fixture began with, and that one
    // offers no gifts.
    save.mystery_gift.daily_partners = 0;
    write(1, "");
    open();
    EXPECT_FALSE(slots->details()["gifts"].toBool());
    slots->selectCard(1);
    EXPECT_TRUE(slots->details()["gifts"].toBool());
    slots->exchangeGifts();
    EXPECT_EQ(changes, 1);
    // The chosen slot goes to the next screen through the session, and from there the new model
    // takes it up again.
    EXPECT_EQ(session.selected_save_slot(), 1);
    open(); // back from there
    EXPECT_EQ(slots->selected_card(), 1);
}

TEST_F(SlotsTest, ShowWhatTheChosenOneHoldsBelowManyOthers) {
    for (int slot = 0; slot < 30; ++slot) {
        write(slot, "");
    }
    open();
    LauncherWindow& window = show();
    // Right goes from the first card to the second, and Return goes on to what can be done with
    // it.
    window.press(Qt::Key_Right);
    window.press(Qt::Key_Return);
    window.settle();
    EXPECT_EQ(slots->selected_card(), 1);
    EXPECT_EQ(window.focused(), "Continue");
    // The window is 720 high, so the button has to be at least 80 above its lower edge in spite of
    // thirty cards.
    EXPECT_LT(LauncherWindow::middle_of(*window.find("Continue")).y(), 640);
}

TEST_F(SlotsTest, NoNewGameIsOfferedOverOneThatWaitsForAMod) {
    // The item is there only while the save is made. With the content of its owner cleared, the
    // save names an item that the game no longer has.
    ASSERT_TRUE(game.content().define("item", "lamp", 300, {{"name", "WICK"}}));
    save.party[0].item = 300;
    write(0, "");
    game.content().clear_owner("lamp");
    LauncherWindow& window = LauncherWindow::open();
    open();
    EXPECT_EQ(card(0, "words"),
              "Needs item 300 of the mod \"lamp\", which is off, missing or no longer has it.");
    window.show("SlotsPage { }", {{"slots", QVariant::fromValue<QObject*>(slots.get())}});
    window.settle();
    EXPECT_FALSE(window.find("New game"));
    // Return on the card leads to Export here, where a save that can be played leads to Continue.
    window.press(Qt::Key_Return);
    EXPECT_EQ(window.focused(), "Export");
    window.show("Item { }");
}

TEST_F(SlotsTest, KeysLeadThroughANewGameAndOnToTheChosenOne) {
    write(0, "");
    open();
    LauncherWindow& window = show();
    window.press(Qt::Key_Return);
    EXPECT_EQ(window.focused(), "Continue");

    // In a window only 390 high the focus begins at the top of the form, at Mode. In the high one
    // below it begins at Start game.
    show(844, 390);
    slots->newSlot();
    window.settle();
    EXPECT_EQ(window.focused(), "Mode") << "where not all of it can be seen";
    // Takes the page away first, since the next call destroys the model that it shows.
    LauncherWindow::open();
    open();
    show();
    slots->newSlot();
    window.settle();
    EXPECT_EQ(window.focused(), "Start game");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Mode");
    // On Mode, Right changes the value instead of moving the focus, so Down still finds Start game
    // afterwards.
    window.press(Qt::Key_Right);
    EXPECT_EQ(slots->challenge(), 1);
    window.press(Qt::Key_Down);
    EXPECT_EQ(window.focused(), "Start game");
}

TEST_F(SlotsTest, ANewGameTellsHowOnePlays) {
    open();
    LauncherWindow& window = show(390, 844);
    // The keys are told only once the form for a new game is open.
    EXPECT_FALSE(window.find("START"));
    slots->newSlot();
    window.settle();
    for (const char* const text : {"Esc", "Space", "A", "X", "B", "Enter", "START"}) {
        const QQuickItem* const item = window.find(text);
        ASSERT_TRUE(item) << text;
        const QRectF area = item->mapRectToScene(item->boundingRect());
        // The window is 390 wide, so each text must keep 10 free on both sides, from 10 to 380.
        EXPECT_TRUE(QRectF(10, 0, 370, 844).contains(area)) << text;
    }
    show();
    // One press and release on a pad is enough to change the hints from keys to buttons. The
    // spelling tells them apart: "START" belongs to the keys and "Start" to the pad.
    for (const bool pressed : {true, false}) {
        window.platform.input().dispatch(InputEvent::pad_button(PadButton::UP, pressed));
    }
    window.settle();
    EXPECT_TRUE(window.find("Start"));
    EXPECT_FALSE(window.find("Space"));

    // A finger has no use for them. The hint that it is on moves away below it.
    window.press(Qt::Key_F5);
    window.settle();
    // The place is taken before the touch, because afterwards the hint can no longer be found. The
    // release at the same place must still close the form.
    const QPointF cancel = LauncherWindow::middle_of(*window.find("Esc"));
    window.touch(QEventPoint::Pressed, cancel);
    window.settle();
    EXPECT_FALSE(window.find("START"));
    window.touch(QEventPoint::Released, cancel);
    EXPECT_FALSE(slots->naming());
}

// The one change at the end comes from goToShelf(); goBack() with the form open must not leave the
// page.
TEST_F(SlotsTest, LeadToTheShelfFromANewGameToo) {
    open();
    slots->newSlot();
    slots->goBack();
    EXPECT_FALSE(slots->naming()) << "that only closes the form";
    slots->newSlot();
    slots->goToShelf();
    wait();
    EXPECT_EQ(changes, 1);
}

TEST_F(SlotsTest, LaunchOnce) {
    write(0, "");
    open();
    slots->play();
    // After the first play() nothing else may count while the launch is under way: neither a
    // second one, nor going back, nor a new game. One change of screen is left, and the session
    // keeps slot 0.
    slots->play();
    slots->goBack();
    slots->newSlot();
    slots->startGame("another");
    wait();
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(session.selected_save_slot(), 0);
}

TEST_F(SlotsTest, ANewGameOverwritesOnlyWhenAsked) {
    write(0, "mine");
    open();
    // The chosen slot is taken, so this asks before anything is named. newSlot() needs no
    // question, as it goes to the first empty slot, here slot 1 with the title "Slot 2".
    slots->newGame();
    ASSERT_TRUE(sheet);
    EXPECT_EQ(sheet->content.title, "Replace slot 1?");
    EXPECT_FALSE(slots->naming());
    slots->newSlot();
    EXPECT_TRUE(slots->naming());
    EXPECT_EQ(slots->details()["title"], "Slot 2");
    // A name of 25 letters is refused, and the form can be used again after that.
    slots->startGame(QString(25, 'x'));
    EXPECT_EQ(told(), "New game was not started.");
    slots->choose_challenge(1);
    // The blanks around the name are dropped, and the mode chosen by its index arrives as the name
    // of a challenge.
    slots->startGame("  mine ");
    EXPECT_EQ(session.take_pending_new_game(),
              (Gen2GameRuntime::PendingNewGame{1, "mine", std::string(Gen2Rules::CHALLENGE_HARD)}));
}

TEST_F(SlotsTest, ASecondEnterDeletesNothing) {
    write(0, "");
    open();
    LauncherWindow& window = LauncherWindow::open();
    QQuickItem* const page = window.show("PointSpace { }");
    slots->remove();
    // The fixture only keeps a sheet, so it is opened here on a page of its own to see where its
    // focus begins. Close has it, so a second Enter does no harm, and Delete takes a deliberate
    // step up.
    open_sheet(*page, "tavrel/launcher/root/QuestionSheet.qml", std::move(sheet));
    window.settle();
    EXPECT_EQ(window.focused(), "Close");
    window.press(Qt::Key_Up);
    EXPECT_EQ(window.focused(), "Delete");
    window.show("Item { }");
}

TEST_F(SlotsTest, ANewGameThatCouldNotBeSavedIsNotStarted) {
    open();
    slots->newSlot();
    // A file in the place of the folder keeps any save from being written below it.
    write_file(folder.path() / "save_slots", "where the folder should be");
    slots->startGame("mine");
    EXPECT_EQ(told(), "New game was not started.");
    EXPECT_THAT(detail(), HasSubstr("save_slots"));
    EXPECT_EQ(changes, 0);
}

TEST_F(SlotsTest, WhoeverCannotSaveHearsItBeforeHePlaysOn) {
    save.run_rules = rules.duplicate_rules();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    write(0, "");
    // Makes "trial" a folder with something in it, so no file of that name can be written beside
    // the saves.
    make_folder(store.path_for(dump, 0).parent_path() / "trial" / "in the way");
    open();
    slots->play();
    wait();
    // play() stops at a question. Only its first answer launches the game, and so the count stays
    // at 0 until then.
    ASSERT_TRUE(sheet);
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("neither catches nor uses"));
    EXPECT_EQ(changes, 0);
    sheet->act(0);
    wait();
    EXPECT_EQ(changes, 1);
}

TEST_F(SlotsTest, ARunThatIsOverTellsItsLossesAndStaysSo) {
    save.run_rules = rules.duplicate_rules();
    save.run_rules->set_challenge(Gen2Rules::CHALLENGE_BRENNOCK);
    // One area is claimed and one partner lies in the graveyard, which gives the "1 area met, 1
    // lost" below.
    save.brennock.claim_area(12, OTTER);
    save.brennock.graveyard = {{.species = Natural{HERON}}};
    save.brennock.end_run(12, 1);
    write(0, "");
    open();
    const QVariantMap run = slots->details()["run"].toMap();
    EXPECT_EQ(run["words"], "This run is over. 1 area met, 1 lost.");
    EXPECT_EQ(run["lost"], "HERON Lv.1");
    slots->play();
    wait();
    EXPECT_EQ(told(), "This run is over.");
    EXPECT_EQ(changes, 0);
}

TEST_F(SlotsTest, AreFilesToo) {
    write(0, "My Run?");
    open();
    slots->exportSlot();
    // The label becomes part of a file name: small letters, a hyphen for the blank and an
    // underscore for the question mark.
    EXPECT_EQ(paths.questions.back().suggested_name, "quenloe-slot-1-my-run_.json");
    paths.last(folder.path() / "out.json");
    EXPECT_EQ(told(), "Exported slot 1.");
    slots->importSlot();
    // The import does not touch slot 1, where the same game lies, but takes the next empty slot
    // and selects it.
    paths.last(folder.path() / "out.json");
    EXPECT_EQ(told(), "Imported into slot 2.");
    EXPECT_EQ(slots->selected_card(), 1);
    slots->remove();
    // Deletes the imported game, which was selected. The rename after it therefore reaches the one
    // that is left.
    sheet->act(0);
    EXPECT_EQ(slots->cards().size(), 1);
    slots->rename("yours");
    EXPECT_EQ(card(0, "words"), "yours");
}

TEST_F(SlotsTest, GamesOfAFormerDumpMayComeAlong) {
    const DumpId former{dump.game_id, std::string(40, 'a')};
    write(4, "former");
    // Renaming the folder makes its saves those of another dump of the same game. With the damaged
    // file added, two are found, but only one can be played.
    fs::rename(store.directory_for(dump), store.directory_for(former));
    write_file(store.path_for(former, 5), std::string_view("damaged"));
    open();
    EXPECT_EQ(slots->former_games(), "2 saved games of another dump");
    slots->offerFormerGames();
    ASSERT_TRUE(sheet);
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("can go on with 1 of them"));
    EXPECT_EQ(sheet->content.texts.back().words, text_of_path(store.directory_for(former)));

    fs::create_directories(store.directory_for(dump));
    // Fills every slot. The files are not readable saves, yet they must count as taken and not be
    // overwritten.
    for (int slot = 0; slot < Gen2SaveStore::MAX_SLOTS; ++slot) {
        write_file(store.path_for(dump, slot), std::string_view("taken"), Flush::LATER);
    }
    sheet->act(0);
    EXPECT_EQ(told(), "Not all saved games came along.");
    EXPECT_THAT(detail(), HasSubstr("No empty slot is left"));
    EXPECT_EQ(slots->former_games(), "2 saved games of another dump") << "who has made room may";
    fs::remove_all(store.directory_for(dump));
    // The same question is answered again, now with room, and the readable game comes along. The
    // damaged one stays in the former folder.
    sheet->act(0);
    EXPECT_EQ(card(0, "words"), "former");
    EXPECT_THAT(detail(), HasSubstr(text_of_path(store.directory_for(former))))
        << "where the damaged one still lies";
    store.delete_slot(former, 5);
    open();
    // Only slot 5 was deleted by hand, so the game that came along is no longer counted there
    // either.
    EXPECT_EQ(slots->former_games(), "");
}

// Adds a battery file with a party of two: one that the game knows, and number 200, which it does
// not. base is the file to read, target the one to write.
struct SlotsAndBatteries : SlotsTest {
    static constexpr int PARTY = 0x2865, LETTER = 158;

    SlotsAndBatteries() : SlotsTest(game_rows("quenloe").item(LETTER).build()) {
        battery.set_name(0x200B, "NIA");
        battery.set(PARTY, {2});
        battery.set_gen2_mon(PARTY, 0, mon(OTTER, 5), "OTTY");
        battery.set_gen2_mon(PARTY, 1, mon(200, 5), "NOBODY");
        // The end mark follows the count and one byte for each member: 1 + 2 = 3 bytes after the
        // start.
        battery.set(PARTY + 3, {255});
        write_battery();
    }
    // The seal comes right before writing, so that it fits all that was set until then.
    void write_battery() {
        battery.seal_gen2(true);
        EXPECT_TRUE(write_file(base, battery.bytes));
    }
    BatteryFile battery;
    // Both are set before the body of the constructor runs, which already writes to base.
    const fs::path base = folder.path() / "base.sav", target = folder.path() / "new.sav";
};

TEST_F(SlotsAndBatteries, AFreshCartridgeTakesEitherKindOfFile) {
    open();
    // The same call that takes an exported JSON file elsewhere also takes a battery.
    slots->importSlot();
    paths.last(base);
    EXPECT_EQ(told(), "Save imported into slot 1.");
    EXPECT_EQ(slots->details()["lines"].toStringList()[0], "Player: NIA");
    EXPECT_TRUE(store.load_result(0, *game).save->world->world_state.has_caught_species(OTTER));
    ASSERT_TRUE(sheet) << "somebody did not come along";
    EXPECT_EQ(sheet->content.texts[0].words, "Nobody can name the Mirelk at place 2 of the party.");
}

TEST_F(SlotsAndBatteries, AForeignOneIsToldBeforeAnybodyIsAskedWhatToReplace) {
    // With slot 1 taken there would be a question what to replace; the refusal has to come before
    // it.
    write(0, "");
    open();
    // Sealed for the other edition first; what is set afterwards spoils what would still mark it
    // as one of this edition.
    battery.seal_gen2(false);
    battery.set(0x2008, {99});
    battery.set(0x2D0F, {0}); // no longer one of this edition
    battery.set(0x1F0F, {0});
    write_file(base, battery.bytes);
    slots->importBattery();
    paths.last(base);
    EXPECT_FALSE(sheet);
    EXPECT_EQ(detail(), "this save comes from Belvan or Corrith");
}

TEST_F(SlotsAndBatteries, GoIntoACopy) {
    save.party[0].item = LETTER;
    save.party[0].nickname = "POSTY";
    write(0, "");
    open();
    slots->exportBattery();
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("Only player and party"));
    sheet->act(0);
    // Copied before it is called, because the call asks for the second path and thereby overwrites
    // paths.last.
    const FileDialogs::Answer choose_base = paths.last;
    choose_base(base);
    EXPECT_EQ(told(), "Now choose where to save the new .sav.");
    EXPECT_FALSE(slots->export_battery(base, base)) << "the original stays";
    EXPECT_EQ(read_file(base), battery.bytes);
    EXPECT_FALSE(slots->export_battery(base, folder.path() / "missing" / "new.sav"));
    EXPECT_EQ(detail(), "The file could not be written.");
    // Cleared so that the sheet found below can only come from the export that succeeds.
    sheet.reset();
    // Answers the second question. The two refused exports in between were direct calls and asked
    // nothing.
    paths.last(target);
    ASSERT_TRUE(sheet);
    EXPECT_EQ(sheet->content.texts[0].words, "The text of the letter that POSTY holds.");
    EXPECT_NE(read_file(target), battery.bytes);

    slots->importBattery();
    paths.last(base);
    sheet->act(0); // the game in the slot stays
    EXPECT_EQ(slots->details()["lines"].toStringList()[0], "Player: NIA");
    EXPECT_EQ(detail(), "Player and party came along. The story begins anew.");
    EXPECT_EQ(store.load_result(0, *game).save->player_name, "MIRA");
    const auto begun = store.load_result(1, *game).save->world;
    ASSERT_TRUE(begun);
    // A battery brings only player and party here, so money and time are those of a new game:
    // 3000, and the day, hour and minute of the clock.
    EXPECT_EQ(begun->world_state.money(), 3000);
    const LocalTime now = clock.local_time();
    EXPECT_EQ(std::tuple(begun->world_day, begun->world_hour, begun->world_minute),
              std::tuple(now.weekday, now.hour, now.minute));
    const fs::path other = folder.path() / "other.sav";
    // Nothing at all, and 2 << 20 = 2097152 bytes: both are refused because of their size.
    for (const auto& [size, problem] : {std::pair{0, "empty"}, {2 << 20, "too large"}}) {
        write_file(other, Bytes(static_cast<std::size_t>(size)));
        slots->importBattery();
        paths.last(other);
        EXPECT_EQ(told(), "Save import failed.");
        EXPECT_THAT(detail(), HasSubstr(problem));
    }
}

TEST_F(SlotsAndBatteries, AreThereWithoutTheirBackup) {
    write(0, "");
    // A folder in the place of the backup lets the save be written but not its backup.
    fs::remove(store.backup_path_for(dump, 0));
    fs::create_directory(store.backup_path_for(dump, 0)); // as if the disk took only one file
    open();
    slots->importBattery();
    paths.last(base);
    // The second answer replaces the game in the slot, where the first would leave it alone and
    // take an empty slot.
    sheet->act(1);
    EXPECT_EQ(told(), "Save imported into slot 1, but it has no backup.");
    EXPECT_THAT(detail(), HasSubstr("Is a directory."));
    EXPECT_EQ(slots->details()["lines"].toStringList()[0], "Player: NIA");
    slots->rename("mine");
    EXPECT_EQ(told(), "Renamed slot 1, but not its backup.");
    EXPECT_EQ(card(0, "words"), "mine");
}

// The same fixture over a game whose battery is laid out and sealed in another way.
struct FirstGenerationSlots : SlotsTest {
    FirstGenerationSlots() : SlotsTest(small_game("ostrin")) {}
};

TEST_F(FirstGenerationSlots, ABatteryBringsTheWholeGameOnlyIfNothingStaysBehind) {
    BatteryFile battery;
    battery.set_name(0x2598, "NIA");
    battery.set(0x260A, {2}); // a map that there is
    battery.set(0x260D, {3, 3});
    battery.set(0x2CF4, {0}); // nobody in the day care, the boxes and the party
    battery.set(0x284C, {0, 0, 0});
    for (const int list : {0x27E6, 0x2F2C, 0x30C0}) {
        battery.set(list, {0, 255});
    }
    const fs::path file = folder.path() / "first.sav";
    // Writes the file anew with another bag, sealed again. A bag is a count, then pairs of item
    // and amount, then 255: {1, BERRY, 3, 255} holds three of one kind.
    const auto write_bag = [&](std::initializer_list<int> bag) {
        battery.set(0x25C9, bag);
        battery.seal_gen1();
        EXPECT_TRUE(write_file(file, battery.bytes));
    };
    open();
    write_bag({1, BERRY, 3, 255});
    slots->importSlot();
    paths.last(file);
    EXPECT_EQ(detail(), "The whole game came along.");
    ASSERT_FALSE(sheet);

    slots->importBattery();
    paths.last(file);
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("whole game"));
    write_bag({2, 200, 1, BERRY, 3, 255});
    // The same answer is given once more and has to read the changed file. Item 200 is unknown to
    // the game, so the promise changes from the whole game to less.
    paths.last(file);
    EXPECT_THAT(sheet->content.texts[0].words, HasSubstr("not everything"));
    // Moved out first, because act() puts a new sheet into the same variable and would otherwise
    // destroy the one that is running.
    const auto question = std::move(sheet);
    question->act(1);
    EXPECT_EQ(detail(), "The game came along, but not everything in it.");
    EXPECT_EQ(sheet->content.title, "Not everything came along");
}

TEST_F(SlotsTest, WhatOpensIsSeenOnALyingPhoneAndStaysThereWhenItTurns) {
    for (int slot = 0; slot < 9; ++slot) {
        write(slot, "");
    }
    open();
    LauncherWindow& window = show(844, 390);
    // A text that is not there gets -1 and so counts as not seen. The height is read with each
    // call, so it still fits after the window has turned.
    const auto seen = [&](const char* text) {
        const QQuickItem* const item = window.find(text);
        const double y = item ? LauncherWindow::middle_of(*item).y() : -1;
        return y > 100 && y < window.platform.window().height();
    };
    window.tap(*window.find("Slot 3"));
    window.settle();
    EXPECT_TRUE(seen("Continue"));
    window.platform.window().resize(390, 844);
    window.settle();
    EXPECT_TRUE(seen("Continue"));
    slots->newSlot();
    window.settle();
    EXPECT_TRUE(seen("Name this save file. Your trainer name is chosen in the game."));
}

TEST_F(SlotsTest, KeysLeadToEveryControl) {
    for (int slot = 0; slot < 5; ++slot) {
        write(slot, "");
    }
    // A copy under another hash makes the page offer former games too, so that control is also
    // walked to.
    fs::copy(store.directory_for(dump), store.directory_for({dump.game_id, std::string(40, 'a')}));
    for (const auto& [width, height] : WINDOW_SIZES) {
        SCOPED_TRACE(std::to_string(width) + "x" + std::to_string(height));
        LauncherWindow::open(); // the page before goes first
        open();
        LauncherWindow& window = show(width, height);
        EXPECT_THAT(walk(window), testing::IsEmpty());
        slots->newSlot();
        window.settle();
        EXPECT_THAT(walk(window), testing::IsEmpty()) << "a new game";
        slots->selectCard(0);
        slots->showParty();
        window.settle();
        EXPECT_THAT(walk(window), testing::IsEmpty()) << "the party";
    }
}

TEST_F(SlotsTest, EveryControlCanBePressed) {
    write(0, "");
    LauncherWindow& window = LauncherWindow::open();
    // The function sets up the page afresh for the presses, with the old page gone before its
    // model is replaced.
    const auto complaints = press_all(window, [&] {
        LauncherWindow::open();
        open();
        show();
    });
    EXPECT_THAT(complaints, testing::IsEmpty());
}

TEST_F(SlotsTest, NoCardLiesBesideItsEnd) {
    for (int slot = 0; slot < 3; ++slot) {
        write(slot, "");
    }
    open();
    LauncherWindow& window = show();
    // Two steps right reach the last of three cards. From there Down must go to the main button,
    // though Delete lies nearer.
    for (const int key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Down}) {
        window.press(key);
    }
    EXPECT_EQ(window.focused(), "Continue") << "not the button straight below, which deletes";

    window.click(*window.find("Delete"));
    sheet->act(0);
    window.settle();
    EXPECT_EQ(slots->cards().size(), 2);
    window.press(Qt::Key_Return);
    EXPECT_EQ(window.focused(), "Continue") << "a press on the card goes on with it";

    // takeFocus belongs to the QML item, so it can only be called by its name.
    QMetaObject::invokeMethod(window.find("Shelf"), "takeFocus");
    window.press(Qt::Key_Down);
    window.press(Qt::Key_Return);
    EXPECT_EQ(window.focused(), "Continue") << "down from the way back lies the card too";
}

} // namespace
} // namespace tavrel
