#pragma once

namespace tavrel {

namespace requests {
struct CardFlip;
struct GlyvanePrinter;
struct GlyvanePuzzle;
struct SlotMachine;
struct Surfing;
} // namespace requests
struct WorldStage;

/// Games within the game that a script asks for; it goes on with what came out. False where the
/// cartridge lacks the game.
bool open_slot_machine(WorldStage& stage, const requests::SlotMachine& asked);
bool open_card_flip(WorldStage& stage, const requests::CardFlip& asked);
bool open_glyvane_puzzle(WorldStage& stage, const requests::GlyvanePuzzle& asked);
bool open_glyvane_printer(WorldStage& stage, const requests::GlyvanePrinter& asked);
bool open_surfing(WorldStage& stage, const requests::Surfing& asked);

} // namespace tavrel
