/*
 * Collects layers in the handheld's pixels and turns them into layers placed in the window.
 * begin() comes first in a frame: it empties the lists and fits anew if the area or the expansion
 * has changed. The display methods then add layers, and frame() puts them together from the back:
 * native, map, content, surroundings, interface, cover, white. Two fits are kept, one for the page
 * at a whole scale and one for the map, which follows the zoom while expanded. Colours found for
 * the surroundings are kept from frame to frame.
 */
#include "game/render/host/screen_host.h"

#include <algorithm>
#include <cmath>

#include "game/core/handheld.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr std::size_t KEPT = 8, KEPT_COLORS = 32;
constexpr RectF PICTURE = {0, 0, ScreenHost::WIDTH, ScreenHost::HEIGHT};

int floor_div(int value, int by) {
    // Plain division rounds towards zero; this rounds down, so -5 by 2 is -3. Margins turn
    // negative when the picture is larger than the area.
    return value >= 0 ? value / by : -((by - 1 - value) / by);
}

} // namespace

int ScreenHost::fit_factor(Size area) {
    // An area smaller than the picture still gets 1, and the picture then hangs over its borders.
    return std::max(1, std::min(area.width / WIDTH, area.height / HEIGHT));
}

double ScreenHost::scale_at(int fit, int step) {
    // Whole scales down to 1, then halves: a fit of 3 gives 1 at step -2, 0.5 at -3 and 0.25 at
    // -4, unless MIN_SCALE is larger.
    const int raw = std::max(fit, 1) + step;
    return raw >= 1 ? raw : std::max(std::pow(0.5, 1 - raw), MIN_SCALE);
}

Size ScreenHost::buffer_for(Size area, double scale) {
    const auto side = [scale](int pixels, int least) {
        // Rounded up twice, to whole pixels and then to whole steps beyond the picture's own side,
        // so the buffer covers the area and is not smaller than the picture.
        const int wanted = static_cast<int>(std::ceil(pixels / std::max(scale, MIN_SCALE)));
        const int excess = std::max(wanted - least, 0);
        return least + (excess + BUFFER_STEP - 1) / BUFFER_STEP * BUFFER_STEP;
    };
    return {side(area.width, WIDTH), side(area.height, HEIGHT)};
}

Point ScreenHost::hardware_corner(Size view) {
    // Half the margin, rounded down to whole tiles: 40 spare pixels put the picture at 16 rather
    // than 20, on the grid of tiles.
    return {floor_div(view.width - WIDTH, 2 * TILE) * TILE,
            floor_div(view.height - HEIGHT, 2 * TILE) * TILE};
}

void ScreenHost::begin(Size area, bool expanded) {
    native_.clear();
    map_layers_.clear();
    content_.clear();
    interface_.clear();
    whole_.clear();
    // Both hold for one frame, so a screen has to name them again after each begin().
    backdrop_ = film_ = nullptr;
    if (area != area_ || expanded != expanded_) {
        area_ = area;
        expanded_ = expanded;
        fit();
    }
}

void ScreenHost::fit() {
    if (area_ == Size()) {
        return; // a zoom that was stored waits for the first area
    }
    // Taken before the fits are replaced. The two notices below go out after both are set, so
    // whoever they reach can read the new sizes.
    const Size old_view = map_.view, old_native = native_size();
    const int fit = fit_factor(area_);
    page_ = fitted(fit);
    // Unless expanded, the map shares the page's fit and the zoom step has no effect.
    map_ = expanded_ ? fitted(scale_at(fit, clamped_step(zoom_step_))) : page_;
    if (map_.view != old_view) {
        view_size_changed(map_.view);
    }
    if (native_size() != old_native) {
        native_size_changed(native_size());
    }
}

int ScreenHost::clamped_step(int step) const {
    const int fit = fit_factor(area_);
    // The scale ranges from ZOOM_OUT_STEPS halvings below 1 up to twice the fit. With a fit of 3
    // the highest step is 3, a scale of 6.
    return std::clamp(step, 1 - fit - ZOOM_OUT_STEPS, fit);
}

ScreenHost::Fit ScreenHost::fitted(double scale) const {
    Fit fit{.scale = scale};
    if (expanded_) {
        fit.view = buffer_for(area_, scale);
    }
    const Size drawn = fit.drawn();
    // Centred; a drawing larger than the area gets a negative corner and is cut on both sides.
    fit.corner = {floor_div(area_.width - drawn.width, 2),
                  floor_div(area_.height - drawn.height, 2)};
    return fit;
}

void ScreenHost::set_zoom_step(int step) {
    if (step != zoom_step_) {
        // Stored without clamping, so a step too far for this area can still count in a larger
        // one.
        zoom_step_ = step;
        fit();
    }
}

double ScreenHost::step_zoom(int delta) {
    // Counts from the step in effect, not the stored one; otherwise a stored step beyond the range
    // would swallow the first presses.
    const int shown = clamped_step(zoom_step_), next = clamped_step(shown + delta);
    if (expanded_ && next != shown) {
        set_zoom_step(next);
    }
    return map_.scale;
}

void ScreenHost::set_subpixel(bool on) {
    subpixel_ = on;
}

Size ScreenHost::Fit::drawn() const {
    return {static_cast<int>(std::lround(view.width * scale)),
            static_cast<int>(std::lround(view.height * scale))};
}

Rect ScreenHost::screen_rect() const {
    const auto scaled = [this](int pixels) {
        return static_cast<int>(std::lround(pixels * page_.scale));
    };
    // Measured from the page's corner, which is not added here.
    const Point origin = interface_origin();
    return {scaled(origin.x), scaled(origin.y), scaled(WIDTH), scaled(HEIGHT)};
}

int ScreenHost::subpixel_steps(const Fit& fit) const {
    if (!subpixel_ || fit.scale < 1) {
        return 1;
    }
    const int whole = static_cast<int>(fit.scale);
    // A step has to be a whole number of window pixels: at a scale of 6, a limit of 4 would give 3
    // steps of two pixels.
    for (int steps = std::min(whole, SUBPIXEL_STEPS_MAX); steps > 1; --steps) {
        if (whole % steps == 0) {
            return steps;
        }
    }
    return whole;
}

void ScreenHost::display_whole(Layer layer) {
    // The size before adding is the index the layer will have. Indexes therefore rise, which the
    // binary search in frame() relies on.
    whole_.push_back(std::ssize(interface_));
    display(std::move(layer));
}

void ScreenHost::display_passing(Layer layer) {
    const RectF all = layer.seen();
    if (expanded_ && !all.empty()) { // gone before he stands still out there
        // Fully opaque while at least half its width is inside the picture; with a quarter inside,
        // the opacity is halved.
        layer.opacity *= std::min(2 * overlap(all, PICTURE).width / all.width, 1.0);
    }
    display_whole(std::move(layer));
}

void ScreenHost::display_on(const Color& ground, const SharedPicture& picture) {
    // An entry found earlier must go first, or the lookup would meet it before the ground given
    // here.
    std::erase_if(field_colors_, [&](const auto& entry) { return entry.first == picture; });
    remember_field_color(picture, pixel_of(ground));
    display({picture});
}

void ScreenHost::display_field(const Color& color) {
    display(Layer::solid(plain(pixel_of(color)), PICTURE));
}

/// A picture of one pixel.
SharedPicture ScreenHost::plain(Pixel color) const {
    const auto known = std::ranges::find_if(
        plain_, [color](const SharedPicture& picture) { return picture->pixels.front() == color; });
    if (known != plain_.end()) {
        return *known;
    }
    // The oldest goes when the list is full. Layers that use it hold a share of their own.
    if (plain_.size() == KEPT_COLORS) {
        plain_.erase(plain_.begin());
    }
    return plain_.emplace_back(share(Picture(1, 1, color)));
}

void ScreenHost::display_film(const SharedPicture& picture) {
    // Remembered so that add_surroundings() can continue this picture line by line instead of in
    // one colour.
    film_ = picture;
    display({picture});
}

bool ScreenHost::display_backdrop(const SharedPicture& picture) {
    // A backdrop has to match the page's view exactly; on false none is set, and the surroundings
    // follow the field's colour instead.
    backdrop_ = picture && picture->size() == page_.view ? picture : nullptr;
    return backdrop_ != nullptr;
}

void ScreenHost::play_view_cover(ViewCover::Rebuild rebuild) {
    cover_.play(std::move(rebuild));
    if (area_ == Size()) {
        cover_.settle();
    }
}

/// A layer in the window: from the buffer's pixels, seen from `origin`, to the window's. None if
/// nothing of it is left.
std::optional<Layer> ScreenHost::placed(const Layer& layer, const Fit& fit, Point origin,
                                        bool within_picture) const {
    if (!layer.picture || layer.picture->pixels.empty()) {
        return std::nullopt;
    }
    RectF seen = layer.seen();
    bool clipped = !layer.clip.empty();
    // A layer that reaches out of the picture needs a clip even if it came without one.
    if (within_picture) {
        const RectF inside = overlap(seen, PICTURE);
        clipped = clipped || inside != seen;
        seen = inside;
    }
    if (seen.empty()) {
        return std::nullopt;
    }
    // To the nearest place that the handheld's pixel has, each half way up. Tiles of one map lie
    // equally far apart, so a hair must not send two of them different ways.
    const int steps = subpixel_steps(fit);
    // With 2 steps a place of 3.3 becomes 3.5.
    const auto along = [&](double place, int from, int corner) {
        constexpr double HAIR = 1.0 / 1024;
        return corner + (from + std::floor(place * steps + 0.5 + HAIR) / steps) * fit.scale;
    };
    Layer shown = layer;
    const Point corner = fit.corner;
    shown.x = along(layer.x, origin.x, corner.x);
    shown.y = along(layer.y, origin.y, corner.y);
    shown.scale = layer.scale * fit.scale;
    // Below a scale of 1 several pixels share one of the window's, so they are blended.
    shown.smooth = layer.smooth || fit.scale < 1;
    shown.clip = {};
    if (clipped) {
        shown.clip.x = along(seen.x, origin.x, corner.x);
        shown.clip.y = along(seen.y, origin.y, corner.y);
        // The far edge is rounded by itself and the width taken from the difference, so clips that
        // touch in the buffer still touch in the window.
        shown.clip.width = along(seen.x + seen.width, origin.x, corner.x) - shown.clip.x;
        shown.clip.height = along(seen.y + seen.height, origin.y, corner.y) - shown.clip.y;
        if (shown.clip.empty()) {
            return std::nullopt;
        }
    }
    return shown;
}

ScreenFrame ScreenHost::frame() const {
    ScreenFrame frame{area_.width, area_.height, pixel_of(BLACK), {}};
    const auto add = [&](const Layer& layer, const Fit& fit, Point origin, bool within_picture) {
        if (std::optional<Layer> shown = placed(layer, fit, origin, within_picture)) {
            frame.layers.push_back(std::move(*shown));
        }
    };
    // These are in window pixels already and are moved without scaling. The clip moves along; an
    // empty one stays empty.
    for (Layer layer : native_) {
        if (!layer.picture) {
            continue;
        }
        layer.x += page_.corner.x;
        layer.y += page_.corner.y;
        layer.clip.x += page_.corner.x;
        layer.clip.y += page_.corner.y;
        frame.layers.push_back(std::move(layer));
    }
    for (const Layer& layer : map_layers_) {
        // Map layers count from the buffer's corner and may fill the whole view.
        add(layer, map_, {}, false);
    }
    for (const Layer& layer : content_) {
        add(layer, page_, interface_origin(), true);
    }
    // Drawn after the map and content, to hide what they show beside the picture, and before the
    // interface, whose whole layers may reach out over it.
    if (interface_masked_) {
        add_surroundings(frame.layers);
    }
    // Without expansion the count is the full size, so every interface layer is cut to the
    // picture. Expanded, this applies to the layers below a page and to those not listed as whole.
    const std::ptrdiff_t covered = expanded_ ? covered_by_page() : std::ssize(interface_);
    for (std::ptrdiff_t i = 0; i < std::ssize(interface_); ++i) {
        const bool whole = i >= covered && std::ranges::binary_search(whole_, i);
        add(interface_[static_cast<std::size_t>(i)], page_, interface_origin(), !whole);
    }
    cover_.add_layers(frame.layers, area_);
    // Lies over everything, the cover included.
    if (white_) {
        const Size drawn = native_size();
        const Point corner = page_.corner;
        frame.layers.push_back(Layer::solid(
            plain(pixel_of(WHITE)),
            {double(corner.x), double(corner.y), double(drawn.width), double(drawn.height)}));
    }
    return frame;
}

void ScreenHost::add_surroundings(std::vector<Layer>& layers) const {
    if (page_.view == Size{WIDTH, HEIGHT}) {
        return;
    }
    const double width = page_.view.width, height = page_.view.height;
    const Point at = interface_origin();
    const auto add = [&](const Layer& layer) {
        if (std::optional<Layer> shown = placed(layer, page_, {}, false)) {
            layers.push_back(std::move(*shown));
        }
    };
    // A backdrop takes precedence, so no field is searched for when there is one.
    const Layer* const field = backdrop_ ? nullptr : field_layer();
    if (field && field->picture == film_) {
        const std::vector<Pixel>& lines = film_lines();
        for (int first = 0, next = 1; first < HEIGHT; first = next++) {
            while (next < HEIGHT && lines[next] == lines[first]) {
                ++next;
            }
            const double top = first == 0 ? 0 : at.y + first;
            const double bottom = next == HEIGHT ? height : at.y + next;
            add(Layer::solid(plain(shaded(lines[first])), {0, top, width, bottom - top}));
        }
        return;
    }
    if (!backdrop_ && !field) {
        return;
    }
    const double left = at.x, right = at.x + WIDTH, top = at.y, bottom = at.y + HEIGHT;
    // Top and bottom take the full width and the sides just the picture's height, so no two bands
    // overlap.
    for (const RectF& band :
         {RectF{0, 0, width, top}, RectF{0, bottom, width, height - bottom},
          RectF{0, top, left, bottom - top}, RectF{right, top, width - right, bottom - top}}) {
        if (band.empty()) {
            continue;
        }
        // The backdrop is as large as the view, so the clip alone picks the part that belongs to
        // the band.
        Layer layer{backdrop_};
        layer.clip = band;
        add(backdrop_ ? layer : Layer::solid(plain(*field_color(field->picture)), band));
    }
}

/// The topmost one that fills the picture and can be seen through nowhere.
const Layer* ScreenHost::field_layer() const {
    // The interface lies over the content, and within a list the last layer is topmost, hence the
    // search from the back. Pictures without a field colour are passed over.
    for (const std::vector<Layer>* layers : {&interface_, &content_}) {
        for (auto layer = layers->rbegin(); layer != layers->rend(); ++layer) {
            if (layer->picture && layer->opacity >= 1 && layer->seen() == PICTURE &&
                field_color(layer->picture)) {
                return &*layer;
            }
        }
    }
    return nullptr;
}

/// How many layers of the interface lie below a page that fills the picture: nothing of them is
/// seen beside it either.
std::ptrdiff_t ScreenHost::covered_by_page() const {
    // Compared by address: no page, or one among the content, is not found in the interface and
    // gives 0.
    const Layer* const page = whole_.empty() ? nullptr : field_layer();
    const auto place =
        std::ranges::find(interface_, page, [](const Layer& layer) { return &layer; });
    return place == interface_.end() ? 0 : place - interface_.begin();
}

/// A shade darker; black has none, and is seen before a dark grey.
Pixel ScreenHost::shaded(Pixel color) {
    constexpr int DARK_GREY = 24;
    // A channel of 120 becomes 100. If even the brightest is below 24, all three become 24, since
    // a darker shade could hardly be told apart.
    const bool black = std::max({color.r, color.g, color.b}) < DARK_GREY;
    const auto shade = [black](int channel) {
        return static_cast<std::uint8_t>(black ? DARK_GREY : channel * 5 / 6);
    };
    return {shade(color.r), shade(color.g), shade(color.b), color.a};
}

const std::vector<Pixel>& ScreenHost::film_lines() const {
    auto& [film, lines] = film_lines_;
    // Worked out once a film and kept until another is shown. The film needs a field colour, which
    // field_layer() has checked before this is called.
    if (film != film_) {
        film = film_;
        lines.clear();
        Pixel color = *field_color(film);
        for (int line = 0; line < HEIGHT; ++line) {
            // A line without a colour of its own takes that of the line above, and the first one
            // the picture's field colour.
            color = Gen2PicImage::line_color(*film, line).value_or(color);
            lines.push_back(color);
        }
    }
    return lines;
}

std::optional<Pixel> ScreenHost::field_color(const SharedPicture& picture) const {
    const auto known =
        std::ranges::find(field_colors_, picture, [](const auto& entry) { return entry.first; });
    // Having no colour is remembered as well, so such a picture is not examined again while its
    // entry is kept.
    return known != field_colors_.end()
               ? known->second
               : remember_field_color(picture, Gen2PicImage::field_color(*picture));
}

std::optional<Pixel> ScreenHost::remember_field_color(const SharedPicture& picture,
                                                      std::optional<Pixel> color) const {
    // The oldest entry makes room. Callers must have made sure that the picture is not listed yet,
    // as this does not look for duplicates.
    if (field_colors_.size() == KEPT) {
        field_colors_.erase(field_colors_.begin());
    }
    return field_colors_.emplace_back(picture, color).second;
}

} // namespace tavrel
