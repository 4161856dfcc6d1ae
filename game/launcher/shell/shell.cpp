/*
 * Holds what QML shows of a launcher screen's frame and steps its timed parts. Pages and view size
 * both lead to lay_out(), which signals only when the resulting layout differs. Each tick reaches
 * advance(), which moves the message, the art and the flash in that order; the flash comes last
 * because its callback can destroy the model. The art is not painted here: frame() hands out
 * layers that are already scaled and placed.
 */
#include "game/launcher/shell/shell.h"

#include <QTimer>
#include <QVariantMap>
#include <algorithm>

#include "game/launcher/kit/launcher_kit.h"

namespace tavrel {

namespace {
constexpr double COMPACT_WIDTH = 820;    // narrowest width of the wide layout
constexpr double NAMED_TABS_WIDTH = 620; // and of tabs with words
constexpr int USUAL_TABS = 4;            // as many fit in there
constexpr double FURTHER_TAB_WIDTH = 75;
} // namespace

ShellLayout ShellLayout::of(SizeF view, int pages) {
    const bool sideways = Gen2LauncherUI::phone_landscape(view);
    const bool wide = view.width >= COMPACT_WIDTH && !sideways;
    // Up to four pages need 620 points; six need 620 + 2 * 75 = 770.
    const double needed = NAMED_TABS_WIDTH + FURTHER_TAB_WIDTH * std::max(0, pages - USUAL_TABS);
    return {.compact = !wide,
            .names_tabs = pages > 1 && !sideways && view.width >= needed,
            .side_margin = wide ? 30.0 : 16.0,
            .top_margin = wide ? 14.0 : 8.0,
            .bottom_band = Gen2LauncherUI::bottom_band(view)};
}

ShellModel::ShellModel(LauncherKit* kit) : kit_(kit) {
    if (kit) {
        ticking_ = kit->ticked.connect([this](double seconds) { advance(seconds); });
        // Taking the flag clears it, so just one shell starts covered. From there step_cover()
        // uncovers it over the next ticks.
        if (std::exchange(kit->hand_over, false)) {
            cover_ = 1;
            cover_way_ = -1;
        }
    }
}

// Pages.

void ShellModel::add_page(const QString& name, const QString& label, const QString& glyph) {
    pages_.push_back({name, label, glyph});
    lay_out();
    Q_EMIT pagesChanged();
    // The first page added becomes the current one, after pagesChanged has made it known.
    if (current_.isEmpty()) {
        select(name);
    }
}

QVariantList ShellModel::pages() const {
    QVariantList list;
    for (const PageEntry& page : pages_) {
        list.push_back(
            QVariantMap{{"name", page.name}, {"label", page.label}, {"glyph", page.glyph}});
    }
    return list;
}

void ShellModel::select(const QString& name) {
    if (std::ranges::find(pages_, name, &PageEntry::name) == pages_.end()) {
        return;
    }
    const QString chosen = name; // it may be the current one's own text
    if (current_ != chosen) {
        current_ = chosen;
        Q_EMIT currentChanged();
    }
    Q_EMIT selected(chosen);
    page_selected(chosen);
}

void ShellModel::step_page(int step) {
    const auto count = static_cast<int>(pages_.size());
    const auto here = std::ranges::find(pages_, current_, &PageEntry::name);
    if (count > 1 && here != pages_.end()) {
        // The remainder lies between -(count - 1) and count - 1, so adding count keeps the index
        // from being negative. With three pages, one step back from the first gives 0 - 1 + 3 = 2,
        // the last.
        const int index = static_cast<int>(here - pages_.begin()) + step % count + count;
        select(pages_[static_cast<std::size_t>(index % count)].name);
    }
}

bool ShellModel::adds_back(const QStringList& actions) const {
    return pages_.size() > 1 && current_ != pages_.front().name && !actions.contains("cancel");
}

void ShellModel::set_view(double width, double height) {
    view_ = {width, height};
    lay_out();
}

void ShellModel::lay_out() {
    const ShellLayout layout = ShellLayout::of(view_, static_cast<int>(pages_.size()));
    if (layout != layout_) {
        layout_ = layout;
        Q_EMIT layoutChanged();
    }
}

// Art.

void ShellModel::set_backdrop_art(SharedPicture picture, bool game_screen) {
    if (picture == art_.picture) {
        return;
    }
    // If no picture is set, an earlier one may still be fading out in old_art_; it stays there,
    // and the new picture fades in over it.
    if (art_.picture) {
        old_art_ = art_;
    }
    art_ = {std::move(picture), !game_screen};
    // The pictures cross-fade only if an old one is there and some art is visible. Otherwise the
    // new one counts as complete at once, and art_share_ alone brings it in.
    change_ = old_art_.picture && art_share_ > 0 ? 0 : 1;
}

void ShellModel::update_backdrop_art(SharedPicture picture) {
    // The running fade and the smoothing stay as they are. While no art is set the picture is
    // ignored, so late moving art cannot bring a backdrop back.
    if (art_.picture && picture) {
        art_.picture = std::move(picture);
    }
}

void ShellModel::fade_art(double seconds) {
    // At 0.45 seconds for a full fade, a tick of 0.045 seconds moves both values by a tenth.
    const double step = seconds / ART_FADE;
    change_ = std::min(1.0, change_ + step);
    const double share = std::clamp(art_share_ + (art_.picture ? step : -step), 0.0, 1.0);
    if (share != art_share_) {
        art_share_ = share;
        Q_EMIT artChanged();
    }
    // The old picture is needed until the new one covers it fully, or, when fading to none, until
    // no art is visible.
    if (art_share_ == 0 || (art_.picture && change_ == 1)) {
        old_art_ = {};
    }
}

ScreenFrame ShellModel::frame(Size area) const {
    ScreenFrame frame{area.width, area.height};
    const auto add = [&](const Art& art, double opacity) {
        if (art.picture && art.picture->width > 0 && art.picture->height > 0) {
            // The larger ratio fills the area, and the overhang is split evenly. A 160x144 picture
            // in 800x600 gets max(5, 4.17) = 5, is 720 high and starts at y = -60.
            const double scale = std::max(static_cast<double>(area.width) / art.picture->width,
                                          static_cast<double>(area.height) / art.picture->height);
            frame.layers.push_back({.picture = art.picture,
                                    .x = (area.width - art.picture->width * scale) / 2,
                                    .y = (area.height - art.picture->height * scale) / 2,
                                    .scale = scale,
                                    .opacity = opacity,
                                    .smooth = art.smooth});
        }
    };
    // The old picture stays at full opacity underneath, so the theme's backdrop does not shine
    // through halfway.
    add(old_art_, 1);
    add(art_, old_art_.picture ? change_ : 1);
    return frame;
}

// The flash.

void ShellModel::flash(std::function<void()> covered, bool hand_over) {
    if (kit_) {
        kit_->hand_over = hand_over;
    }
    covered_ = std::move(covered);
    cover_way_ = 1;
    cover_frames_ = 0;
}

void ShellModel::step_cover() {
    if (cover_way_ == 0) {
        return;
    }
    // Each step lasts two ticks: covering goes 0.25, 0.5, 0.75, 1, and uncovering 0.75 down to 0.
    // The ninth tick ends it, when full cover has stood for two ticks.
    const int step = cover_frames_++ / FLASH_STEP_FRAMES;
    if (step < FLASH_STEPS) {
        const double share = (step + 1.0) / FLASH_STEPS;
        cover_ = cover_way_ > 0 ? share : 1 - share;
        Q_EMIT coverChanged();
        return;
    }
    cover_way_ = 0;
    cover_frames_ = 0;
    // Taken out of the member before the call, as the callback may destroy this shell or start
    // another flash.
    if (const auto covered = std::exchange(covered_, nullptr)) {
        covered();
    }
}

void ShellModel::advance(double seconds) {
    toast_.advance(seconds);
    fade_art(seconds);
    step_cover(); // may end this shell
}

void ShellModel::log_layers(const QString& place) {
    Q_EMIT layersWanted(place);
    // With this as its context, the timer does nothing once the shell is gone.
    QTimer::singleShot(1000, this, [this, place] { Q_EMIT layersWanted(place + " +1s"); });
}

} // namespace tavrel
