#pragma once

namespace tavrel {

class ScreenHost;
struct WorldStage;

/// What is seen of the running world.

/// The map has changed under the screen, or its light has: its tiles begin to move anew.
void show_current_map(WorldStage& stage);

/// The player has walked into a neighbouring map: the tiles go on moving where they are.
void show_neighbouring_map(WorldStage& stage);

/// Shows the map if the world changed it by itself, with the new one's colours and music.
void follow_the_map(WorldStage& stage);

/// After any change of map that no fade has shown: an escape, a flight, a script's warp.
void show_map_after_journey(WorldStage& stage, bool music = true);

/// Layers of the map, without the screens over it.
void show_world(WorldStage& stage, ScreenHost& host);

} // namespace tavrel
