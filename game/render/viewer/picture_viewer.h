#pragma once

#include <string>

#include "game/render/host/handheld_screen.h"

namespace tavrel {

class GameData;

/// For developers: every still picture of a cartridge, one at a time, walked through with keys. The
/// caption and the hint are for whoever shows it to write down.
class PictureViewer : public HandheldScreen {
public:
    /// Without data it only says so.
    PictureViewer(const Gen2Options& options, const GameData* data);

    void advance_frame() override {}
    void show(ScreenHost& host) override;

    /// A key of game/input/keys.h; false if it means nothing here.
    bool handle_key(int key);

    const std::string& caption() const { return caption_; }
    std::string hint() const;

private:
    void draw();

    const GameData* data_;
    bool trainers_ = false, back_ = false, shiny_ = false;
    int number_ = 1;
    std::string caption_;
    SharedPicture picture_;
};

} // namespace tavrel
