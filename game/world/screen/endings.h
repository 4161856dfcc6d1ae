#pragma once

namespace tavrel {

struct WorldStage;

/// What follows when the story has come to one of its ends and the script is over: the party enters
/// the hall of fame and the game is saved, or the player finds himself on the mountain again.
void finish_story(WorldStage& stage);

} // namespace tavrel
