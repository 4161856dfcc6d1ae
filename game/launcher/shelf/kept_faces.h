#pragma once

#include <QImage>
#include <filesystem>
#include <future>
#include <string>

#include "game/core/files/folders.h"

namespace tavrel {

/// The faces of cartridges as they were drawn last, on the disk: drawing them takes longer than all
/// else that the first picture of a start waits for.
///
/// `drawn_as` tells what a face was drawn from. One of another kind, or from another build of the
/// program, is not taken.
class KeptFaces {
public:
    explicit KeptFaces(const Folders& folders);

    /// Changes when a file does; the same for all that are not there.
    static std::string stamp_of(const std::filesystem::path& file);

    /// A null image if there is none.
    QImage read(const std::string& game_id, const std::string& drawn_as) const;

    /// Goes on beside the window's work; false while it has another one in hand.
    bool write(const std::string& game_id, const std::string& drawn_as, const QImage& face);

private:
    std::filesystem::path folder_;
    std::string build_;
    std::future<void> writing_;
};

} // namespace tavrel
