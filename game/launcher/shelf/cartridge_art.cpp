/*
 * Checks, shrinks and stores pictures as PNG files named after their game, and reads them back for
 * display. adopt() goes from cheap checks to costly ones and touches the stored file only after
 * the last of them. texture_for() decodes through the same decode() and remembers images by the
 * digest of the file's bytes, so a replaced file gets a new entry without adopt() or revert()
 * having to clear the old one. shrunk() resamples columns first and rows second, with weights from
 * reaches().
 */
#include "game/launcher/shelf/cartridge_art.h"

#include <QBuffer>
#include <QImageReader>

#include "game/core/files/digest.h"
#include "game/core/files/files.h"

namespace tavrel {

namespace {

constexpr std::string_view JPEG = "jpeg";

struct Format {
    std::string_view signature, decoder;
};
// The decoder names are handed to Qt as C strings, so they have to stay literals that end in a
// null. RIFF also opens files that hold no picture; there the decoder finds nothing to read.
constexpr Format FORMATS[] = {
    {"\x89PNG\r\n\x1a\n", "png"},
    {"RIFF", "webp"},
    {"\xff\xd8\xff", JPEG},
};

struct Decoded {
    QImage image;
    bool too_large = false;
};

/// Qt refuses large pictures by a limit for the whole process. Here the size has been looked at.
class NoAllocationLimit {
public:
    // Zero lifts the limit. By then limit_ holds the earlier one, because members are initialised
    // before this body runs.
    NoAllocationLimit() { QImageReader::setAllocationLimit(0); }
    ~NoAllocationLimit() { QImageReader::setAllocationLimit(limit_); }

private:
    int limit_ = QImageReader::allocationLimit();
};

/// What a JPEG is made of, up to the end of its picture. Phones put a film behind that.
struct JpegCourse {
    /// It may go over its picture again and again, with next to no bytes for each time.
    std::int64_t scans = 0;
    bool ends = false; ///< false: the rest of the picture is missing
};

// Goes from marker to marker without decoding. A 0xFF within picture data is followed by a zero or
// a restart marker, and both are passed over, so a scan's data need no length to get through.
JpegCourse course_of(std::string_view jpeg) {
    constexpr int SEGMENTS = 0xC0, RESTART = 0xD0, START = 0xD8, END = 0xD9, SCAN = 0xDA;
    JpegCourse course;
    for (std::size_t at = 0; !course.ends; ++at) {
        // Several 0xFF may stand before a marker, and the inner and outer search skip them
        // together. A search that starts behind the last byte finds nothing either, which leaves
        // `ends` false.
        at = jpeg.find_first_not_of('\xff', jpeg.find('\xff', at));
        if (at == std::string_view::npos) {
            break;
        }
        const int marker = static_cast<unsigned char>(jpeg[at]);
        if (marker < SEGMENTS || (marker >= RESTART && marker <= START)) {
            continue; // data go on behind it
        }
        course.ends = marker == END;
        course.scans += marker == SCAN;
        // The length counts its own two bytes, so this lands on the segment's last byte and the
        // loop steps off it: marker at 3, length 16, last byte at 19, next search at 20. Skipping
        // the contents matters, as a preview picture inside a segment brings an end marker of its
        // own.
        if (!course.ends && at + 2 < jpeg.size()) {
            at += static_cast<std::size_t>(static_cast<unsigned char>(jpeg[at + 1]) << 8 |
                                           static_cast<unsigned char>(jpeg[at + 2]));
        }
    }
    return course;
}

/// The first bytes choose the decoder, whatever the file is called.
Decoded decode(const Bytes& bytes) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    const auto* format = std::ranges::find_if(
        FORMATS, [&](const Format& row) { return text.starts_with(row.signature); });
    // An unknown signature is not called too large, so adopt() reports it as no image.
    if (format == std::end(FORMATS) || bytes.size() > VellCartridgeArt::MAX_SOURCE_BYTES) {
        return {};
    }
    // This does not copy: `bytes` has to stay until the reader is done, which it is when this
    // function returns.
    QByteArray data = QByteArray::fromRawData(text.data(), static_cast<qsizetype>(text.size()));
    QBuffer buffer(&data);
    buffer.open(QIODevice::ReadOnly);
    QImageReader reader(&buffer, format->decoder.data());
    reader.setAutoTransform(true); // cameras store pictures lying on their side
    // Asked before any pixel is decoded. Without a readable size this is -1 by -1, which makes one
    // pixel, passes the limits and is turned into a null image at the end.
    const QSize size = reader.size();
    const std::int64_t pixels = std::int64_t{size.width()} * size.height();
    const JpegCourse course =
        format->decoder == JPEG ? course_of(text) : JpegCourse{.scans = 1, .ends = true};
    // A JPEG of 4000 by 3000 has 12 million pixels: ten scans make 120 million and pass, a hundred
    // make 1.2 billion and do not. The first test keeps the product of the second well within 64
    // bits.
    if (pixels > VellCartridgeArt::MAX_SOURCE_PIXELS ||
        pixels * course.scans > VellCartridgeArt::MAX_SCANNED_PIXELS) {
        return {{}, true};
    }
    const NoAllocationLimit no_limit;
    // The picture is read before no_limit restores the limit. A JPEG without its end marker gives
    // a null image and not a partial one.
    return {size.isEmpty() || !course.ends ? QImage() : reader.read()};
}

/// The source pixels that make up one pixel of the result, with their weights.
struct Reach {
    // The source index that weights[0] belongs to; weights[n] is for first + n.
    int first = 0;
    std::vector<float> weights;
};

// The window grows with the scale, so that no source pixel is passed over. From 2400 to 1200,
// pixel 100 has its centre at 201 and reaches from 195 to 207.
std::vector<Reach> reaches(int from, int to) {
    constexpr double LOBES = 3, PI = 3.14159265358979323846;
    const double scale = static_cast<double>(from) / to;
    std::vector<Reach> all(static_cast<std::size_t>(to));
    for (int i = 0; i < to; ++i) {
        const double centre = (i + 0.5) * scale;
        const int first = std::max(0, static_cast<int>(centre - LOBES * scale));
        const int last = std::min(from - 1, static_cast<int>(centre + LOBES * scale));
        Reach& reach = all[static_cast<std::size_t>(i)];
        reach.first = first;
        double sum = 0;
        for (int source = first; source <= last; ++source) {
            // The distance is measured between pixel centres, in result pixels times pi. At zero
            // the formula would divide by zero, and its limit there is 1.
            const double x = (source + 0.5 - centre) / scale * PI;
            const double weight = std::abs(x) < 1e-9 ? 1
                                  : std::abs(x) >= LOBES * PI
                                      ? 0
                                      : LOBES * std::sin(x) * std::sin(x / LOBES) / (x * x);
            reach.weights.push_back(static_cast<float>(weight));
            sum += weight;
        }
        // The weights have to add up to 1, also where the picture's edge cuts the window short;
        // otherwise even areas would change their brightness.
        for (float& weight : reach.weights) {
            weight /= static_cast<float>(sum);
        }
    }
    return all;
}

} // namespace

QImage shrunk(const QImage& image, QSize size) {
    // Premultiplied, so that invisible pixels lend the edges no colour.
    const QImage source = image.convertToFormat(QImage::Format_RGBA8888_Premultiplied);
    const std::vector<Reach> columns = reaches(source.width(), size.width());
    const std::vector<Reach> rows = reaches(source.height(), size.height());
    const auto width = static_cast<std::size_t>(size.width()) * 4;

    // Each source row is narrowed once and added to all rows of the result that it reaches.
    std::vector<std::vector<float>> sums(rows.size());
    std::vector<float> narrow(width);
    QImage result(size, QImage::Format_RGBA8888_Premultiplied);
    std::size_t oldest = 0;
    for (int y = 0; y < source.height(); ++y) {
        const uchar* const line = source.constScanLine(y);
        for (std::size_t x = 0; x < columns.size(); ++x) {
            float channels[4] = {};
            const uchar* pixel = line + static_cast<std::size_t>(columns[x].first) * 4;
            for (const float weight : columns[x].weights) {
                for (float& channel : channels) {
                    channel += weight * static_cast<float>(*pixel++);
                }
            }
            std::ranges::copy(channels, narrow.begin() + static_cast<std::ptrdiff_t>(x * 4));
        }
        // Both ends of the reaches rise with the row, so rows finish in order and the loop may
        // stop at the first that begins later. At half size, source row 200 feeds the result rows
        // 97 to 102, and only such unfinished rows take up memory.
        for (std::size_t row = oldest; row < rows.size() && rows[row].first <= y; ++row) {
            const auto part = static_cast<std::size_t>(y - rows[row].first);
            if (part >= rows[row].weights.size()) {
                continue;
            }
            sums[row].resize(width);
            for (std::size_t x = 0; x < width; ++x) {
                sums[row][x] += narrow[x] * rows[row].weights[part];
            }
            // That was the last source row this one needed, so it can be rounded and written.
            if (part + 1 == rows[row].weights.size()) {
                uchar* out = result.scanLine(static_cast<int>(row));
                for (std::size_t x = 0; x < width; x += 4) {
                    // No colour may be stronger than its opacity, which overshooting would do.
                    const float opacity = std::clamp(sums[row][x + 3], 0.0F, 255.0F);
                    for (std::size_t channel = 0; channel < 3; ++channel) {
                        *out++ = static_cast<uchar>(
                            std::lround(std::clamp(sums[row][x + channel], 0.0F, opacity)));
                    }
                    *out++ = static_cast<uchar>(std::lround(opacity));
                }
                // Swapped with an empty vector because clear() would keep the memory.
                std::vector<float>().swap(sums[row]);
                oldest = row + 1;
            }
        }
    }
    return result;
}

std::filesystem::path VellCartridgeArt::path_for(std::string_view game_id) const {
    return root_ / path_of(std::string(game_id) + ".png");
}

// An empty id would name the file ".png". With the error code, a folder that cannot be looked into
// counts as no picture and nothing is thrown.
bool VellCartridgeArt::has_custom_art(std::string_view game_id) const {
    std::error_code error;
    return !game_id.empty() && std::filesystem::is_regular_file(path_for(game_id), error);
}

QImage VellCartridgeArt::texture_for(std::string_view game_id) {
    const std::optional<Bytes> bytes =
        has_custom_art(game_id) ? read_file(path_for(game_id), MAX_SOURCE_BYTES) : std::nullopt;
    if (!bytes) {
        return {};
    }
    const std::string digest = sha256_of(*bytes);
    const auto known = textures_.find(digest);
    if (known != textures_.end()) {
        return known->second;
    }
    const QImage image = decode(*bytes).image;
    // Files that cannot be decoded are not remembered and are tried again with the next call.
    // Cartridges with identical files share one entry.
    if (!image.isNull()) {
        textures_.emplace(digest, image);
    }
    return image;
}

Result VellCartridgeArt::adopt(std::string_view game_id, const std::filesystem::path& source) {
    if (game_id.empty()) {
        return Result::failure("unknown_cartridge");
    }
    std::error_code error;
    if (!std::filesystem::is_regular_file(source, error)) {
        return Result::failure("missing_file");
    }
    // On an error file_size() returns the largest number there is, which is why the error is
    // looked at after the comparison; reading the file then decides.
    if (std::filesystem::file_size(source, error) > MAX_SOURCE_BYTES && !error) {
        return Result::failure("file_too_large");
    }
    const std::optional<Bytes> bytes = read_file(source, MAX_SOURCE_BYTES);
    if (!bytes) {
        return Result::failure("unreadable_file");
    }
    Decoded decoded = decode(*bytes);
    if (decoded.too_large) {
        return Result::failure("image_too_large");
    }
    if (decoded.image.isNull()) {
        return Result::failure("not_an_image");
    }
    const QSize size = decoded.image.size();
    const int longer = std::max(size.width(), size.height());
    if (longer > STORED_SIDE) {
        // For 4000 by 3000 this gives 1201 by 900. A strip of 5000 by 2 would get a height of 0,
        // so one pixel is the least.
        const auto fit = [&](int side) {
            return static_cast<int>(
                std::max<std::int64_t>(1, std::int64_t{side} * STORED_SIDE / longer));
        };
        decoded.image = shrunk(decoded.image, {fit(size.width()), fit(size.height())});
    }
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    // The folder has to exist before the file is written. The PNG is made in memory first, so a
    // failed encoding leaves the earlier picture untouched.
    const bool written =
        make_folder(root_) &&
        decoded.image.convertToFormat(QImage::Format_RGBA8888).save(&buffer, "png") &&
        write_file(path_for(game_id), std::string_view(png.constData(), png.size())).ok;
    return written ? Result::success() : Result::failure("unwritable_directory");
}

// Also false when the file is there but could not be removed.
bool VellCartridgeArt::revert(std::string_view game_id) {
    std::error_code error;
    return has_custom_art(game_id) && std::filesystem::remove(path_for(game_id), error);
}

std::string VellCartridgeArt::refusal_text(std::string_view reason) {
    static constexpr std::pair<std::string_view, std::string_view> TEXTS[] = {
        {"missing_file", "That file could not be read."},
        {"unreadable_file", "That file could not be read."},
        {"file_too_large", "Cartridge art has to be under 12 MB."},
        {"not_an_image", "That is not a PNG, WebP or JPEG image."},
        {"image_too_large", "That image has too many pixels to be a cartridge label."},
        {"unknown_cartridge", "No cartridge was chosen."},
    };
    // A reason without a row, such as "unwritable_directory", gets the general sentence.
    const auto* row =
        std::ranges::find(TEXTS, reason, &std::pair<std::string_view, std::string_view>::first);
    return std::string(row == std::end(TEXTS) ? "That picture could not be used." : row->second);
}

} // namespace tavrel
