/*
 * Finds the function that carries out a command name or a special number. The rows supplied by the
 * separate command tables are joined into one hash map for names and one for numbers, each built
 * at its first lookup and kept from then on. A lookup that finds nothing gives null, which
 * `run_special` turns into a failed run.
 */
#include "game/world/script/command_table.h"

#include <unordered_map>

#include "game/world/script/script_run.h"

namespace tavrel {

namespace {

template <typename Row, typename Key>
std::unordered_map<Key, typename Row::Run> join(Key Row::*key,
                                                std::initializer_list<std::span<const Row>> parts) {
    std::unordered_map<Key, typename Row::Run> all;
    for (const std::span<const Row> part : parts) {
        for (const Row& row : part) {
            // `emplace` keeps an existing entry, so if two rows share a key the earlier part wins.
            all.emplace(row.*key, row.run);
        }
    }
    return all;
}

template <typename Map, typename Key>
auto found(const Map& map, Key key) {
    const auto row = map.find(key);
    return row == map.end() ? nullptr : row->second;
}

} // namespace

CommandRow::Run command_handler(std::string_view name) {
    using namespace script_table;
    // The keys are views, so the names in the rows must live as long as this map.
    static const auto commands =
        join(&CommandRow::name, {flow(), values(), belongings(), texts(), battles(), creatures(),
                                 objects(), maps(), sounds(), services()});
    return found(commands, name);
}

SpecialRow::Run special_handler(int special) {
    using namespace script_table;
    static const auto specials =
        join(&SpecialRow::special, {link_specials(), tower_specials(), bank_specials(),
                                    radio_specials(), service_specials(), contest_specials(),
                                    show_specials(), party_specials(), selection_specials()});
    return found(specials, special);
}

void run_special(ScriptRun& run, int special) {
    if (const SpecialRow::Run handler = special_handler(special)) {
        handler(run, special);
    } else {
        run.fail("unsupported_phone_special", {{"special", special}});
    }
}

} // namespace tavrel
