#pragma once

#include <QImage>
#include <filesystem>
#include <future>
#include <map>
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

    /// Reads one while there is time, before it is known how it has to be drawn.
    void fetch(const std::string& name) { fetched_[name] = load(name); }

    /// A null image if there is none.
    QImage read(const std::string& name, const std::string& drawn_as);

    /// Goes on beside the window's work; false while it has another one in hand.
    bool write(const std::string& name, const std::string& drawn_as, const QImage& face);

private:
    struct Kept {
        std::string drawn_as;
        QImage face;
    };
    Kept load(const std::string& name) const;

    std::map<std::string, Kept> fetched_;
    std::filesystem::path folder_;
    std::string build_;
    std::future<void> writing_;
};

} // namespace tavrel
