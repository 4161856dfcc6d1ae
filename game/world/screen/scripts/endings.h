#pragma once

namespace tavrel {

struct WorldStage;

/// What follows when the story has come to one of its ends and the script is over. A champion's
/// party enters the hall of fame, the game is saved, the credits roll, and the next game begins at
/// home. After the last rival the credits roll, and the player finds himself on the mountain again.
void finish_story(WorldStage& stage);

/// The first generation's script asks for the same in its middle and goes on behind the credits.
/// False if nobody can be crowned: then it has to go on at once.
bool crown_champion(WorldStage& stage);

} // namespace tavrel
