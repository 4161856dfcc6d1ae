#pragma once

#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QVariantList>

#include "game/launcher/root/question_sheet.h"
#include "game/launcher/saves/save_editor.h"
#include "game/launcher/shell/shell.h"
#include "services/game_runtime.h"

namespace tavrel {

/// The pages on which a slot is edited outside of play. Nothing is written before the user saves.
///
/// Lists count from 0, and -1 selects nothing. `inBox` means the creature that is selected in the
/// boxes, else the one in the party.
class EditorModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QObject* shell READ shell_object CONSTANT)
    Q_PROPERTY(bool open READ is_open NOTIFY changed) ///< false: the slot could not be read
    Q_PROPERTY(bool sound READ sound NOTIFY changed)  ///< it could be saved as it is
    Q_PROPERTY(QString verdict READ verdict NOTIFY changed)
    Q_PROPERTY(QString slot READ slot NOTIFY changed) ///< its number and its player

    Q_PROPERTY(QStringList party READ party NOTIFY changed)
    Q_PROPERTY(int member READ member NOTIFY changed)
    Q_PROPERTY(QStringList boxed READ boxed NOTIFY changed)  ///< in the selected box, by its slots
    Q_PROPERTY(QVariantList boxes READ boxes NOTIFY changed) ///< those that there are
    Q_PROPERTY(int box READ box NOTIFY changed)
    Q_PROPERTY(int boxSlot READ box_slot NOTIFY changed)
    /// The selected creature: "species", "level", "hp", "maxHp", "gender", "other", "happiness",
    /// "held", "moves" and "dvs"; empty for none.
    Q_PROPERTY(QVariantMap memberForm READ member_form NOTIFY changed)
    Q_PROPERTY(QVariantMap boxedForm READ boxed_form NOTIFY changed)

    Q_PROPERTY(bool hasWorld READ has_world NOTIFY changed)
    Q_PROPERTY(int money READ money NOTIFY changed)
    Q_PROPERTY(int coins READ coins NOTIFY changed)
    Q_PROPERTY(QVariantList bag READ bag NOTIFY changed)       ///< "item" and "words"
    Q_PROPERTY(QVariantList badges READ badges NOTIFY changed) ///< whether each is owned
    /// "group" to "minute": what is typed there, and for the rest what the save holds.
    Q_PROPERTY(QVariantMap place READ place NOTIFY changed)
    Q_PROPERTY(QStringList dex READ dex NOTIFY changed)

public:
    /// Everything handed in must live longer.
    struct Parts {
        Gen2GameRuntime& session;
        Gen2SaveStore& store;
        const Clock& clock;
        std::function<void(const char* name)> play_sound;
        std::function<void(std::unique_ptr<QuestionSheet>)> ask; ///< shows a sheet
        std::function<bool()> close_sheet; ///< the one opened last; false if none is open
        std::function<void()> leave;       ///< to the save slots
    };
    explicit EditorModel(Parts parts, LauncherKit* kit = nullptr);

    ShellModel& shell() { return shell_; }
    const Gen2SaveEditor* editor() const { return editor_.get(); }

    /// What there is to choose from: "number" and "words". Kinds are "species", "move", "item" and
    /// "held".
    Q_INVOKABLE QVariantList choices(const QString& kind) const;
    Q_INVOKABLE QString nameOf(const QString& kind, int number) const;

    Q_INVOKABLE void selectMember(int member);
    Q_INVOKABLE void selectBox(int box);
    Q_INVOKABLE void selectBoxSlot(int slot);

    Q_INVOKABLE void add(bool inBox, int species, int level);
    Q_INVOKABLE void remove(bool inBox);
    /// One value of a creature: "species", "level", "hp", "happiness", "held", or "move" with its
    /// slot.
    Q_INVOKABLE void set(bool inBox, const QString& what, int value, int slot = 0);
    Q_INVOKABLE void setDvs(bool inBox, int attack, int defense, int speed, int special);
    Q_INVOKABLE void changeGender(bool inBox);

    Q_INVOKABLE void setMoney(int balance);
    Q_INVOKABLE void setCoins(int balance);
    Q_INVOKABLE int held(int item) const;
    Q_INVOKABLE void setItem(int item, int quantity);
    Q_INVOKABLE void setBadge(int badge, bool owned);
    Q_INVOKABLE void setEventFlag(int flag, bool on);
    /// Into a field of `place`. It stands there, whatever else is changed, until it is taken by one
    /// of the two below or by save().
    Q_INVOKABLE void type(const QString& field, int value);
    Q_INVOKABLE void movePlayer();
    Q_INVOKABLE void setClock();
    Q_INVOKABLE void setSeen(int species, bool seen);
    Q_INVOKABLE void setCaught(int species);
    Q_INVOKABLE void registerOwned();

    Q_INVOKABLE bool save();
    Q_INVOKABLE void reload(); ///< from the disk; asks about changes
    Q_INVOKABLE void goBack(); ///< closes what is open, then leads to the slots; asks about changes

    /// Before the window closes: true if there are changes to ask about. It may `close` after that.
    /// Whoever insists finds the question as it stands.
    bool claim_closing(const std::function<void()>& close);

    QObject* shell_object() { return &shell_; }
    bool is_open() const { return editor_ != nullptr; }
    bool sound() const { return editor_ && editor_->validate().ok; }
    QString verdict() const;
    QString slot() const;
    QStringList party() const;
    int member() const { return member_; }
    QStringList boxed() const;
    QVariantList boxes() const;
    int box() const { return box_; }
    int box_slot() const { return box_slot_; }
    QVariantMap member_form() const { return form({.slot = member_}); }
    QVariantMap boxed_form() const { return form({box_, box_slot_}); }
    bool has_world() const { return editor_ && editor_->has_world(); }
    int money() const { return has_world() ? world().money() : 0; }
    int coins() const { return has_world() ? world().coins() : 0; }
    QVariantList bag() const;
    QVariantList badges() const;
    QVariantMap place() const;
    QStringList dex() const;

Q_SIGNALS:
    void changed();

private:
    bool load();
    QVariantMap stored_place() const;
    bool is_typed(std::initializer_list<const char*> fields) const;
    std::vector<int> take_typed(std::initializer_list<const char*> fields);
    Result take_place();
    Result take_time();
    bool has_changes() const;
    QuestionSheet* ask_about_changes(QuestionSheet::Content question); ///< null: there are none
    QuestionSheet* leave_by(const std::function<void()>& way);
    void apply(const Result& result, const std::string& done = ""); ///< tells what was done
    std::string species_name(int species) const;
    void show_anew();
    MonPlace selected(bool in_box) const;
    const Gen2WorldState& world() const { return editor_->save().world->world_state; }
    QVariantMap form(MonPlace place) const;

    const Parts parts_;
    ShellModel shell_;
    const std::shared_ptr<GameData> data_;
    std::unique_ptr<Gen2SaveEditor> editor_;
    int member_ = -1, box_ = 0, box_slot_ = -1;
    QPointer<QuestionSheet> closing_; ///< asked before the window closes
    QVariantMap typed_;         ///< the fields of the map that hold something else than the save
    std::int64_t shown_at_ = 0; ///< the moment whose time the pages show: it stands while one types
};

} // namespace tavrel
