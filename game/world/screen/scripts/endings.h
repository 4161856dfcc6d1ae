#pragma once

namespace tavrel {

struct WorldStage;

/// What follows when the story has come to one of its ends and the script is over. A champion's
/// party enters the hall of fame, the game is saved, the credits roll, and the next game begins at
/// home. After the last rival the credits roll, and the player finds himself on the mountain again.
void finish_story(WorldStage& stage);

} // namespace tavrel
