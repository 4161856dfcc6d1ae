#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "game/core/screen_frame.h"
#include "game/core/signal.h"
#include "game/render/host/view_cover.h"

namespace tavrel {

/// Shows the handheld's picture of 160 x 144 pixels in whatever area a window has to offer.
///
/// Framed, the picture is enlarged by the largest whole factor that fits, and centred. Expanded, a
/// larger buffer covers the whole area, and the picture lies in its middle on a whole tile. The map
/// has a buffer of its own, at a chosen zoom: what opens over it keeps the size that fits. For each
/// look of the display the owner begins, puts everything that shows into the layers, and takes the
/// frame:
///
///     host.begin(area, options.screen_fill);
///     host.display_map(map);
///     host.display(text_box.layer());
///     return host.frame();
///
/// From the bottom up: native, map, content, the surroundings, interface, cover, white. Nothing
/// is composed here: pictures that stay the same are shared with every frame.
class ScreenHost {
public:
    static constexpr int WIDTH = 160, HEIGHT = 144;
    static constexpr double MIN_SCALE = 0.25;
    static constexpr int BUFFER_STEP = 32;   ///< the buffer grows in steps of so many pixels
    static constexpr int ZOOM_OUT_STEPS = 2; ///< below one: the last of them gives MIN_SCALE
    static constexpr int SUBPIXEL_STEPS_MAX = 6;

    // The rules of fitting.

    /// The largest whole multiple of the picture that fits, at least 1.
    static int fit_factor(Size area);

    /// Window pixels for one of the buffer's, so many steps of zoom from a fit.
    static double scale_at(int fit, int step);
    static Size buffer_for(Size area, double scale);

    /// Where the picture lies in a buffer.
    static Point hardware_corner(Size view);

    /// How large a buffer is drawn, and where.
    struct Fit {
        double scale = 1;         ///< window pixels for one of the handheld's
        Size view{WIDTH, HEIGHT}; ///< of the buffer, in the handheld's pixels
        Point corner;             ///< of the buffer in the window

        Size drawn() const; ///< in the window's pixels
        bool operator==(const Fit&) const = default;
    };

    // What is shown. A layer without a picture is left out.

    /// Clears the layers and fits the area.
    void begin(Size area, bool expanded);

    /// Over the picture, at its own pixels.
    void display(Layer layer) { interface_.push_back(std::move(layer)); }

    /// The same, but seen whole where the window is filled: what reaches out of the picture is not
    /// cut off by an edge that nobody sees.
    void display_whole(Layer layer);

    /// Somebody who walks over the picture's edge: whole, and fading as he leaves.
    void display_passing(Layer layer);

    /// A picture that fills the screen and names the colour around it.
    void display_on(const Color& ground, const SharedPicture& picture);

    /// Below the surroundings: at the picture's pixels, or at those of the map's buffer.
    void display_content(Layer layer) { content_.push_back(std::move(layer)); }
    void display_map(Layer layer) { map_layers_.push_back(std::move(layer)); }

    /// At the window's own pixels, from the corner of the shown buffer. Below everything else.
    void display_native(Layer layer) { native_.push_back(std::move(layer)); }

    /// One colour behind everything that follows in the interface.
    void display_field(const Color& color);

    /// A moving picture that fills the screen. Around it each line goes on in the colour that most
    /// of it has, or else the line above: one colour for all would jump within a scene. It goes on
    /// in the shade, so that one sees behind what things come and go.
    void display_film(const SharedPicture& picture);
    static Pixel shaded(Pixel color);

    /// A picture for the surroundings. Refused unless it is as large as the buffer.
    bool display_backdrop(const SharedPicture& picture);

    ScreenFrame frame() const;

    // How it is shown.

    /// The map's steps from the fit, as they are wished: a smaller area may show fewer for a while.
    /// Without effect when framed.
    int zoom_step() const { return zoom_step_; }
    void set_zoom_step(int step);
    double step_zoom(int delta); ///< the map's scale afterwards; nothing changes when framed
    void reset_zoom() { set_zoom_step(0); }

    /// Whether layers may lie between the handheld's pixels.
    void set_subpixel(bool on);

    /// Whether the surroundings are painted. They take the colour of what fills the picture: of the
    /// topmost field or opaque full-size picture. Without one, what lies below stays in sight.
    void set_interface_masked(bool on) { interface_masked_ = on; }

    /// Covers everything with white.
    void set_white(bool on) { white_ = on; }

    // Where things are.

    bool expanded() const { return expanded_; }
    const Fit& map() const { return map_; }
    Size view_size() const { return page_.view; }      ///< of the buffer, in the handheld's pixels
    Size native_size() const { return page_.drawn(); } ///< of the shown buffer, in the window's
    Point interface_origin() const { return hardware_corner(page_.view); }

    /// The picture in the window's pixels, from the corner of the shown buffer.
    Rect screen_rect() const;

    /// How many places a layer of the map can take within one pixel of the handheld.
    int subpixel_steps() const { return subpixel_steps(map_); }

    Signal<Size> view_size_changed;
    Signal<Size> native_size_changed;

    // The cover under which the overworld changes its renderer. Runs in handheld frames.

    /// Closes, rebuilds in the dark and opens. While nobody looks it rebuilds at once.
    void play_view_cover(ViewCover::Rebuild rebuild);
    void advance_frame() { cover_.advance_frame(); }
    void settle_view_cover() { cover_.settle(); }
    bool view_cover_active() const { return cover_.active(); }

private:
    void fit();
    int clamped_step(int step) const; ///< as many as the area allows
    Fit fitted(double scale) const;
    int subpixel_steps(const Fit& fit) const;
    std::optional<Layer> placed(const Layer& layer, const Fit& fit, Point origin,
                                bool within_picture) const;
    void add_surroundings(std::vector<Layer>& layers) const;
    SharedPicture plain(Pixel color) const;
    const Layer* field_layer() const;
    std::ptrdiff_t covered_by_page() const;
    const std::vector<Pixel>& film_lines() const;
    std::optional<Pixel> field_color(const SharedPicture& picture) const;
    std::optional<Pixel> remember_field_color(const SharedPicture& picture,
                                              std::optional<Pixel> color) const;

    Size area_;
    bool expanded_ = false, subpixel_ = false, interface_masked_ = true, white_ = false;
    int zoom_step_ = 0;

    Fit map_, page_; ///< the map's buffer, and that of all others

    std::vector<Layer> native_, map_layers_, content_, interface_;
    std::vector<std::ptrdiff_t> whole_; ///< which of the interface's are seen whole
    SharedPicture backdrop_, film_;
    ViewCover cover_;

    // Kept so that a frame in which nothing has changed is equal to the one before: the last plain
    // colours, what the last pictures to fill the screen were found to be, and the lines of a
    // film's last one.
    mutable std::vector<SharedPicture> plain_;
    mutable std::vector<std::pair<SharedPicture, std::optional<Pixel>>> field_colors_;
    mutable std::pair<SharedPicture, std::vector<Pixel>> film_lines_;
};

} // namespace tavrel
