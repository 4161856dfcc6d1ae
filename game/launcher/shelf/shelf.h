#pragma once

#include <QObject>
#include <QVariantList>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/signal.h"
#include "game/import/cache/rom_cache.h"
#include "game/launcher/shelf/cartridge_motion.h"
#include "game/launcher/shelf/shelf_motion.h"

namespace tavrel {

/// One place on the shelf: a cartridge, or the outline of one that is not there yet.
class ShelfCartridge : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString gameId READ game_id CONSTANT)
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(bool wideShell READ wide_shell CONSTANT)
    Q_PROPERTY(bool imported READ imported NOTIFY stateChanged)
    Q_PROPERTY(bool wantsFile READ wants_file NOTIFY stateChanged) ///< there was one: import again
    Q_PROPERTY(QString note READ note NOTIFY stateChanged)
    Q_PROPERTY(int art READ art NOTIFY artChanged) ///< rises with every other picture

    // Where it stands, in the stage's points.
    Q_PROPERTY(qreal x READ x NOTIFY moved)
    Q_PROPERTY(qreal y READ y NOTIFY moved)
    Q_PROPERTY(qreal width READ width NOTIFY moved)
    Q_PROPERTY(qreal height READ height NOTIFY moved)
    Q_PROPERTY(qreal slot READ slot NOTIFY moved)
    Q_PROPERTY(qreal opacity READ opacity NOTIFY moved)
    Q_PROPERTY(int layer READ layer NOTIFY moved)
    Q_PROPERTY(bool inTheMiddle READ in_the_middle NOTIFY moved)

    // What its leaps do to that.
    Q_PROPERTY(qreal wide READ wide NOTIFY moved)
    Q_PROPERTY(qreal high READ high NOTIFY moved)
    Q_PROPERTY(qreal pictureOpacity READ picture_opacity NOTIFY moved)
    Q_PROPERTY(bool hovered READ hovered NOTIFY hoveredChanged)

public:
    explicit ShelfCartridge(std::string game_id);

    const std::string& id() const { return id_; }
    CacheState state() const { return state_; }
    bool imported() const { return state_ == CacheState::USABLE; }
    bool wants_file() const { return !imported() && state_ != CacheState::MISSING; }
    bool hovered() const { return hovered_; }
    bool shown() const { return place_.opacity > 0; }
    const CartridgePlace& place() const { return place_; }
    CartridgeMotion& motion() { return motion_; }

    void set_state(CacheState state, const std::string& note = {});
    void set_hovered(bool hovered);
    void set_place(const CartridgePlace& place);
    void refresh_art();
    void advance(double seconds);

    QString game_id() const { return QString::fromStdString(id_); }
    QString title() const;
    bool wide_shell() const;
    QString note() const { return QString::fromStdString(note_); }
    int art() const { return art_; }
    qreal x() const { return place_.area.x; }
    qreal y() const { return place_.area.y + pose_.hop; }
    qreal width() const { return place_.area.width; }
    qreal height() const { return place_.area.height; }
    qreal slot() const { return place_.slot; }
    qreal opacity() const { return place_.opacity; }
    int layer() const { return place_.layer; }
    bool in_the_middle() const { return place_.in_the_middle(); }
    qreal wide() const { return pose_.wide; }
    qreal high() const { return pose_.high; }
    qreal picture_opacity() const { return pose_.picture; }

Q_SIGNALS:
    void stateChanged();
    void artChanged();
    void moved();
    void hoveredChanged();

private:
    const std::string id_;
    CacheState state_ = CacheState::MISSING;
    std::string note_;
    CartridgePlace place_;
    CartridgeMotion motion_;
    CartridgeMotion::Pose pose_;
    bool hovered_ = false;
    int art_ = 0;
};

/// The launcher's home: the cartridges on offer, one of them in the middle. The launcher tells it
/// what state each is in and answers what the user asks for.
class Shelf : public QObject {
    Q_OBJECT
    Q_PROPERTY(QList<QObject*> cartridges READ cartridge_list NOTIFY rebuilt)
    Q_PROPERTY(qreal middleWidth READ middle_width NOTIFY resized) ///< of the one in the middle
    Q_PROPERTY(QVariantList hints READ hint_list NOTIFY hintsChanged)

public:
    /// What the shelf says can be done with the selected cartridge.
    struct Hint {
        const char* action; ///< "accept" or "menu"
        const char* label;
        bool operator==(const Hint&) const = default;
    };

    using PlaySound = std::function<void(const char* name)>;
    explicit Shelf(PlaySound play_sound = {});

    /// Puts other cartridges on the shelf, all of them missing until set_slot_state(). It opens on
    /// the given one, or on the first.
    void build(const std::vector<std::string>& ids, const std::string& open_on);

    void set_slot_state(const std::string& id, CacheState state, const std::string& note);

    /// While something runs there is nothing to do here: the hints go.
    void set_busy(bool busy);

    /// Turns the shelf to a cartridge that is on it.
    void focus_game(const std::string& id, bool animated = true);

    /// Null for one that is not on the shelf.
    ShelfCartridge* cartridge(const std::string& id) const;
    ShelfCartridge* selected_cartridge() const;
    std::string selected_id() const;

    /// The selected cartridge and those beside it, with their places from the middle: what is seen
    /// while the shelf rests.
    std::vector<std::pair<const ShelfCartridge*, int>> in_sight() const;

    std::vector<Hint> hints() const;

    // What one cartridge does to be looked at. `done` is called at the end, at once if it is not
    // shown.

    void play_insert(const std::string& id);
    void play_start(const std::string& id, std::function<void()> done);
    void play_eject(const std::string& id, std::function<void()> done);

    // From the stage.

    void set_stage(SizeF size); ///< an empty one while nobody sees it
    void step(int direction);
    void press_selected();
    void grab(PointF at);
    void move_pointer(PointF at);
    void let_go(PointF at);
    void drop();  ///< the pointer was taken away while it held the shelf
    void leave(); ///< the pointer has left the stage
    void advance(double seconds);

    /// Does what a hint says.
    Q_INVOKABLE void use(const QString& action);

    QList<QObject*> cartridge_list() const;
    qreal middle_width() const { return motion_.middle_size().width; }
    QVariantList hint_list() const;

    Signal<const std::string&> insert_requested, play_requested, manage_requested;

Q_SIGNALS:
    void rebuilt();
    void resized();
    void hintsChanged();

private:
    using Done = std::function<void()>;
    void leap(const std::string& id, CartridgeMotion::Leap leap, const char* sound, Done done);
    bool is_seen(const ShelfCartridge& cartridge) const;
    void select(int index, bool animated);
    void selected(); ///< another one is
    void press(int index);
    void hover(std::optional<int> index);
    void place();
    void play(const char* sound) const;
    void tell_hints();

    const PlaySound play_sound_;
    std::vector<std::unique_ptr<ShelfCartridge>> cartridges_;
    ShelfMotion motion_;
    SizeF stage_;
    bool busy_ = false;
    std::vector<Hint> told_hints_;
};

} // namespace tavrel
