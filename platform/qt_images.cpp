/*
 * Turns image files into RGBA pictures and pictures into PNG files, all in memory through Qt's
 * image classes. Neither way throws on bad data by itself: a refused file gives no picture, and a
 * failed encoding gives no bytes.
 */
#include "platform/qt_images.h"

#include <QBuffer>
#include <QImageReader>

namespace tavrel {

std::optional<Picture> QtImages::decode(ByteView file, int max_side) const {
    // Wraps the caller's bytes without a copy, so they must stay in place until the reader is
    // done.
    QByteArray bytes = QByteArray::fromRawData(reinterpret_cast<const char*>(file.data()),
                                               static_cast<qsizetype>(file.size()));
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer);
    reader.setAutoTransform(true); // photos may lie on their side
    const QByteArray format = reader.format();
    // Read from the header, so an image with a side over the limit is refused before its pixels
    // are decoded.
    const QSize size = reader.size();
    if ((format != "png" && format != "webp" && format != "jpeg") || size.isEmpty() ||
        size.width() > max_side || size.height() > max_side) {
        return std::nullopt;
    }
    const QImage image = reader.read();
    return image.isNull() ? std::nullopt : std::optional(picture_of(image));
}

Bytes QtImages::encode_png(const Picture& picture) const {
    const QImage image(reinterpret_cast<const uchar*>(picture.pixels.data()), picture.width,
                       picture.height, picture.width * 4, QImage::Format_RGBA8888);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    return image.save(&buffer, "PNG") ? Bytes(bytes.begin(), bytes.end()) : Bytes();
}

Picture picture_of(const QImage& image) {
    const QImage pixels = image.convertToFormat(QImage::Format_RGBA8888);
    Picture picture(pixels.width(), pixels.height());
    for (int y = 0; y < pixels.height(); ++y) {
        // The target counts in pixels, the length in bytes: in a picture 100 wide, row 2 starts at
        // pixel 200 and takes 400 bytes.
        std::memcpy(picture.pixels.data() + static_cast<std::size_t>(y) * picture.width,
                    pixels.constScanLine(y), static_cast<std::size_t>(picture.width) * 4);
    }
    return picture;
}

} // namespace tavrel
