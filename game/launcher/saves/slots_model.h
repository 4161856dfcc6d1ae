#pragma once

#include <QObject>
#include <QStringList>
#include <QVariantList>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/ports/file_dialogs.h"
#include "game/launcher/root/question_sheet.h"
#include "game/launcher/shell/shell.h"
#include "game/save/battery/sram_adapter.h"
#include "game/save/save_store.h"
#include "services/game_runtime.h"

namespace tavrel {

/// What the save-slot screen leads to.
struct SaveWays {
    App::MakeScreen launcher, world, opening, editor, gift, boxes, battle;
};

/// The screen between the shelf and play, without its page: the save slots of the selected
/// cartridge, what can be done with each, and the files that go in and out.
///
/// A slot without a save is selected only while a new game is made for it.
class SlotsModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* shell READ shell_object CONSTANT)
    Q_PROPERTY(QString cartridge READ cartridge CONSTANT)
    /// Of each slot with a save: "title", "state", "tone" (a colour of the theme) and "words".
    Q_PROPERTY(QVariantList cards READ cards NOTIFY changed)
    Q_PROPERTY(int selected READ selected_card NOTIFY changed) ///< among the cards, or -1
    /// The selected slot: a card's entries with "exists", "readable", "waits" (for a missing mod),
    /// "over", "label", "lines", "members", "run", "battery" and "gifts"; empty if none is
    /// selected. Of each place in the party: "title" and "words", and for a member "name", "kind",
    /// "condition", "tone", "health" (a share), "held" and "moves".
    Q_PROPERTY(QVariantMap details READ details NOTIFY changed)
    /// How many games were played with another dump of this cartridge, in words; "" for none.
    Q_PROPERTY(QString formerGames READ former_games NOTIFY changed)

    // The form of a new game.
    Q_PROPERTY(bool naming READ naming NOTIFY changed) ///< it is open
    Q_PROPERTY(QStringList challenges READ challenges CONSTANT)
    Q_PROPERTY(int challenge READ challenge WRITE choose_challenge NOTIFY challengeChanged)
    Q_PROPERTY(QString challengeDetail READ challenge_detail NOTIFY challengeChanged)

public:
    /// Everything handed in must live longer.
    struct Parts {
        Gen2GameRuntime& session;
        Gen2SaveStore& store;
        const EditionFacts& facts;
        const Clock& clock;
        FileDialogs& files;
        std::function<void(const char* name)> play_sound;
        std::function<void(std::unique_ptr<QuestionSheet>)> ask; ///< shows a sheet
        std::function<bool()> close_sheet; ///< the one opened last; false if none is open
        std::function<void(App::MakeScreen)> change_screen;
        SaveWays ways;
    };
    explicit SlotsModel(Parts parts, LauncherKit* kit = nullptr);

    /// Reads the slots, once the page stands.
    void open();

    void open_party(int slot); ///< where its boxes and its battle lead back to

    /// Why what the user wanted has led back here.
    void report(const std::string& problem) { fail(problem, std::string()); }

    ShellModel& shell() { return shell_; }

    // From the page.

    Q_INVOKABLE void selectCard(int card);
    Q_INVOKABLE void newSlot(); ///< a new game in the first slot without a save
    Q_INVOKABLE void newGame(); ///< one in the selected slot; asks first if that holds a save
    Q_INVOKABLE void cancelNewGame();
    Q_INVOKABLE void startGame(const QString& label);

    Q_INVOKABLE void play();
    Q_INVOKABLE void showParty();
    Q_INVOKABLE void openBoxes();
    Q_INVOKABLE void startBattle(); ///< of the party, for whoever works on battles
    Q_INVOKABLE void edit();
    Q_INVOKABLE void exchangeGifts(); ///< with another slot's player
    Q_INVOKABLE void rename(const QString& label);
    Q_INVOKABLE void remove();

    Q_INVOKABLE void exportSlot();
    Q_INVOKABLE void importSlot();    ///< of either kind, into the first slot without a save
    Q_INVOKABLE void exportBattery(); ///< into a copy of the user's own file
    Q_INVOKABLE void importBattery(); ///< into the selected slot
    Q_INVOKABLE void offerFormerGames();

    /// Closes what is open, then leads back to the shelf.
    Q_INVOKABLE void goBack();
    Q_INVOKABLE void goToShelf(); ///< at once

    // What the file dialogs lead to.

    bool export_battery(const std::filesystem::path& base, const std::filesystem::path& target);
    std::string export_name(const char* extension) const;

    QObject* shell_object() { return &shell_; }
    QString cartridge() const;
    QVariantList cards() const;
    int selected_card() const;
    QVariantMap details() const;
    QString former_games() const;
    bool naming() const { return naming_; }
    QStringList challenges() const;
    int challenge() const { return challenge_; }
    void choose_challenge(int challenge);
    QString challenge_detail() const;

Q_SIGNALS:
    void changed();
    void challengeChanged();
    void removed(); ///< the save in the selected slot: another one is selected now

private:
    /// Shows a sheet, if anything did.
    void tell_what_stayed(const std::vector<std::string>& sentences);

    /// What a cartridge's file holds; nothing if it cannot be read, which the user is told.
    std::optional<Gen2SramAdapter::Imported> open_battery(const std::filesystem::path& file);
    void ask_for_place(const Gen2SramAdapter::Imported& battery);
    void put_into_free_slot(const Gen2SramAdapter::Imported& battery);
    bool put_into_slot(const Gen2SramAdapter::Imported& battery); ///< the selected one
    void take_former_games();
    void refresh();
    bool reaches_slots(); ///< or tells why not
    void select(int slot);
    void tell(const LauncherStatus& status);
    void fail(const std::string& title, const std::string& detail);
    void fail(const std::string& title, const Result& why);
    /// `careful`: something is lost by it.
    void ask(std::string title, std::string words, std::string action, std::function<void()> run,
             bool careful = false, Gen2LauncherTheme::Variant variant = Gen2LauncherTheme::PRIMARY);
    bool enter_slot(const std::string& problem, const std::string& detail);
    void leave_for(const App::MakeScreen& screen, const char* problem); ///< with the slot
    std::string number() const; ///< of the selected slot, as the user counts
    SlotRow row() const;
    Gen2SramAdapter::Exported patch(const std::filesystem::path& base) const;
    QVariantMap member(const Gen2SaveMon& mon) const;
    QVariantList members() const;
    QVariantMap run() const;

    const Parts parts_;
    ShellModel shell_;
    const std::shared_ptr<GameData> data_;
    std::vector<SlotRow> rows_;
    std::vector<Gen2SaveStore::Former> former_;
    int slot_ = 0;                             ///< -1: none
    std::shared_ptr<const Gen2SaveData> save_; ///< in the selected slot, if it can be read
    bool naming_ = false, leaving_ = false;
    int challenge_ = 0;
    Connection dialog_;
};

} // namespace tavrel
