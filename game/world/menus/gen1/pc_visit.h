#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "game/world/menus/menu_screen.h"
#include "game/world/menus/menu_talk.h"

namespace tavrel {

struct Gen2SaveMon;

/// In what the PCs of its editions differ.
struct Gen1PcHabits {
    static const Gen1PcHabits& of(const GameData& data);

    bool storage_asks;             ///< over each of its menus, what the player wants
    bool item_texts_stand_at_once; ///< whatever the player has chosen before
};

/// A visit to a PC of the first generation. Its menus follow one another; none lies under the next.
///
/// Copies go along with the menus and share what the visit remembers.
struct Gen1PcVisit {
    struct Memory {
        bool centre = true; ///< other PCs lie behind its list

        /// Texts stand there at once. So it is after the player has entered his own PC or the
        /// storage, until he chooses something in a list or leaves one.
        bool instant = false;
        int item_row = 0, storage_row = 0; ///< of the menus
    };

    MenuScreen& menu;
    std::shared_ptr<Memory> memory;

    // Its menus
    void open_top() const;
    void open_items() const;
    void open_storage() const;
    void open_boxes() const;

    /// Out of one of the PCs, or of the machine itself. Its menu stands there while that is heard.
    void go_back(const MenuPart* from = nullptr) const;
    void switch_off() const;

    // Texts of the cartridge
    using Then = std::function<void()>;
    std::string text(std::string_view run, std::string_view name) const;

    /// The same of a creature, whose name stands there as often as there is room for it.
    std::string text_of(std::string_view run, std::string_view name, const Gen2SaveMon& mon) const;

    void say(const std::string& text, Then then) const;
    LetterSpeed speed() const;

    int box() const; ///< the current one, from 0
};

} // namespace tavrel
