#pragma once

#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/core/record.h"

namespace tavrel::workbench {

struct Call;

/// Pictures side by side, so many in a row, with some paper between them.
Picture sheet_of(const std::vector<Picture>& pictures, int columns);

/// What a command keeps of something that runs: a picture every so many frames, all on one sheet.
class Film {
public:
    /// As the call says: --from FRAME, --every N frames, --film N pictures at most, --columns N,
    /// --scale N. Every 0 frames: only what is added.
    Film(const Call& call, int usual_every, int usual_most = 200);

    /// Keeps no picture twice in a row: for whoever looks on.
    Film(int every, int most, int columns)
        : every_(every), most_(most), columns_(columns), stills_(false) {}

    /// Another frame has passed. It is only drawn if its picture is kept.
    template <typename Draw>
    void frame(const Draw& draw) {
        ++frames_;
        if (every_ > 0 && frames_ >= from_ && (frames_ - from_) % every_ == 0 && !full()) {
            Picture now = draw();
            if (stills_ || empty() || now != pictures_.back()) {
                add(std::move(now));
            }
        }
    }
    void add(Picture picture) { pictures_.push_back(std::move(picture)); }
    void clear() { pictures_.clear(); }

    int frames() const { return frames_; } ///< that have passed
    bool full() const { return std::ssize(pictures_) >= most_; }
    bool empty() const { return pictures_.empty(); }

    /// Writes the sheet; what write_picture() answers.
    Record write(const std::string& path) const;

private:
    int every_, most_, columns_, from_ = 0, scale_ = 1;
    bool stills_ = true;
    int frames_ = 0;
    std::vector<Picture> pictures_;
};

} // namespace tavrel::workbench
