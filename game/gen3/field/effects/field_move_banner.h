#pragma once

#include <memory>

#include "game/data/game_data.h"
#include "game/gen3/field/objects/object_events.h"

namespace tavrel {

/// Shows the creature that uses a field move: a band of streaks opens across the screen, the
/// creature slides in, cries and slides out, and the band closes.
///
/// Outdoors the band opens like a window, indoors its streaks come in from the side.
class Gen3FieldMoveBanner : public Gen3FieldRunner {
public:
    /// Both have to live on.
    Gen3FieldMoveBanner(const GameData& game, Gen3ObjectEvents& objects);

    bool start(const Start& start, Gen3Requests& requests) override;
    bool active() const override { return active_; }
    int effect() const override;
    void run_task(Gen3Requests& requests) override;
    void animate(Gen3Requests& requests) override;

    /// What lies over the field; null while nothing does.
    const Gen3Overlay* overlay() const { return active_ ? &overlay_ : nullptr; }

private:
    void run_outdoors();
    void run_indoors();
    void load_colors();
    void scroll_indoors();
    bool add_columns();
    bool clear_columns();
    int streak(int row, int column) const;
    void put(int row, int column, int word);
    void end();

    void add_creature(const Start& start);
    int load_palette(const Gen3Helper& helper);

    enum class Slide { WAITING, IN, PAUSE, OUT, GONE };

    const GameData& game_;
    Gen3ObjectEvents& objects_;

    // The registers go on from one banner to the next.
    Gen3Overlay overlay_{.win0h = 0x00FF,
                         .win0v = 0x00FF,
                         .win1h = 0xFFFF,
                         .win1v = 0xFFFF,
                         .winin = 0x1F1F,
                         .winout = 0x0101};
    int saved_winin_ = 0, saved_winout_ = 0;

    bool active_ = false, outdoors_ = false;
    int state_ = 0;
    ByteView palette_, streaks_; ///< the colours and the words of the band
    int left_ = 0, top_ = 0, bottom_ = 0;
    int slid_ = 0, columns_ = 0; ///< indoors: pixels so far, and columns that have been changed

    Slide slide_ = Slide::WAITING;
    int pause_ = 0;
    int species_ = 0;
    bool no_ducking_ = false;
    int palette_tag_ = 0;
    Bytes picture_;
    std::shared_ptr<Gen3PictureSprite> creature_;
};

} // namespace tavrel
