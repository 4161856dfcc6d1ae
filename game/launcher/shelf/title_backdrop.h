#pragma once

#include <memory>
#include <optional>

#include "game/core/picture.h"
#include "game/core/random.h"
#include "game/core/sound/sound_port.h"
#include "game/render/page/films/title_page.h"
#include "game/world/cutscenes/gen1/gen1_opening.h"
#include "game/world/cutscenes/title_scene.h"

namespace tavrel {

class GameData;

/// The title screen of a cartridge, running behind the shelf: its scenery without the lettering,
/// and its music at half the volume.
class TitleBackdrop {
public:
    /// Without sound it is silent.
    explicit TitleBackdrop(SoundPort* sound) : sound_(sound) {}

    /// Starts from the beginning, unless this cartridge's title runs already. Null for one without.
    SharedPicture show(std::shared_ptr<const GameData> data);
    void hide();
    bool showing() const { return title_ || opening_; }

    /// Lets time pass; the new picture, or null if it is still the old one.
    SharedPicture advance(double seconds);

private:
    void restart();
    void begin_opening();
    void advance_title();
    SharedPicture picture();
    void play_music();

    SoundPort* sound_;
    std::shared_ptr<const GameData> data_;
    std::unique_ptr<Gen2TitlePage> page_;
    std::optional<Gen2TitleScene> title_;
    std::unique_ptr<Gen1Opening> opening_; ///< first generation: its title alone
    Random random_;
    SilentPort silence_;
    std::unique_ptr<SoundPort> player_; ///< silent once it goes
    double owed_ = 0;
};

} // namespace tavrel
