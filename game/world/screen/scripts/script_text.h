#pragma once

#include "game/world/script/pending.h"

namespace tavrel {

struct WorldStage;

/// What scripts say and ask, and how the player goes on.

void show_script_text(WorldStage& stage, const pending::Text& text);

/// The text that the script still waits with, after something else stood in its box.
void show_script_text_again(WorldStage& stage);

/// Prints the question of the waiting choice or menu; the menu follows. One that is printed already
/// gets its menu at once.
void ask_question(WorldStage& stage);

/// Text that waits for nobody: the script goes on once it stands there. Whether it did.
bool go_on_after_printed_text(WorldStage& stage);
void open_menu_of_printed_question(WorldStage& stage);

/// A or B while a script waits.
void press_on_script(WorldStage& stage);

/// What was read goes once the script no longer waits for a sound.
void close_text_once_heard(WorldStage& stage);

} // namespace tavrel
