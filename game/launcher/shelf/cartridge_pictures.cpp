/*
 * Produces the shelf's images and avoids drawing them twice, through large pictures in memory and
 * faces on the disk. A call to picture() or bay() first drops what belongs to another width, then
 * goes through beside(), which returns the large picture or a smaller one made from it. On the
 * first request for a name kept_or() tries the disk, and what it has to draw waits in `unkept_`.
 * prepare() is meant to be called again and again: it does one piece of work at a time, drawing
 * first and writing once the size has settled.
 */
#include "game/launcher/shelf/cartridge_pictures.h"

#include <QPainter>
#include <algorithm>
#include <cmath>

#include "game/core/text.h"
#include "game/launcher/shelf/cartridge_shell.h"
#include "game/launcher/shelf/shelf_motion.h"

namespace tavrel {

namespace {

constexpr double OUTER_SHARE = 0.25; ///< of the opacity, at the outer edge of a neighbour

/// The picture as it looks one place away from the middle.
QImage faded(QImage image, const CartridgePictures::Look& look) {
    if (look.fade == Fade::NONE) {
        return image;
    }
    // Places are measured in the large picture, so fading has to come before beside() scales it
    // down.
    const int margin = CartridgePictures::box_of(look.width).x();
    std::vector<unsigned> shares;
    for (int x = 0; x < image.width(); ++x) {
        // Taken at the pixel's centre. The clamp gives the margins, where the shadow lies, the
        // share of the nearer edge of the box.
        const double across = std::clamp((x + 0.5 - margin) / look.width, 0.0, 1.0);
        // Shares run up to 256, not 255, so that full opacity survives the shift by 8 unchanged.
        // With a width of 100, the first column of the box under Fade::LEFT gets 0.25 + 0.75 *
        // 0.005, which becomes 65.
        shares.push_back(static_cast<unsigned>(std::lround(
            256 * CartridgePictures::share_at(across, look.fade == Fade::LEFT ? -1 : 1))));
    }
    constexpr QRgb EVERY_OTHER = 0x00ff00ff; // two channels at a time
    for (int y = 0; y < image.height(); ++y) {
        // Writing through scanLine() detaches the image from the one it was copied from, so the
        // large picture in memory stays unfaded. Premultiplied pixels let colour and alpha take
        // the same factor. A channel times its share is at most 255 * 256, which fits into the 16
        // bits it has before the next one.
        auto* pixel = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (const unsigned share : shares) {
            *pixel = (((*pixel & EVERY_OTHER) * share >> 8) & EVERY_OTHER) |
                     (((*pixel >> 8 & EVERY_OTHER) * share) & ~EVERY_OTHER);
            ++pixel;
        }
    }
    return image;
}

/// What a thing shadows when light comes from above and all around: its shape, blurred, a little
/// lower. Blurring is cheap on a small picture, and nobody sees how small it was.
QImage shadow_of(const QImage& framed) {
    constexpr int WIDTH = 56, REACH = 2;
    constexpr double DARKNESS = 0.34;
    QImage small = framed.scaledToWidth(WIDTH, Qt::SmoothTransformation)
                       .convertToFormat(QImage::Format_Alpha8);
    for (int pass = 0; pass < 2; ++pass) {
        // Each pass writes to a new image, as averages must not read pixels that are already
        // blurred.
        QImage blurred(small.size(), QImage::Format_Alpha8);
        for (int y = 0; y < small.height(); ++y) {
            for (int x = 0; x < small.width(); ++x) {
                // Near the border just the pixels that exist are counted, 9 instead of 25 in a
                // corner, so the shadow does not thin out there. Two passes spread it by 4 of 56
                // small pixels: for a cartridge 1000 wide, about 86 pixels against a margin of
                // 100.
                int sum = 0, count = 0;
                for (int v = std::max(0, y - REACH); v <= std::min(small.height() - 1, y + REACH);
                     ++v) {
                    for (int h = std::max(0, x - REACH);
                         h <= std::min(small.width() - 1, x + REACH); ++h) {
                        sum += small.constScanLine(v)[h];
                        ++count;
                    }
                }
                blurred.scanLine(y)[x] = static_cast<uchar>(sum / count);
            }
        }
        small = blurred;
    }
    for (int y = 0; y < small.height(); ++y) {
        for (int x = 0; x < small.width(); ++x) {
            small.scanLine(y)[x] = static_cast<uchar>(small.scanLine(y)[x] * DARKNESS);
        }
    }
    return small;
}

/// A cartridge's box in an empty picture that reaches beyond it.
struct Frame {
    explicit Frame(int width)
        : box(CartridgePictures::box_of(width)),
          image(CartridgePictures::image_size(width), QImage::Format_ARGB32_Premultiplied) {
        image.fill(Qt::transparent);
    }

    const QRect box;
    QImage image;
};

/// What an empty place's picture is kept as.
std::string bay_name(const std::string& game_id) {
    // Editions with the same shell share one empty place, in memory and on the disk.
    return CartridgeShell::of(game_id).wide ? "wide_bay" : "upright_bay";
}

std::string side_name(Fade fade) {
    return fade == Fade::LEFT ? "_left" : fade == Fade::RIGHT ? "_right" : "";
}

} // namespace

void CartridgePictures::fetch(const std::string& game_id, bool empty, Fade fade) {
    // The name has to be built just as beside() builds it, or the fetched face is never found.
    kept_.fetch((empty ? bay_name(game_id) : game_id) + side_name(fade));
}

QSize CartridgePictures::image_size(int width) {
    const QRect box = box_of(width);
    return box.size() + 2 * QSize(box.x(), box.y());
}

QRect CartridgePictures::box_of(int width) {
    // At a width of 200 the margin is 20 and the whole image 240 wide.
    const int margin = static_cast<int>(std::lround(0.1 * width));
    return {margin, margin, width, static_cast<int>(std::lround(width / ShelfMotion::ASPECT))};
}

void CartridgePictures::forget(const std::string& game_id) {
    pictures_.erase(game_id);
    for (const Fade fade : {Fade::NONE, Fade::LEFT, Fade::RIGHT}) {
        // Without this the new picture would be drawn but not looked for or kept. A face made from
        // another art file is turned down by its stamp in `drawn_as`.
        asked_.erase(game_id + side_name(fade));
    }
}

double CartridgePictures::share_at(double across, double slot) {
    // The distance from the outer edge, which is the left one for a negative slot. At that edge
    // 0.25 is left at slot -1, 0.625 at -0.5 and everything at 0.
    const double inward = slot < 0 ? across : 1 - across;
    const double left = OUTER_SHARE + (1 - OUTER_SHARE) * inward;
    return 1 - std::min(std::abs(slot), 1.0) * (1 - left);
}

/// Pictures of a former start need not be drawn. What looks different later was lit by the pointer.
QImage CartridgePictures::kept_or(const std::string& name, const std::string& drawn_as,
                                  const std::function<QImage()>& draw) {
    // Just the first request since the name was last cleared goes to the disk. Later ones are
    // drawn and returned without being queued for writing.
    if (!asked_.insert(name).second) {
        return draw();
    }
    QImage image = kept_.read(name, drawn_as);
    if (image.isNull()) {
        image = draw();
        unkept_[name] = {drawn_as, image};
    }
    return image;
}

QImage CartridgePictures::draw(const std::string& game_id) const {
    Frame frame(width_);
    QPainter painter(&frame.image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawImage(frame.box.topLeft(), face(game_id));
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
    // The shadow is made from the face alone, before anything else is in the frame, and goes
    // beneath it through DestinationOver. It is stretched back to the frame's size and lowered by
    // a quarter of the margin, 5 pixels at a width of 200.
    painter.drawImage(QRectF(frame.image.rect()).translated(0, frame.box.y() * 0.25),
                      shadow_of(frame.image.copy()));
    painter.end();
    return frame.image;
}

// The keys of `pictures_`, `asked_` and `unkept_` do not contain the width, so they have to be
// emptied together when it changes.
void CartridgePictures::use_width(int width) {
    if (width != width_) {
        width_ = width;
        pictures_.clear();
        bays_.clear();
        unkept_.clear();
        asked_.clear();
        calm_ = 0;
    }
}

QImage CartridgePictures::face(const std::string& game_id) const {
    const QImage own = art_.texture_for(game_id);
    if (own.isNull()) {
        return cartridge_picture(game_id, width_);
    }
    QImage box(box_of(width_).size(), QImage::Format_ARGB32_Premultiplied);
    box.fill(Qt::transparent);
    // A very flat or narrow picture can round to nothing: 1000 by 1 in a box 200 wide would get no
    // height. At least one pixel is kept.
    const QSize size = own.size().scaled(box.size(), Qt::KeepAspectRatio).expandedTo({1, 1});
    const QImage fitted = size.width() < own.width()
                              ? shrunk(own, size)
                              : own.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    QPainter(&box).drawImage((box.width() - size.width()) / 2, (box.height() - size.height()) / 2,
                             fitted);
    return box;
}

QImage CartridgePictures::picture(const std::string& game_id, const Look& look) {
    use_width(look.width);
    // The stamp changes with the art file, so a face kept from an older file no longer matches.
    const std::string drawn_as =
        std::to_string(look.width) + "/" + KeptFaces::stamp_of(art_.path_for(game_id));
    return beside(game_id, drawn_as, look, [&] {
        QImage& whole = pictures_[game_id];
        if (whole.isNull() && look.width > 0) {
            whole = kept_or(game_id, drawn_as, [&] { return draw(game_id); });
        }
        return faded(whole, look);
    });
}

QImage CartridgePictures::bay(const std::string& game_id, const Look& look, const BayColors& colors,
                              double point) {
    use_width(look.width);
    const std::string shape = bay_name(game_id);
    const std::string drawn_as = format_text("%d/%g/%08x/%08x", look.width, point,
                                             colors.fill.rgba(), colors.outline.rgba());
    return beside(shape, drawn_as, look, [&] {
        // Fill, outline and point can change while the width stays, so they are part of the key.
        QImage& bay = bays_[drawn_as + shape];
        if (bay.isNull() && look.width > 0) {
            bay = kept_or(shape, drawn_as, [&] {
                Frame frame(look.width);
                QPainter painter(&frame.image);
                paint_cartridge_bay(painter, game_id, frame.box, colors, point);
                painter.end();
                return frame.image;
            });
        }
        return faded(bay, look);
    });
}

/// One that rests beside the middle has a picture of its own size, made from the large one.
QImage CartridgePictures::beside(const std::string& name, const std::string& drawn_as,
                                 const Look& look, const std::function<QImage()>& large) {
    // The large picture is faded anew at every call. A smaller one is not held in memory here, so
    // a second request for it scales the large one again.
    if (look.shown == look.width) {
        return large();
    }
    return kept_or(name + side_name(look.fade), drawn_as + "/" + std::to_string(look.shown), [&] {
        return large().scaled(image_size(look.shown), Qt::IgnoreAspectRatio,
                              Qt::SmoothTransformation);
    });
}

void CartridgePictures::prepare(const std::vector<std::string>& game_ids) {
    constexpr int SETTLED = 60; // a window that is being resized has passing sizes
    if (width_ <= 0) {
        return;
    }
    for (const std::string& id : game_ids) {
        if (pictures_[id].isNull()) {
            picture(id, {width_, width_});
            // One drawing per call at most, to keep a single frame short.
            return;
        }
    }
    // Counts calls that found nothing left to draw, so writing begins with the 61st. If write() is
    // still busy the entry stays and is tried again at the next call.
    if (++calm_ > SETTLED && !unkept_.empty()) {
        const auto drawn = unkept_.begin();
        if (kept_.write(drawn->first, drawn->second.drawn_as, drawn->second.image)) {
            unkept_.erase(drawn);
        }
    }
}

} // namespace tavrel
