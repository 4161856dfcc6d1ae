#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/mods/host/rule_providers.h"
#include "game/mods/world/shiny_sparkle.h"
#include "game/render/world/world_scene.h"
#include "game/world/overworld/encounters/encounters.h"

namespace tavrel {

class ModWorld;

/// Wild creatures that stand on the map instead of hiding in the grass. Mods choose them among
/// those that live there; the game lets them walk, and the player meets whoever he walks into.
class ModEncounters {
public:
    static constexpr int MAX_ENTRIES = 32;

    ModEncounters(const ModRuleProviders& rules, ModWorld& world) : rules_(rules), world_(world) {}

    bool active() const { return rules_.is_answered(ModRule::VISIBLE_ENCOUNTERS); }

    /// The map has changed: everybody is gone.
    void show_map();
    void leave(); ///< the game is left
    void advance_frame();
    void add_figures(WorldScene& scene) const;

    /// Who is seen, for renderers of mods.
    List rows() const;

    /// Whom the player meets on a cell: "species", "level" and "dvs". Empty: nobody.
    Record meet(Cell cell);
    void battle_ended(const Record& ended);

private:
    struct Entry {
        std::string provider, id;
        Cell cell;
        int facing = 0, species = 0, level = 0, dvs = 0;
        EncounterMethod method = EncounterMethod::GRASS;
        bool shiny = false;
        bool pulse = false;  ///< it glitters if it can
        bool hidden = false; ///< kept away by a repel, but in the way
        Palette colors;      ///< with its glow
        Cell step;
        int passes = 0; ///< left of the step

        bool stands_on(Cell place) const {
            return cell == place || (passes > 0 && cell + step == place);
        }
    };
    /// What providers know of the map.
    struct Surroundings {
        MapId map;
        VisibleEncounterCells cells;
        std::vector<ActiveTable> tables;
        std::set<Cell> occupied;
        Cell player;
        int facing = 0;
        int reach = -1;
        EncounterTablesKey key;
    };

    void reset();
    bool look_around();
    void tell_providers() const;
    void collect();
    std::optional<Entry> read(const std::string& provider, const Record& row) const;
    std::nullopt_t drop(const std::string& provider, const char* why) const;
    std::optional<EncounterMethod> method_at(Cell cell) const;
    bool lives_here(const Entry& entry) const;
    std::optional<WorldScene::Figure> figure_of(const Entry& entry) const;
    bool begin_step(Entry& entry, Cell direction, const std::vector<Entry>& others) const;
    Palette colors_of(const Entry& entry, const Record& glow) const;

    const ModRuleProviders& rules_;
    ModWorld& world_;
    std::optional<Surroundings> seen_;
    int generation_ = 0;
    std::vector<Entry> entries_;
    ShinySparkle sparkle_;
    std::map<std::string, Cell> landed_; ///< until the provider says so itself
    std::string met_, met_provider_;     ///< of the battle under way
};

} // namespace tavrel
