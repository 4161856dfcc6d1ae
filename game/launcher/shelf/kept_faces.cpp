/*
 * Keeps drawn faces as compressed files between starts. read() hands out a face if it was drawn in
 * the way the caller names, from memory if it was fetched before and otherwise through load().
 * write() stores one in the background. A face that cannot be used comes back as a null image, so
 * the caller draws it again.
 */
#include "game/launcher/shelf/kept_faces.h"

#include "game/core/files/compression.h"
#include "game/core/files/files.h"
#include "game/core/text.h"

namespace tavrel {

namespace fs = std::filesystem;

// The running program's own stamp stands for the build, so faces drawn by another build are turned
// down.
KeptFaces::KeptFaces(const Folders& folders)
    : folder_(folders.user / "cartridge_faces"), build_(stamp_of("/proc/self/exe")) {}

std::string KeptFaces::stamp_of(const fs::path& file) {
    std::error_code error;
    const auto written = fs::last_write_time(file, error);
    const std::uintmax_t size = fs::file_size(file, error); // unpacked files may share their time
    return error ? "none"
                 : std::to_string(written.time_since_epoch().count()) + "/" + std::to_string(size);
}

QImage KeptFaces::read(const std::string& name, const std::string& drawn_as) {
    // extract() also removes the entry, so a fetched face is handed out once and then no longer
    // takes memory here.
    const auto fetched = fetched_.extract(name);
    const Kept kept = fetched ? fetched.mapped() : load(name);
    return kept.drawn_as == drawn_as ? kept.face : QImage();
}

/// A file begins with a line: the build, how the face was drawn, its size.
KeptFaces::Kept KeptFaces::load(const std::string& name) const {
    const std::optional<Bytes> file = read_file(folder_ / path_of(name));
    if (!file) {
        return {};
    }
    const std::size_t end = text_of_bytes(*file).find('\n');
    const std::vector<std::string> head = split_text(text_of_bytes(*file).substr(0, end), ' ');
    const std::vector<std::string> size = split_text(head.back(), 'x');
    if (head.size() != 3 || head.front() != build_ || size.size() != 2) {
        return {};
    }
    // A size that is no number becomes 0 and gives a null image, which is checked before its
    // pixels are touched.
    QImage face(static_cast<int>(number_of_text(size[0], 0)),
                static_cast<int>(number_of_text(size[1], 0)), QImage::Format_ARGB32_Premultiplied);
    const bool whole = !face.isNull() &&
                       decompress_into({face.bits(), static_cast<std::size_t>(face.sizeInBytes())},
                                       ByteView(*file).subspan(end + 1));
    return whole ? Kept{head[1], face} : Kept();
}

bool KeptFaces::write(const std::string& name, const std::string& drawn_as, const QImage& face) {
    // Replacing the future of a running std::async would wait for it and hold up the caller. True
    // means that writing has begun, not that it succeeded.
    if (writing_.valid() &&
        writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
        return false;
    }
    // load() splits this line at spaces and wants three parts, so `drawn_as` must not contain one.
    // The pixel format is not noted: faces have to be premultiplied ARGB32.
    const std::string head =
        format_text("%s %s %dx%d\n", build_.c_str(), drawn_as.c_str(), face.width(), face.height());
    // The task has its own copies of path, head and image, so the caller may drop or change the
    // face meanwhile.
    writing_ = std::async(std::launch::async, [file = folder_ / path_of(name), head, face] {
        Bytes bytes(head.begin(), head.end());
        const Bytes pixels =
            compress({face.constBits(), static_cast<std::size_t>(face.sizeInBytes())});
        bytes.insert(bytes.end(), pixels.begin(), pixels.end());
        if (make_folder(file.parent_path())) {
            write_file(file, bytes, Flush::LATER); // half a file is no face
        }
    });
    return true;
}

} // namespace tavrel
