#pragma once

#include <functional>

#include "game/core/result.h"

namespace tavrel {

class Gen2SaveData;
struct WorldStage;

/// Keeps the save in step with the running world.

/// Saves the game as it is now. Fails with "missing_save", or with the store's message; the game
/// goes on either way.
Result save_world(WorldStage& stage);

/// To be called before every press: what the player has then is what he came with.
void remember_beginning(WorldStage& stage);

/// Whether somebody who left now would lose what he has played.
bool play_is_unsaved(WorldStage& stage);

/// Lets the player save, as before a trade by cable; `then` hears whether the game was saved.
void ask_to_save(WorldStage& stage, std::function<void(bool)> then);

/// A run that is written at once has met what another window has saved: as soon as nothing else
/// happens, the player decides. Once a frame.
void ask_about_another_window(WorldStage& stage);

/// Keeps what has just happened to the party. Only a run with one catch per area is written at
/// once, or when the script that brought it has ended. A failure is logged; `what` names the event.
void keep_party(WorldStage& stage, const char* what);
void keep_party_with_script(WorldStage& stage, const char* what);

/// Changes the game last written and nothing else in it, while a script runs of which it must not
/// know half. `change` answers whether it has changed anything.
void change_written_game(WorldStage& stage, const char* what,
                         const std::function<bool(Gen2SaveData&)>& change);

/// In each frame: writes what had to wait for a script's end.
void keep_what_scripts_did(WorldStage& stage);

/// Back to the list of saves; `counted` adds one to the slot's resets. Tools stay where they are.
void restart(WorldStage& stage, bool counted = true);

/// A script ends the game. If it cannot be saved, or would replace what another window has saved
/// and the player does not want that, the player hears of it and plays on.
void save_and_restart(WorldStage& stage);

} // namespace tavrel
