#pragma once

#include <string>
#include <string_view>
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

    std::string text(std::string_view run, std::string_view name) const;

    std::string intro_text(std::string_view name) const { return text("intro", name); }
    std::string menu_text(std::string_view name) const { return text("menu", name); }
    std::string mart_text(std::string_view name) const { return text("mart", name); }
    std::string name_rater_text(std::string_view name) const { return text("name_rater", name); }
    std::string move_deleter_text(std::string_view name) const {
        return text("move_deleter", name);
    }
    std::string day_care_text(std::string_view name) const { return text("day_care", name); }
    std::string battle_text(std::string_view name) const { return text("battle", name); }

    /// Every run beyond those seven.
    std::string special_text(std::string_view run, std::string_view name) const {
        return text(run, name);
    }
    bool has_special_text(std::string_view run) const;

    /// The address in memory that a fill-in marker of a text names, or -1.
    int special_text_ram(std::string_view name) const;

    /// What the start menu says of its entries.
    std::string menu_description(std::string_view kind) const;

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
    const Record& store(std::string_view run) const;
    std::string overlaid(std::string_view run, std::string_view name, std::string base) const;
};

} // namespace tavrel
