#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "game/core/random.h"
#include "game/core/services.h"
#include "game/render/menu/menu_transition.h"
#include "game/render/text/text_box.h"
#include "game/render/world/effects/effects.h"
#include "game/render/world/world_animation.h"
#include "game/render/world/world_renderer.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/world_api.h"
#include "game/world/rules/encounters/encounter_request.h"
#include "game/world/rules/world_clock.h"
#include "game/world/screen/battles/fight.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/mod_view.h"
#include "game/world/screen/screen_state.h"
#include "game/world/screen/world_overlays.h"

namespace tavrel {

class Gen2SaveData;
class Gen2SaveStore;

/// What is played, and where it is kept.
struct PlayedGame {
    std::shared_ptr<const GameData> data;

    /// Everybody who changes it shares it: null tries the world out without a save.
    std::shared_ptr<Gen2SaveData> save;
    Gen2SaveStore* store = nullptr; ///< null: nothing is ever written
};

/// The map as it was last drawn; it is drawn again when it has changed and somebody looks.
struct MapPicture {
    /// What a picture was made for.
    struct Made {
        Size view, native; ///< `native` only for a mod that draws at the window's own pixels
        int steps = 1;     ///< places within a pixel
        int side = 1;      ///< of the map's pixels that are drawn as one
        bool operator==(const Made&) const = default;
    };

    Gen2WorldRenderer renderer;
    std::vector<Layer> layers;
    Made made;
};

/// All that the parts of the world screen share: the running world, what is shown of it, what lies
/// over it, and how far each part has come.
///
/// Each part is a header of free functions that take the stage. Gen2WorldScreen owns it and calls
/// them in the order of the frame.
struct WorldStage {
    WorldStage(const Services& services, PlayedGame game, std::unique_ptr<Gen2WorldAPI> api);

    const Services services;
    const PlayedGame game;
    const GameData& data;
    const std::unique_ptr<Gen2WorldAPI> api;
    Overworld& world;

    Gen2SaveData* save() const { return game.save.get(); }

    // Time and chance
    Gen2WorldClock clock;
    std::int64_t clock_read = 0; ///< the host's clock in seconds, as far as the game's has followed
    Random encounter_random, object_random, breed_random, radio_random;

    // What is seen
    Gen2WorldAnimation animation;
    Gen2WorldEffects effects;
    Gen2TextBox text_box;
    Gen2MenuTransition transition;
    int fade_order = Gen2WorldPalette::FADE_IDENTITY;
    bool fade_white_fill = false;
    bool sprites_hidden = false;
    bool redraw = true; ///< the map looks different now
    MapPicture picture;
    ModView mod_view;

    WorldOverlays overlays;
    FadedMenu faded_menu{}; ///< the menu for which the map was faded out, until it closes

    // How far each part has come
    MapPasses pass;
    StepUnderWay step;
    PressedButtons pressed;
    InputTape tape;
    MapFade map_fade;
    ScriptFade script_fade;
    PoisonFlash poison_flash;
    MapMessage message;
    ScriptText script_text;
    SoundWait sound_wait;
    SoundSchedule sounds;
    HouseRadio house_radio;
    Gen1Shows gen1_shows;
    ApproachingTrainer approach;
    FieldMoveTail tail;
    bool music_goes_on = false;  ///< over the running script's next change of map
    bool story_ends = false;     ///< once the running script is over
    int partner_sought_for = -1; ///< the slot that was played when somebody was put at the cable
    std::shared_ptr<const Gen2SaveData> begun_with; ///< null until the player does anything
    bool closing_asked = false; ///< the question that is open is about closing, not a reset
    Fight fight;
    MapWindows windows;

    EncounterMethod chosen_rod = EncounterMethod::OLD_ROD; ///< of the developer's keys

    /// The last things that happened, for tools and whoever looks for a fault.
    std::deque<std::string> notes;
    void note(std::string text);

    /// Leaves for the launcher without saving. The screen may be gone when the frame has ended.
    Then leave;
};

} // namespace tavrel
