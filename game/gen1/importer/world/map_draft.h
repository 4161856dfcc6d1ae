#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "game/core/result.h"
#include "game/gen1/translator/hidden_events.h"
#include "game/gen1/translator/map_texts.h"
#include "game/gen1/translator/translator.h"

namespace tavrel::Gen1Import {

/// One text of a map: words, a script that begins with them, a trainer, a shop, or a service.
struct TextRow {
    Record row; ///< what it has besides the other two
    std::optional<Gen1Translator::TrainerHeader> trainer;
    NodeList script;

    Record to_record() const;
};
using TextRows = std::vector<TextRow>;

/// A map while the world is read. Scripts of other maps may yet change what happens there.
struct MapDraft {
    int number = 0, bank = 0;
    int script = 0, texts_at = 0;      ///< addresses in the bank
    Gen1Translator::KnownValues known; ///< by every script: which bank plays the map's song

    Record row, events; ///< as the cache keeps them, without what stands below
    List warps, signs, objects;
    TextRows texts;
    std::map<int, TextRows> alternate_texts; ///< by the address of their table
    std::vector<Gen1Translator::HiddenEvent> hidden;

    // The map's script: each time it runs, when the map has just been entered, and its states
    struct Callback {
        int mask;
        NodeList nodes;
    };
    NodeList entry;
    std::vector<Callback> callbacks;
    int state_byte = Gen1Translator::OWN_STATE; ///< which byte selects a state; none without states
    std::vector<std::optional<NodeList>> states; ///< by number; nothing for those that are refused
    std::vector<ScriptTranslator::WalkLog> state_logs;
    std::vector<bool> reached; ///< states that some script can set

    /// Visits the map's own scripts, those of its states only if they are reached.
    void each_script(const std::function<void(NodeList&)>& visit);
};

} // namespace tavrel::Gen1Import
