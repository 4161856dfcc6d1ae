#pragma once

#include <string>

#include "game/render/host/handheld_screen.h"
#include "game/render/text/text_box.h"

namespace tavrel {

/// For developers: the dialogue box with a few sample texts, every frame, and a chart of the font.
/// The caption and the hint are for whoever shows it to write down.
class TextViewer : public HandheldScreen {
public:
    /// Without data, or without a font in it, it only says so.
    TextViewer(const Services& services, const GameData* data);

    void advance_frame() override;
    void show(ScreenHost& host) override;

    /// A key of game/input/keys.h; false if it means nothing here.
    bool handle_key(int key);

    std::string caption() const;
    std::string hint() const;

private:
    void say();

    const GameData* data_;
    std::shared_ptr<const Gen2Font> font_;
    std::unique_ptr<Gen2TextBox> box_;
    int frame_style_, sample_ = 0;
    SharedPicture chart_;
    bool chart_shown_ = false;
};

} // namespace tavrel
