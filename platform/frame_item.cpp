#include "platform/frame_item.h"

#include <QImage>
#include <QQuickWindow>
#include <QSGImageNode>
#include <QSGOpacityNode>
#include <QSGRectangleNode>
#include <QSGTexture>
#include <QSGTransformNode>

namespace tavrel {

namespace {

/// Whether nobody could tell one from the other: a picture may have been made anew and look the
/// same.
bool look_alike(const ScreenFrame& a, const ScreenFrame& b) {
    const auto alike = [](const Layer& layer, const Layer& other) {
        Layer same = layer;
        same.picture = other.picture;
        return same == other &&
               (layer.picture == other.picture ||
                (layer.picture && other.picture && *layer.picture == *other.picture));
    };
    return a.width == b.width && a.height == b.height && a.background == b.background &&
           std::ranges::equal(a.layers, b.layers, alike);
}

QColor color_of(Pixel pixel) {
    return QColor(pixel.r, pixel.g, pixel.b, pixel.a);
}

// A picture keeps its texture so many times as long as it was shown, and so many frames at most:
// what blinks stays, what a moving page leaves behind goes.
constexpr int KEPT_TIMES = 4;
constexpr int KEPT_FRAMES = 120;

/// The pictures on the graphics card, each kept with its texture while it is in use.
class Textures {
public:
    QSGTexture* texture_of(const SharedPicture& picture, QQuickWindow& window) {
        Entry& entry = entries_[picture.get()];
        if (!entry.texture) {
            entry.picture = picture;
            entry.texture.reset(upload(*picture, window));
        }
        entry.last_used = now_;
        ++entry.used;
        return entry.texture.get();
    }

    /// Drops what has not been shown for a while.
    void end_frame() {
        ++now_;
        std::erase_if(entries_, [this](const auto& row) {
            const Entry& entry = row.second;
            return now_ - entry.last_used >
                   std::min<std::int64_t>(entry.used * KEPT_TIMES, KEPT_FRAMES);
        });
    }

private:
    struct Entry {
        SharedPicture picture; // so that no other picture can take its address
        std::unique_ptr<QSGTexture> texture;
        std::int64_t last_used = 0, used = 0;
    };

    static QSGTexture* upload(const Picture& picture, QQuickWindow& window) {
        const bool opaque = std::all_of(picture.pixels.begin(), picture.pixels.end(),
                                        [](const Pixel& pixel) { return pixel.a == 255; });
        const QImage image(reinterpret_cast<const uchar*>(picture.pixels.data()), picture.width,
                           picture.height, picture.width * 4,
                           opaque ? QImage::Format_RGBX8888 : QImage::Format_RGBA8888);
        // Uploads may wait until the picture is drawn: by then the pixels could be gone.
        return window.createTextureFromImage(
            image.convertToFormat(opaque ? QImage::Format_RGB32
                                         : QImage::Format_ARGB32_Premultiplied),
            opaque ? QQuickWindow::TextureIsOpaque : QQuickWindow::TextureHasAlphaChannel);
    }

    std::unordered_map<const Picture*, Entry> entries_;
    std::int64_t now_ = 0;
};

/// One layer: an opacity over an image or, for a single pixel enlarged, over a plain rectangle.
class LayerNode : public QSGOpacityNode {
public:
    explicit LayerNode(QQuickWindow& window) : window_(window) {}

    void show(const Layer& layer, Textures& textures) {
        const Picture& picture = *layer.picture;
        const QRectF whole(layer.x, layer.y, picture.width * layer.scale,
                           picture.height * layer.scale);
        const RectF& clip = layer.clip;
        const QRectF seen =
            clip.empty() ? whole
                         : whole.intersected(QRectF(clip.x, clip.y, clip.width, clip.height));
        setOpacity(seen.isEmpty() ? 0 : std::clamp(layer.opacity, 0.0, 1.0));
        if (seen.isEmpty()) {
            keep(nullptr, nullptr); // its texture may go meanwhile
            return;
        }
        if (picture.pixels.size() == 1) {
            QSGRectangleNode* const node = rectangle_ ? rectangle_ : window_.createRectangleNode();
            node->setRect(seen);
            node->setColor(color_of(picture.pixels.front()));
            keep(node, nullptr);
            return;
        }
        QSGImageNode* const node = image_ ? image_ : window_.createImageNode();
        node->setTexture(textures.texture_of(layer.picture, window_));
        node->setFiltering(layer.smooth ? QSGTexture::Linear : QSGTexture::Nearest);
        node->setRect(seen);
        node->setSourceRect(QRectF((seen.x() - whole.x()) / layer.scale,
                                   (seen.y() - whole.y()) / layer.scale, seen.width() / layer.scale,
                                   seen.height() / layer.scale));
        keep(nullptr, node);
    }

private:
    /// Leaves one node below this. It must be finished: hanging in the tree it is looked at.
    void keep(QSGRectangleNode* rectangle, QSGImageNode* image) {
        if (rectangle_ != rectangle) {
            delete std::exchange(rectangle_, rectangle);
            if (rectangle) {
                appendChildNode(rectangle);
            }
        }
        if (image_ != image) {
            delete std::exchange(image_, image);
            if (image) {
                appendChildNode(image);
            }
        }
    }

    QQuickWindow& window_;
    QSGRectangleNode* rectangle_ = nullptr;
    QSGImageNode* image_ = nullptr;
};

/// The whole frame. It lives and dies with the graphics card's side of the window, and so do the
/// textures that it keeps.
class FrameNode : public QSGTransformNode {
public:
    explicit FrameNode(QQuickWindow& window)
        : window_(window), background_(window.createRectangleNode()) {
        appendChildNode(background_);
    }
    ~FrameNode() override {
        // Images first: they point at the textures.
        removeAllChildNodes();
        delete background_;
        for (LayerNode* layer : layers_) {
            delete layer;
        }
    }

    void show(const ScreenFrame& frame, const QRectF& area) {
        QMatrix4x4 matrix;
        matrix.translate(static_cast<float>(area.x()), static_cast<float>(area.y()));
        matrix.scale(static_cast<float>(area.width() / frame.width),
                     static_cast<float>(area.height() / frame.height));
        setMatrix(matrix);
        background_->setRect(0, 0, frame.width, frame.height);
        background_->setColor(color_of(frame.background));

        std::size_t used = 0;
        for (const Layer& layer : frame.layers) {
            if (!layer.picture || layer.picture->pixels.empty() || !(layer.scale > 0)) {
                continue;
            }
            if (used == layers_.size()) {
                layers_.push_back(new LayerNode(window_));
                appendChildNode(layers_.back());
            }
            layers_[used++]->show(layer, textures_);
        }
        while (layers_.size() > used) {
            delete layers_.back();
            layers_.pop_back();
        }
        textures_.end_frame();
    }

private:
    QQuickWindow& window_;
    Textures textures_;
    QSGRectangleNode* background_;
    std::vector<LayerNode*> layers_;
};

} // namespace

FrameItem::FrameItem(QQuickItem* parent) : QQuickItem(parent) {
    setFlag(ItemHasContents);
    setClip(true);
}

void FrameItem::show(ScreenFrame frame) {
    if (!look_alike(frame, frame_)) {
        frame_ = std::move(frame);
        changed_ = true;
        update();
    }
}

double FrameItem::pixel_ratio() const {
    return window() ? window()->effectiveDevicePixelRatio() : 1.0;
}

Size FrameItem::pixel_size() const {
    return {static_cast<int>(std::lround(width() * pixel_ratio())),
            static_cast<int>(std::lround(height() * pixel_ratio()))};
}

QRectF FrameItem::frame_area() const {
    const Size pixels = pixel_size();
    double scale =
        std::min(double(pixels.width) / frame_.width, double(pixels.height) / frame_.height);
    scale = scale >= 1 ? std::floor(scale) : scale;
    const double width = frame_.width * scale, height = frame_.height * scale;
    // On whole pixels, or every edge would blur.
    const double x = std::floor((pixels.width - width) / 2);
    const double y = std::floor((pixels.height - height) / 2);
    const double ratio = pixel_ratio();
    return {x / ratio, y / ratio, width / ratio, height / ratio};
}

PointF FrameItem::frame_point(QPointF point) const {
    if (frame_.width <= 0 || frame_.height <= 0 || width() <= 0 || height() <= 0) {
        return {};
    }
    const QRectF area = frame_area();
    return {(point.x() - area.x()) * frame_.width / area.width(),
            (point.y() - area.y()) * frame_.height / area.height()};
}

QSGNode* FrameItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
    changed_ = false;
    if (frame_.width <= 0 || frame_.height <= 0 || width() <= 0 || height() <= 0) {
        delete old;
        return nullptr;
    }
    auto* node = static_cast<FrameNode*>(old);
    if (!node) {
        node = new FrameNode(*window());
    }
    node->show(frame_, frame_area());
    return node;
}

} // namespace tavrel
