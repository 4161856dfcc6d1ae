#pragma once

#include <optional>
#include <string>

#include "game/core/screen_frame.h"
#include "game/core/sound/sound_port.h"
#include "game/world/overworld/events/dispatch.h"

namespace tavrel {

class ScreenHost;
struct WorldStage;
namespace events {
struct MoneyWindowOpened;
}

/// Small pictures that lie over the map for a while and take no press: a place's name, money, who
/// phones, a creature that somebody shows.
struct MapWindows {
    std::optional<Layer> sign, sign_icon, money, caller, creature, wall;
    std::optional<Layer> companion; ///< first generation: how it answers
    int sign_passes = 0;            ///< for which the sign still stands
    int caller_phase = -1, hang_up_phase = -1;
    SoundWatch ring_watch;
};

void show_map_windows(const WorldStage& stage, ScreenHost& host);

/// `special` names a picture of the first generation that belongs to no species.
void show_creature(WorldStage& stage, int species, const std::string& special = {});

/// One of the map's palettes, without any fade.
Palette map_palette(const WorldStage& stage, int slot = 0);

/// A word in the ruins' own letters; false if the cartridge cannot show it.
bool show_wall_word(WorldStage& stage, const std::string& word);
void show_money(WorldStage& stage, const events::MoneyWindowOpened& asked);

/// When a text is closed.
void close_money_and_caller(WorldStage& stage);

/// When the map gives way to a battle or to another map: what was said and shown over it goes.
void clear_map_windows(WorldStage& stage);

/// The name of a place that the player has come to, once a frame; it stands for some passes.
void advance_place_sign(WorldStage& stage);
void hide_place_sign(WorldStage& stage);

/// What a mod has to tell, in the sign's place. False where the cartridge cannot show it.
bool show_notice(WorldStage& stage, const std::string& title, const std::string& line,
                 const Record& icon);

/// Hides it if scripts want the player's attention: those that furnish a map on his way do not.
void hide_place_sign_for(WorldStage& stage, const ScriptResults& results);

/// The phone rings, with the caller's box. Once a frame.
void advance_phone_ring(WorldStage& stage);

/// The clicks and the silence after a call, once a frame while a script waits.
void advance_hang_up(WorldStage& stage);

} // namespace tavrel
