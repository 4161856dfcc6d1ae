#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// The cartridge's texts by run and name, in a mod's words where it has some. A mod can replace a
/// text but not add one.
class TextData : GameTopic {
public:
    explicit TextData(const GameData& data) : GameTopic(data) {}

    /// Empty where there is none. The reference stays good, but a mod may change what it holds.
    const std::string& text(std::string_view run, std::string_view name) const;

    const std::string& intro_text(std::string_view name) const { return text("intro", name); }
    const std::string& menu_text(std::string_view name) const { return text("menu", name); }
    const std::string& mart_text(std::string_view name) const { return text("mart", name); }
    const std::string& name_rater_text(std::string_view name) const {
        return text("name_rater", name);
    }
    const std::string& move_deleter_text(std::string_view name) const {
        return text("move_deleter", name);
    }
    const std::string& day_care_text(std::string_view name) const { return text("day_care", name); }
    const std::string& battle_text(std::string_view name) const { return text("battle", name); }

    /// Every run beyond those seven.
    const std::string& special_text(std::string_view run, std::string_view name) const {
        return text(run, name);
    }
    bool has_special_text(std::string_view run) const;

    /// The address in memory that a fill-in marker of a text names, or -1.
    int special_text_ram(std::string_view name) const;

    /// What the start menu says of its entries.
    const std::string& menu_description(std::string_view kind) const {
        return text(MENU_DESCRIPTIONS, kind);
    }

    // For mods that list texts; sorted.

    std::vector<std::string> text_runs() const;
    std::vector<std::string> text_names(std::string_view run) const;
    std::vector<std::string> world_text_names() const;

    // Codes and characters that screens print.

    /// Rows of character codes of a naming keyboard.
    std::vector<Bytes> name_input_chars(int table) const;

    std::vector<int> string_buffer_addresses() const;
    int string_buffer_for_address(int address) const; ///< -1 for none

    Bytes copyright_string() const;
    Bytes title_tilemap() const;

    /// The five by three tiles of a pocket's name.
    Bytes pack_pocket_name(int pocket) const;

private:
    static constexpr std::string_view MENU_DESCRIPTIONS = "menu_description";

    struct Hash {
        using is_transparent = void;
        std::size_t operator()(std::string_view text) const {
            return std::hash<std::string_view>()(text);
        }
    };
    template <typename Value>
    using ByName = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

    /// A run with the words of mods in place.
    struct Run {
        std::pair<int, std::int64_t> stamp{-1, -1};
        ByName<std::string> texts;
    };

    const Record& store(std::string_view run) const;

    mutable ByName<Run> runs_;
};

} // namespace tavrel
