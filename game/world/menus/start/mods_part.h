#pragma once

#include <string>
#include <vector>

#include "game/core/mods/mod_settings.h"
#include "game/render/page/services/start_menu_page.h"
#include "game/world/menus/menu_part.h"

namespace tavrel {

class ModHooks;

/// The settings of mods by categories, and the choice of a renderer.
class ModsPart : public MenuPart {
public:
    /// Where the player is. The START menu remembers it.
    struct Place {
        std::vector<std::string> path; ///< categories
        std::vector<int> trail;        ///< the rows that led there
        int cursor = 0;
    };

    ModsPart(MenuScreen& menu, const Gen2StartMenuPage& page, Place& place);

    /// Whether there is anything to set.
    static bool has_rows(ModHooks& mods);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    struct Row {
        enum Kind { VIEW, CATEGORY, MOD } kind;
        std::string label, mod;
    };
    std::vector<Row> rows() const;
    void turn_view(int step);
    void choose(const Row& row);
    void go_back();

    const Gen2StartMenuPage& page_;
    Place& place_;
};

/// The settings of one mod.
class ModSettingsPart : public MenuPart {
public:
    ModSettingsPart(MenuScreen& menu, const Gen2StartMenuPage& page, std::string mod);

    bool press(Button button) override;
    bool repeats(Button /*direction*/) const override { return true; }
    std::vector<Layer> layers(const MenuOver& over) const override;

private:
    ModSettings& settings() const;

    const Gen2StartMenuPage& page_;
    std::string mod_;
    int cursor_ = 0;
};

} // namespace tavrel
