#include "game/rom/rom_registry.h"

#include <algorithm>

namespace tavrel::RomRegistry {

namespace {

// clang-format off
constexpr Edition EDITIONS[] = {
    // id      title      revision            generation  playable  dev
    {TARSEL,  "Tarsel",  "USA/Europe",        GEN1,       true,     false},
    {MIRAVO,  "Miravo",  "USA/Europe",        GEN1,       true,     false},
    {OSTRIN,  "Ostrin",  "USA/Europe",        GEN1,       true,     false},
    {BELVAN,  "Belvan",  "USA/Europe",        GEN2,       true,     false},
    {CORRITH, "Corrith", "USA/Europe",        GEN2,       true,     false},
    {QUENLOE, "Quenloe", "USA/Europe Rev 1",  GEN2,       true,     false},
    {FALVIK,  "Falvik",  "USA Rev 2",         GEN3,       false,    true},
    {PELLISK, "Pellisk", "USA Rev 2",         GEN3,       false,    true},
    {HADRUNE, "Hadrune", "USA Rev 1",         GEN3,       false,    true},
    {WENTHAL, "Wenthal", "USA Rev 1",         GEN3,       false,    true},
    {THESSOL, "Thessol", "USA",               GEN3,       false,    true},
};
// clang-format on

template <typename Test>
std::vector<std::string> ids_where(Test test) {
    std::vector<std::string> ids;
    for (const Edition& edition : EDITIONS) {
        if (test(edition)) {
            ids.emplace_back(edition.id);
        }
    }
    return ids;
}

} // namespace

std::span<const Edition> editions() {
    return EDITIONS;
}

const Edition* row_for(std::string_view id) {
    const auto* row = std::ranges::find(EDITIONS, id, &Edition::id);
    return row == std::end(EDITIONS) ? nullptr : row;
}

std::string_view title_for(std::string_view id) {
    const Edition* row = row_for(id);
    return row ? row->title : std::string_view{};
}

int generation_for(std::string_view id) {
    const Edition* row = row_for(id);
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
            text += i + 1 == ids.size() ? " and " : ", ";
        }
        text += title_for(ids[i]);
    }
    return text;
}

std::int64_t size_of_generation(int generation) {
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
    return size_of_generation(generation_for(id));
}

bool is_known_size(std::int64_t size) {
    return size > 0 && (size == size_of_generation(GEN1) || size == size_of_generation(GEN2) ||
                        size == size_of_generation(GEN3));
}

} // namespace tavrel::RomRegistry
