/*
 * Holds the fixed table of editions and answers questions about it. Lookups by id go through
 * row_for(), and lists of ids through ids_where(), which keeps the table's order. Sizes depend on
 * the generation alone, so a size can narrow a dump down to a generation but not to an edition.
 */
#include "game/rom/rom_registry.h"

#include <algorithm>

namespace tavrel::RomRegistry {

namespace {

// clang-format off
constexpr Edition EDITIONS[] = {
    // id      title      revision            generation  playable  dev, known by
    {TARSEL,  "Tarsel",  "USA/Europe",        GEN1,       true,     false,
     "creatures 25 and 129 come by on its title"},
    {MIRAVO,  "Miravo",  "USA/Europe",        GEN1,       true,     false,
     "creatures 26 and 143 come by on its title"},
    {OSTRIN,  "Ostrin",  "USA/Europe",        GEN1,       true,     false,
     "a creature walks behind the player"},
    {BELVAN,  "Belvan",  "USA/Europe",        GEN2,       true,     false,
     "a bird flies on its title"},
    {CORRITH, "Corrith", "USA/Europe",        GEN2,       true,     false,
     "what flies on its title is no bird"},
    {QUENLOE, "Quenloe", "USA/Europe Rev 1",  GEN2,       true,     false,
     "it asks whether one is a boy or a girl"},
    {FALVIK,  "Falvik",  "USA Rev 2",         GEN3,       false,    true,
     "it is one of a pair, and berries grow in it"},
    {PELLISK, "Pellisk", "USA Rev 2",         GEN3,       false,    true,
     "it is one of a pair, and berries grow in it"},
    {HADRUNE, "Hadrune", "USA Rev 1",         GEN3,       false,    true,
     "it is one of a pair without berries"},
    {WENTHAL, "Wenthal", "USA Rev 1",         GEN3,       false,    true,
     "it is one of a pair without berries"},
    {THESSOL, "Thessol", "USA",               GEN3,       false,    true,
     "it came later than the pair with berries"},
};
// clang-format on

template <typename Test>
std::vector<std::string> ids_where(Test test) {
    // The ids are copied into strings, so callers may keep or change the list freely.
    std::vector<std::string> ids;
    for (const Edition& edition : EDITIONS) {
        if (test(edition)) {
            ids.emplace_back(edition.id);
        }
    }
    return ids;
}

} // namespace

// The span covers the static table itself, so pointers into it stay valid for the whole run.
// EditionFacts relies on this order for its own entries.
std::span<const Edition> editions() {
    return EDITIONS;
}

const Edition* row_for(std::string_view id) {
    // The comparison is exact: "tarsel" is found, "Tarsel" is not. The result points into the
    // table, so callers can derive an index from it.
    const auto* row = std::ranges::find(EDITIONS, id, &Edition::id);
    return row == std::end(EDITIONS) ? nullptr : row;
}

std::string_view title_for(std::string_view id) {
    const Edition* row = row_for(id);
    return row ? row->title : std::string_view{};
}

int generation_for(std::string_view id) {
    const Edition* row = row_for(id);
    // 0 is the generation of no row, which lets callers use it as the sign of an unknown id.
    return row ? row->generation : 0;
}

bool is_generation(std::string_view id, int generation) {
    return generation_for(id) == generation;
}

bool is_playable(std::string_view id) {
    const Edition* row = row_for(id);
    return row && row->playable;
}

bool is_dev(std::string_view id) {
    const Edition* row = row_for(id);
    return row && row->dev;
}

std::vector<std::string> offered(bool dev) {
    // With dev set every row passes; without it the third-generation rows drop out, since they are
    // the ones marked dev.
    return ids_where([&](const Edition& edition) { return dev || !edition.dev; });
}

std::vector<std::string> dev_ids() {
    return ids_where([](const Edition& edition) { return edition.dev; });
}

std::vector<std::string> ids_of_generation(int generation) {
    return ids_where([&](const Edition& edition) { return edition.generation == generation; });
}

std::string titles_of(std::span<const std::string> ids) {
    std::string text;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (i > 0) {
            // The separator is written before a title, so the last one can get " and ": three ids
            // give "Tarsel, Miravo and Ostrin", two give "Tarsel and Miravo", and one gets no
            // separator.
            text += i + 1 == ids.size() ? " and " : ", ";
        }
        text += title_for(ids[i]);
    }
    return text;
}

std::int64_t size_of_generation(int generation) {
    // The shifts give 1,048,576, 2,097,152 and 16,777,216 bytes. A new generation needs a case
    // here and a comparison in is_known_size(), or its dumps are turned away by size.
    switch (generation) {
        case GEN1:
            return 1 << 20;
        case GEN2:
            return 2 << 20;
        case GEN3:
            return 16 << 20;
        default:
            return 0;
    }
}

std::int64_t size_for(std::string_view id) {
    // An unknown id becomes generation 0, which falls to the default case and gives 0.
    return size_of_generation(generation_for(id));
}

bool is_known_size(std::int64_t size) {
    // Only an exact match counts, so a dump with a single extra byte is not known.
    return size > 0 && (size == size_of_generation(GEN1) || size == size_of_generation(GEN2) ||
                        size == size_of_generation(GEN3));
}

} // namespace tavrel::RomRegistry
