#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tavrel {

/// One of the eleven editions that the program knows.
struct Edition {
    std::string_view id; ///< names the edition in settings, folders and code
    std::string_view title;
    std::string_view revision;
    int generation = 0;
    bool playable = false;
    bool dev = false; ///< offered only while development cartridges are enabled

    /// By what somebody knows it, among those of its generation, who has the cartridge in his hand
    /// and none of our names.
    std::string_view known_by;
};

/// The table of editions, in the order in which they are shown. It is compiled in and always whole;
/// what differs from machine to machine (digests, layouts) stands in EditionFacts.
namespace RomRegistry {

inline constexpr int GEN1 = 1, GEN2 = 2, GEN3 = 3;

inline constexpr std::string_view TARSEL = "tarsel", MIRAVO = "miravo", OSTRIN = "ostrin",
                                  BELVAN = "belvan", CORRITH = "corrith", QUENLOE = "quenloe",
                                  FALVIK = "falvik", PELLISK = "pellisk", HADRUNE = "hadrune",
                                  WENTHAL = "wenthal", THESSOL = "thessol";

/// Extensions of dump files, without the dot.
inline constexpr std::string_view EXTENSIONS[] = {"vk", "vkc", "vka"};

std::span<const Edition> editions();

/// Null for an unknown id.
const Edition* row_for(std::string_view id);

// For an unknown id these answer empty, 0 or false.
std::string_view title_for(std::string_view id);
int generation_for(std::string_view id);
bool is_generation(std::string_view id, int generation);
bool is_playable(std::string_view id);
bool is_dev(std::string_view id);

/// The ids on offer; those of development cartridges only if asked for.
std::vector<std::string> offered(bool dev);
std::vector<std::string> dev_ids();
std::vector<std::string> ids_of_generation(int generation);

/// "A", "A and B", "A, B and C".
std::string titles_of(std::span<const std::string> ids);

/// Bytes in a dump of the edition; 0 for an unknown id.
std::int64_t size_for(std::string_view id);
std::int64_t size_of_generation(int generation);
bool is_known_size(std::int64_t size);

} // namespace RomRegistry

} // namespace tavrel
