/*
 * Draws pictures for the image addresses that pages use and keeps them. The engine asks a provider
 * by the part of the address after its name; Pictures looks that up, and on a miss splits it at
 * the slashes and hands the words to the drawing function it was made with. Three such functions
 * are registered: for glyphs, for shadows and for backdrops.
 */
#include "game/launcher/look/pictures.h"

#include <QHash>
#include <QPainter>
#include <QQmlEngine>
#include <QQuickImageProvider>
#include <cmath>

#include "game/launcher/look/icon.h"
#include "game/launcher/look/theme.h"

namespace tavrel {

namespace {

/// Makes pictures by their name, each once.
class Pictures : public QQuickImageProvider {
public:
    using Draw = std::function<QImage(const QStringList& words)>;

    explicit Pictures(Draw draw) : QQuickImageProvider(Image), draw_(std::move(draw)) {}

    // The whole name is the key, so another size or colour is another picture. Entries stay as
    // long as the provider does, and the size the page requests is ignored: it has to be part of
    // the name.
    QImage requestImage(const QString& name, QSize* size, const QSize&) override {
        auto picture = drawn_.find(name);
        if (picture == drawn_.end()) {
            const QImage image = draw_(name.split('/'));
            if (image.isNull()) {
                return image; // asked again, and told again, next time
            }
            picture = drawn_.insert(name, image);
        }
        *size = picture->size();
        return *picture;
    }

private:
    Draw draw_;
    QHash<QString, QImage> drawn_;
};

/// A box with nothing in its middle but one pixel to stretch, and all around it a shade that fades
/// out over `spread`.
QImage shadow(int radius, int spread, const QColor& colour) {
    // With a radius of 10 and a spread of 20, corner is 30 and side 61: two borders of 30 and the
    // one pixel between them.
    const int corner = radius + spread, side = 2 * corner + 1;
    QImage image(side, side, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // The distance to the rounded box, for a point of its upper left corner.
            const double dx = std::max(0, corner - std::min(x, side - 1 - x));
            const double dy = std::max(0, corner - std::min(y, side - 1 - y));
            // 0 at the box's edge and 1 where the shade ends. In the example of 61 pixels, the
            // middle of the left edge has dx 30 and dy 0, so (30 - 10) / 20 = 1 and no shade. The
            // max() avoids dividing by a spread of 0.
            const double out = (std::hypot(dx, dy) - radius) / std::max(spread, 1);
            // The power makes the shade fall faster near the box: half way out about 0.22 is left,
            // not 0.5.
            const double share = std::pow(1 - std::clamp(out, 0.0, 1.0), 2.2);
            // setPixel stores the value as it is, so it must already be premultiplied, as the
            // format says.
            image.setPixel(
                x, y,
                qPremultiply(qRgba(colour.red(), colour.green(), colour.blue(),
                                   static_cast<int>(std::lround(colour.alpha() * share)))));
        }
    }
    return image;
}

/// It is there in full half way.
QImage backdrop_fade(const QString& mode, int from, int to) {
    // Keeps at least one percent between the two, because backdrop_texture divides by their
    // distance: 80 and 80 become 80 and 81, 100 and 100 become 99 and 100.
    const int top = std::clamp(std::min(from, to), 0, 99);
    const int bottom = std::clamp(std::max(from, to), top + 1, 100);
    QImage image = Gen2LauncherTheme(mode).backdrop_texture(top / 100.0, bottom / 100.0);
    // Begins at the top edge to fade in and at the bottom edge to fade out. Past the middle the
    // gradient keeps its last colour, so the other half stays whole.
    QLinearGradient fade(0, from < to ? 0 : image.height(), 0, image.height() / 2.0);
    fade.setColorAt(0, Qt::transparent);
    fade.setColorAt(0.6, QColor(0, 0, 0, 220));
    fade.setColorAt(1, Qt::black);
    QPainter painter(&image);
    // Keeps the backdrop's colours and multiplies them by the fade's alpha; the black itself is
    // never seen.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    painter.fillRect(image.rect(), fade);
    return image;
}

} // namespace

// The engine owns the providers. The one for glyphs holds `log` by reference, so the log must
// outlive the engine.
void add_launcher_pictures(QQmlEngine& engine, Log& log) {
    engine.addImageProvider("glyph", new Pictures([&log](const QStringList& words) {
                                // A side that is no number becomes 0, which raster refuses with a
                                // warning. Colours come without "#", since that would begin a
                                // fragment in an address.
                                return words.size() == 3
                                           ? VellLauncherIcon::raster(words[0], words[1].toInt(),
                                                                      QColor("#" + words[2]), log)
                                           : QImage();
                            }));
    engine.addImageProvider("shadow", new Pictures([](const QStringList& words) {
                                // The limits keep a shadow to 401 pixels a side at most.
                                return words.size() == 3
                                           ? shadow(std::clamp(words[0].toInt(), 0, 100),
                                                    std::clamp(words[1].toInt(), 0, 100),
                                                    QColor("#" + words[2]))
                                           : QImage();
                            }));
    engine.addImageProvider(
        "backdrop", new Pictures([](const QStringList& words) {
            // split() gives at least one word, even for an empty name, so words[0] is there.
            return words.size() == 3 ? backdrop_fade(words[0], words[1].toInt(), words[2].toInt())
                                     : Gen2LauncherTheme(words[0]).backdrop_texture();
        }));
}

} // namespace tavrel
