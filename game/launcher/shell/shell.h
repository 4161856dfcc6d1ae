#pragma once

#include <QObject>
#include <QStringList>
#include <QVariantList>
#include <functional>

#include "game/core/screen_frame.h"
#include "game/core/signal.h"
#include "game/launcher/look/display_rules.h"
#include "game/launcher/shell/toast.h"

namespace tavrel {

class LauncherKit;

/// How a shell lays itself out in a view, all in points.
struct ShellLayout {
    bool compact = false;    ///< narrow: a phone, or a small window
    bool names_tabs = false; ///< tabs show their words
    double side_margin = 0, top_margin = 0;
    double bottom_band = 0; ///< of the bar at the foot; pages run under it

    static ShellLayout of(SizeF view, int pages);
    bool operator==(const ShellLayout&) const = default;
};

/// The frame of every launcher-styled screen: its pages with their tabs, the hints at the foot, the
/// message, the art behind everything, and the flash between two screens.
///
/// The screen owns one and hands it to its page as `shell`; Gen2LauncherShell.qml shows it. The
/// first page is the home page.
class ShellModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QVariantList pages READ pages NOTIFY pagesChanged) ///< name, label and glyph of each
    Q_PROPERTY(QString current READ current NOTIFY currentChanged)
    Q_PROPERTY(bool compact READ compact NOTIFY layoutChanged)
    Q_PROPERTY(bool namesTabs READ names_tabs NOTIFY layoutChanged)
    Q_PROPERTY(qreal sideMargin READ side_margin NOTIFY layoutChanged)
    Q_PROPERTY(qreal topMargin READ top_margin NOTIFY layoutChanged)
    Q_PROPERTY(qreal bottomBand READ bottom_band NOTIFY layoutChanged)
    Q_PROPERTY(qreal artShare READ art_share NOTIFY artChanged) ///< of the art in the backdrop
    Q_PROPERTY(qreal cover READ cover NOTIFY coverChanged)      ///< of the flash over everything
    Q_PROPERTY(tavrel::ToastModel* toast READ toast CONSTANT)

public:
    static constexpr double ART_FADE = 0.45; ///< seconds
    static constexpr int FLASH_STEPS = 4, FLASH_STEP_FRAMES = 2;

    /// Without a kit nothing steps it but advance().
    explicit ShellModel(LauncherKit* kit = nullptr);

    // Pages.

    Q_INVOKABLE void add_page(const QString& name, const QString& label, const QString& glyph);

    /// Shows a page; a name that was never added changes nothing. The current one may be selected
    /// again.
    Q_INVOKABLE void select(const QString& name);

    /// The page so many places on, round the ends.
    Q_INVOKABLE void step_page(int step);

    QVariantList pages() const;
    QString current() const { return current_; }
    Signal<const QString&> page_selected;

    /// Whether a page with hints for these actions gets one more, that leads back home.
    Q_INVOKABLE bool adds_back(const QStringList& actions) const;

    /// The view's size in points.
    Q_INVOKABLE void set_view(double width, double height);
    const ShellLayout& layout() const { return layout_; }

    ToastModel* toast() { return &toast_; }

    // The art behind the pages.

    /// Fades over to a picture that covers the window, or with none back to the theme's backdrop. A
    /// game's own screen keeps its pixels sharp.
    void set_backdrop_art(SharedPicture picture, bool game_screen = false);

    /// Replaces the picture at once, as moving art does.
    void update_backdrop_art(SharedPicture picture);

    /// What the screen shows below its page.
    ScreenFrame frame(Size area) const;

    // From one screen to another.

    /// Covers everything, then calls back. With `hand_over` the next shell starts covered and
    /// uncovers itself.
    void flash(std::function<void()> covered, bool hand_over = true);

    /// Once in every tick of the display, with its seconds.
    void advance(double seconds);

    /// Writes into the log what of the layers can be seen, now and a second later; `place` says who
    /// asks. For reports of messages that nobody saw.
    void log_layers(const QString& place);

    bool compact() const { return layout_.compact; }
    bool names_tabs() const { return layout_.names_tabs; }
    double side_margin() const { return layout_.side_margin; }
    double top_margin() const { return layout_.top_margin; }
    double bottom_band() const { return layout_.bottom_band; }
    double art_share() const { return art_share_; }
    double cover() const { return cover_; }

Q_SIGNALS:
    void pagesChanged();
    void currentChanged();
    void selected(const QString& name); ///< also when it was the current one already
    void layoutChanged();
    void artChanged();
    void coverChanged();
    void layersWanted(const QString& place);

private:
    struct PageEntry {
        QString name, label, glyph;
    };

    void lay_out();
    void fade_art(double seconds);
    void step_cover();

    LauncherKit* kit_;
    std::vector<PageEntry> pages_;
    QString current_;
    SizeF view_;
    ShellLayout layout_;
    ToastModel toast_;

    struct Art {
        SharedPicture picture;
        bool smooth = false;
    } art_, old_art_;
    double art_share_ = 0, change_ = 1; ///< from the old picture to the new one

    double cover_ = 0;
    int cover_way_ = 0, cover_frames_ = 0; ///< 1 covers, -1 uncovers
    std::function<void()> covered_;
    Connection ticking_;
};

} // namespace tavrel
