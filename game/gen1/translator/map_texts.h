#pragma once

#include <string>
#include <string_view>

#include "game/gen1/nodes/script_node.h"
#include "game/rom/rom_file.h"

namespace tavrel {

class ScriptTranslator;

/// Texts of a map that are more than texts: what trainers say, what shops sell.
namespace Gen1Translator {

/// A text that is printed; `prompts`: it ends by waiting for a button of its own.
NodePtr text_node(std::string_view words, bool prompts = false);

/// What a trainer's text leads to.
struct TrainerHeader {
    int event_flag = 0, sight_range = 0;
    struct Text {
        std::string words;
        NodeList script; ///< where there is more than the words
    };
    Text before, after, end; ///< the battle; `end` is what the trainer says on losing
    Record to_record() const;
};
TrainerHeader trainer_header(ScriptTranslator& translator, int bank, int offset);

/// The offset that a text's code hands to a routine of the fixed bank, as trainers' texts do with
/// their header; -1 for other texts.
int routine_operand(const RomFile& rom, int bank, int text, int routine);

/// Items of a shop's text. None for a broken list.
List mart_items(const RomFile& rom, int text);

/// The highest text that the signs and objects of a map's "events" have.
int highest_text(const Record& events);

/// Bytes behind an object's record, by its text byte.
int object_extra_bytes(int text);

} // namespace Gen1Translator
} // namespace tavrel
