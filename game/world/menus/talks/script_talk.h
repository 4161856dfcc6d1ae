#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "game/world/menus/menu_screen.h"
#include "game/world/naming/naming_screen.h"

namespace tavrel {

/// Somebody on the map talks with the player while a script waits: texts of one run of the
/// cartridge, questions, a choice among the party, a name.
///
/// A talk is a struct over this one whose functions lead to each other; copies of it go along in
/// the continuations. end() gives the script its value.
struct ScriptTalk {
    MenuScreen& menu;
    std::string_view run; ///< of its texts

    /// The last text, for all copies.
    std::shared_ptr<std::string> said = std::make_shared<std::string>();

    /// The text with names filled in.
    std::string text(std::string_view name, std::string_view filled = {}) const;

    using Then = std::function<void()>;
    void say(std::string_view name, Then then, std::string_view filled = {}) const;
    /// The same without waiting for the player. It stands there then.
    void tell(std::string_view name, Then then, std::string_view filled = {}) const;

    void ask(std::string_view name, std::function<void(bool)> answered,
             std::string_view filled = {}) const;
    void ask_text(const std::string& text, std::function<void(bool)> answered) const;

    /// Hears -1 for nobody. Beside those who are given away stands whether they are male.
    void choose_member(std::function<void(int)> chosen, bool given_away = false) const;

    Gen2SaveMon& member(int index) const;
    std::string name_of(const Gen2SaveMon& mon) const;
    void cry(const Gen2SaveMon& mon) const;

    /// Until a sound has ended. What was said last stands there meanwhile.
    void listen(Then then) const;

    void end(int script_value = 1) const;

    /// Ends with a last text, which stands there until the script takes it away.
    void end_with(std::string_view name, std::string_view filled = {}, int script_value = 1) const;
};

/// A screen on which nothing lies yet but talks can begin.
std::unique_ptr<MenuScreen> open_talk(const MenuWorld& game);

/// The naming keyboard as a part of a menu. `named` hears what was typed.
class NamingPart : public MenuPart {
public:
    struct Entry {
        std::string text;
        Bytes codes; ///< as letters keep it
    };
    using Named = std::function<void(const Entry&)>;

    NamingPart(MenuScreen& menu, const NamingRequest& request, Named named);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    void close();

    Named named_;
    std::unique_ptr<NamingScreen> keyboard_; ///< null where the cartridge lacks its letters
    Connection closed_;
};

} // namespace tavrel
