/*
 * Keeps the creatures that mods' rule providers place on the current map and walks them. Each
 * frame, advance_frame() moves the steps under way, refreshes seen_, sends it to the providers as
 * context if it changed, and lets collect() rebuild entries_ from their rows. Rows are checked
 * against seen_, so nothing may be read before look_around() has filled it. Drawing, the rows for
 * renderers and meetings then work from entries_. A meeting is remembered until battle_ended()
 * reports it to the provider it came from.
 */
#include "game/mods/world/mod_encounters.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/growth/stats.h"
#include "game/mods/world/mod_world.h"
#include "game/render/world/draw_rows.h"
#include "game/save/save_data.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/view.h"
#include "game/world/screen/battles/wild_meetings.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// A glow's amount is rounded to eighths: 0.3 gives round(2.4) / 8 = 0.25. A slowly changing amount
// thus yields few different palettes, and collect() asks for a redraw only when the rounded
// colours differ.
constexpr int GLOW_STEPS = 8;

// The fields and forms that read() hands to advise_on_fields(). "shiny" is absent on purpose: a
// row that has it is dropped.
constexpr ModRuleProviders::Field ROW_FIELDS[] = {
    {"id", FieldForm::TEXT},      {"cell", FieldForm::NUMBERS}, {"species", FieldForm::NUMBER},
    {"level", FieldForm::NUMBER}, {"dvs", FieldForm::NUMBER},   {"facing", FieldForm::NUMBER},
    {"step", FieldForm::NUMBERS}, {"glow", FieldForm::TABLE},   {"pulse", FieldForm::FLAG}};

List place(Cell cell) {
    return {cell.x, cell.y};
}

template <typename Cells>
List places(const Cells& cells) {
    List list;
    for (const Cell& cell : cells) {
        list.push_back(place(cell));
    }
    return list;
}

} // namespace

// The same map id keeps creatures, steps and landings. Before the first look_around() seen_ is
// empty, so this resets again and only raises generation_.
void ModEncounters::show_map() {
    if (seen_ && seen_->map == world_.stage()->world.map->id()) {
        return; // it is only shown again
    }
    reset();
}

// reset() does not touch met_, so a battle can still be reported after the map changed. Leaving
// the game forgets it as well.
void ModEncounters::leave() {
    reset();
    met_.clear();
}

// generation_ is part of the context, so a provider can tell by the higher number that its former
// creatures are gone. The emptied seen_ makes the next look_around() gather everything and report
// a change.
void ModEncounters::reset() {
    entries_.clear();
    sparkle_ = {};
    landed_.clear();
    seen_.reset();
    ++generation_;
}

/// Whether anything of what providers know is different now.
bool ModEncounters::look_around() {
    Overworld& world = world_.stage()->world;
    const int reach = encounter_reach_revision(world);
    const EncounterTablesKey key = encounter_tables_key(world);
    // New content in the key drops the creatures too, while any other difference in it only
    // fetches the tables again below. This has to come before `anew` is worked out, because
    // reset() empties seen_.
    if (seen_ && seen_->key.content != key.content) {
        reset();
    }
    const bool anew = !seen_;
    if (anew) {
        seen_ = Surroundings{.map = world.map->id()};
    }
    Surroundings& seen = *seen_;
    bool changed = anew;
    // The cells are gathered again only when the reach revision moved, and the tables only when
    // their key did.
    if (anew || seen.reach != reach) {
        seen.reach = reach;
        seen.cells = visible_encounter_cells(world);
        changed = true;
    }
    if (anew || seen.key != key) {
        seen.key = key;
        seen.tables = active_encounter_tables(world);
        changed = true;
    }
    // There is no revision for occupied cells, so the set is built on each call and compared by
    // value. It is moved into seen_ only after that comparison.
    std::set<Cell> occupied = taken_cells(world);
    if (seen.player != world.player.cell || seen.facing != world.player.facing ||
        seen.occupied != occupied) {
        seen.player = world.player.cell;
        seen.facing = world.player.facing;
        seen.occupied = std::move(occupied);
        changed = true;
    }
    return changed;
}

// Needs a filled seen_, so it is called only after look_around(). Without a save the run seed is
// 0.
void ModEncounters::tell_providers() const {
    const WorldStage& stage = *world_.stage();
    Record tables;
    for (const ActiveTable& table : seen_->tables) {
        List slots;
        for (const Gen2WorldEncounter::Slot& slot : table.slots) {
            slots.push_back(Record{{"species", slot.species},
                                   {"min_level", slot.min_level},
                                   {"max_level", slot.max_level},
                                   {"chance", slot.chance}});
        }
        tables[name_of(table.method)] = Record{{"source", name_of(table.source)}, {"slots", slots}};
    }
    const MapId map = stage.world.map->id();
    const Record context{
        {"map", List{map.group, map.number}},
        {"eligible",
         Record{{"grass", places(seen_->cells.grass)}, {"surf", places(seen_->cells.surf)}}},
        {"occupied", places(seen_->occupied)},
        {"tables", tables},
        {"player", Record{{"cell", place(seen_->player)}, {"facing", seen_->facing}}},
        {"run_seed", stage.save() ? stage.save()->run_seed : 0},
        {"generation", generation_}};
    // The loop runs over a copy of the list, so it would stay valid even if a provider's answer
    // changed what is registered.
    for (const auto& provider : std::vector(rules_.of(ModRule::VISIBLE_ENCOUNTERS).entries)) {
        provider.what.ask("set_context", {context});
    }
}

void ModEncounters::advance_frame() {
    WorldStage& stage = *world_.stage();
    if (!active()) {
        if (!entries_.empty()) { // their mod has stopped for good
            reset();
            stage.redraw = true;
        }
        return;
    }
    // A creature keeps the cell it started from until its last pass, and only then is the step
    // added. The landing is noted because the provider's next row may still name the old cell,
    // which would pull the creature back.
    if (stage.pass.now && objects_may_move(stage)) {
        for (Entry& entry : entries_) {
            if (entry.passes > 0) {
                stage.redraw = stage.pass.moved = true;
                if (--entry.passes == 0) {
                    entry.cell += entry.step;
                    landed_[entry.id] = entry.cell;
                }
            }
        }
    }
    // The context goes out before the providers' own advance_frame, so they decide on the
    // surroundings of this frame.
    if (look_around()) {
        tell_providers();
    }
    for (const auto& provider : std::vector(rules_.of(ModRule::VISIBLE_ENCOUNTERS).entries)) {
        provider.what.ask("advance_frame");
    }
    collect();
    // Checked after collect(), so the sparkle ends in the same frame in which its creature is no
    // longer among the entries.
    const auto glitters = [&](const Entry& entry) { return sparkle_.surrounds(entry.id); };
    if (std::ranges::none_of(entries_, glitters)) {
        sparkle_.end();
    }
    stage.redraw |= sparkle_.advance_frame(stage);
}

// Grass is searched first, so a cell in both lists counts as grass. No value means that the cell
// is not eligible.
std::optional<EncounterMethod> ModEncounters::method_at(Cell cell) const {
    if (std::ranges::find(seen_->cells.grass, cell) != seen_->cells.grass.end()) {
        return EncounterMethod::GRASS;
    }
    return std::ranges::find(seen_->cells.surf, cell) != seen_->cells.surf.end()
               ? std::optional(EncounterMethod::SURF)
               : std::nullopt;
}

/// Whoever was let in before may stay when the tables change.
bool ModEncounters::lives_here(const Entry& entry) const {
    // Level bounds are inclusive: a slot from 2 to 5 takes level 5 but not 6. If no table of the
    // entry's method fits, an entry of the last frame with the same id, method, species and level
    // is enough. That works because collect() fills a separate list and entries_ still holds the
    // old one.
    const auto fits = [&](const Gen2WorldEncounter::Slot& slot) {
        return slot.species == entry.species && slot.min_level <= entry.level &&
               entry.level <= slot.max_level;
    };
    return std::ranges::any_of(seen_->tables,
                               [&](const ActiveTable& table) {
                                   return table.method == entry.method &&
                                          std::ranges::any_of(table.slots, fits);
                               }) ||
           std::ranges::any_of(entries_, [&](const Entry& known) {
               return known.id == entry.id && known.method == entry.method &&
                      known.species == entry.species && known.level == entry.level;
           });
}

Palette ModEncounters::colors_of(const Entry& entry, const Record& glow) const {
    Palette colors = world_.stage()->data.creatures().palette(entry.species, entry.shiny);
    const List& light = list_of(glow, "color");
    // An amount of 0.05 gives round(0.4) = 0 and leaves the colours as they are, as does a light
    // with fewer than three parts.
    const double amount =
        std::round(std::clamp(real_of(glow, "amount"), 0.0, 1.0) * GLOW_STEPS) / GLOW_STEPS;
    if (light.size() < 3 || !(amount > 0)) {
        return colors;
    }
    // Moves a channel part of the way to the light: from 0.2 towards 1.0 with amount 0.5 gives
    // 0.6.
    const auto towards = [&](float& channel, std::size_t part) {
        channel += static_cast<float>((as_real(light[part]) - channel) * amount);
    };
    // Starts at 1, so the first colour of the palette never takes the glow.
    for (std::size_t i = 1; i < colors.size(); ++i) {
        towards(colors[i].r, 0);
        towards(colors[i].g, 1);
        towards(colors[i].b, 2);
    }
    return colors;
}

/// For the log: why somebody is not seen.
std::nullopt_t ModEncounters::drop(const std::string& provider, const char* why) const {
    // Returning nullopt lets read() log and give up in a single statement. collect() uses it for
    // the log alone.
    rules_.advise(ModRule::VISIBLE_ENCOUNTERS, provider,
                  std::string("a row of encounters() is dropped: ") + why);
    return std::nullopt;
}

// Turns a provider's row into an entry, or drops it with a reason. What the game knows of a walk
// comes before what the row says, so entries_ and landed_ must still be those of the last frame.
// The order matters: the final cell decides the method, and lives_here() needs that method.
std::optional<ModEncounters::Entry> ModEncounters::read(const std::string& provider,
                                                        const Record& row) const {
    Entry entry{.provider = provider,
                .id = text_of(row, "id"),
                .cell = cell_of(list_of(row, "cell")),
                .facing = std::clamp(small_int_of(row, "facing"), 0, 3),
                .species = small_int_of(row, "species"),
                .level = small_int_of(row, "level"),
                .dvs = small_int_of(row, "dvs")};
    rules_.advise_on_fields(ModRule::VISIBLE_ENCOUNTERS, provider, row, ROW_FIELDS);
    if (entry.id.empty()) {
        return drop(provider, "it needs id=");
    }
    if (has(row, "shiny")) {
        return drop(provider, "whether it is shiny follows from dvs= alone");
    }
    // The value has to fit into 16 bits. The shininess below is worked out from it.
    if (entry.dvs < 0 || entry.dvs > 0xFFFF) {
        return drop(provider, "dvs= goes from 0 to 65535");
    }
    // During a step the cell, the step and the passes left are carried over, and the row's own
    // cell is ignored. Otherwise each frame's fresh entry would start over.
    const auto before = std::ranges::find(entries_, entry.id, &Entry::id);
    if (before != entries_.end() && before->passes > 0) {
        entry.cell = before->cell;
        entry.step = before->step;
        entry.passes = before->passes;
        entry.facing = facing_of(entry.step, entry.facing);
    } else if (const auto landed = landed_.find(entry.id);
               landed != landed_.end() && landed->second != entry.cell) {
        // The provider still names another cell than the one its creature landed on. If it walked
        // from (4,4) to (5,4) and the row says (4,4), (5,4) counts.
        entry.cell = landed->second;
    }
    const auto method = method_at(entry.cell);
    if (!method) {
        return drop(provider, "its cell is not in context.eligible");
    }
    entry.method = *method;
    entry.shiny = Gen2Stats::is_shiny(entry.dvs);
    if (!lives_here(entry)) {
        return drop(provider, "context.tables has no such species and level there");
    }
    // Only a shiny creature can glitter, whatever the row asks for.
    entry.pulse = entry.shiny && flag_of(row, "pulse");
    entry.colors = colors_of(entry, record_of(row, "glow"));
    return entry;
}

/// Whether it can.
bool ModEncounters::begin_step(Entry& entry, Cell direction,
                               const std::vector<Entry>& others) const {
    // The target must have the same method as the entry, so a creature in the grass does not step
    // onto water. stands_on() also counts the cell that another one is walking to, so two never
    // head for the same place. A direction without a facing is refused.
    const Cell to = entry.cell + direction;
    const bool taken = std::ranges::any_of(
        others, [&](const Entry& other) { return other.id != entry.id && other.stands_on(to); });
    if (entry.passes > 0 || facing_of(direction) < 0 || method_at(to) != entry.method || taken ||
        seen_->occupied.contains(to) || to == seen_->player) {
        return false;
    }
    // The cell stays as it is here; advance_frame() adds the step when the passes have run out.
    entry.step = direction;
    entry.passes = STEP_PASSES_NPC_WALK;
    entry.facing = facing_of(direction);
    return true;
}

// Builds the new list beside entries_, because read() looks up last frame's walks there. Steps are
// begun only when all rows are in, so that each one is checked against everybody.
void ModEncounters::collect() {
    WorldStage& stage = *world_.stage();
    // -1 means that no repel is at work. With 20, a creature of level 19 is hidden and one of
    // level 20 is seen.
    const int lead = stage.world.state->values().repel_steps > 0 ? repel_level(stage.world) : -1;
    std::vector<Entry> entries;
    std::vector<std::pair<std::size_t, Cell>> steps;
    for (const auto& provider : std::vector(rules_.of(ModRule::VISIBLE_ENCOUNTERS).entries)) {
        for (const Value& value : provider.what.ask_list("encounters")) {
            const Record& row = as_record(value);
            // The limit is shared by all providers. The break ends only this provider's rows, so
            // the next one with a row is told as well.
            if (entries.size() >= MAX_ENTRIES) {
                rules_.advise(ModRule::VISIBLE_ENCOUNTERS, provider.id,
                              "no more than 32 creatures stand on the map");
                break;
            }
            auto entry = read(provider.id, row);
            if (!entry) {
                continue;
            }
            // The first row with an id wins, even over one from another provider.
            if (std::ranges::find(entries, entry->id, &Entry::id) != entries.end()) {
                drop(provider.id, "another one has its id");
                continue;
            }
            // The row itself now names the landing cell, so the provider has caught up and its
            // cells count again from the next frame on.
            if (const auto landed = landed_.find(entry->id);
                landed != landed_.end() && cell_of(list_of(row, "cell")) == landed->second) {
                landed_.erase(landed);
            }
            entry->hidden = lead > 0 && entry->level < lead;
            // The size before push_back() is the index of this entry. An index stays right when
            // the vector grows, where a pointer would not.
            if (has(row, "step")) {
                steps.emplace_back(entries.size(), cell_of(list_of(row, "step")));
            }
            entries.push_back(*std::move(entry));
        }
    }
    // Steps begin in the order of the rows, so the earlier of two gets a cell that both want.
    for (const auto& [index, direction] : steps) {
        stage.pass.moved |=
            begin_step(entries[index], direction, entries) && objects_may_move(stage);
    }
    // A landing left behind would move a later creature that came with the same id.
    std::erase_if(landed_, [&](const auto& landed) {
        return std::ranges::find(entries, landed.first, &Entry::id) == entries.end();
    });
    // Steps and passes are left out, since advance_frame() asks for a redraw itself while somebody
    // walks.
    const auto same = [](const Entry& a, const Entry& b) {
        return a.cell == b.cell && a.facing == b.facing && a.species == b.species &&
               a.hidden == b.hidden && a.colors == b.colors;
    };
    stage.redraw |= !std::ranges::equal(entries, entries_, same);
    entries_ = std::move(entries);
    for (const Entry& entry : entries_) {
        if (entry.pulse && !entry.hidden) {
            sparkle_.begin(stage, entry.id);
        }
    }
}

/// Nothing for one that is kept away or has no picture.
std::optional<WorldScene::Figure> ModEncounters::figure_of(const Entry& entry) const {
    const Overworld& world = world_.stage()->world;
    const SpriteData& sprites = world.data.sprites();
    WorldScene::Figure figure;
    figure.sprite = sprites.overworld_icon(sprites.mon_menu_icon(entry.species));
    if (entry.hidden || !figure.sprite) {
        return std::nullopt;
    }
    figure.kind = WorldScene::Figure::ACTOR;
    // The part of the step already done. If a step took 8 passes, with 6 left and a pass_fraction
    // of 0.5, it would be (8 - 6 + 0.5) / 8 = 0.3125. The fraction makes the walk smooth between
    // passes.
    const double way =
        entry.passes > 0
            ? (STEP_PASSES_NPC_WALK - entry.passes + world.pass_fraction) / STEP_PASSES_NPC_WALK
            : 0.0;
    figure.cells = {entry.cell.x + entry.step.x * way, entry.cell.y + entry.step.y * way};
    figure.pixel = {static_cast<int>(std::lround(figure.cells.x * CELL_PIXELS)),
                    static_cast<int>(std::lround(figure.cells.y * CELL_PIXELS))};
    figure.row = figure.cells.y;
    figure.facing = entry.facing;
    if (entry.passes > 0) {
        figure.span = {entry.cell, entry.cell + entry.step, way, name_of(StepKind::STEP)};
    }
    // Goes by the cell where the step began, until the creature has landed.
    if (in_grass(world, entry.cell)) {
        figure.grass = entry.cell;
    }
    figure.colors = entry.colors;
    return figure;
}

void ModEncounters::add_figures(WorldScene& scene) const {
    for (const Entry& entry : entries_) {
        if (auto figure = figure_of(entry)) {
            // The pixel is read here because the figure is moved into the scene right after.
            if (sparkle_.surrounds(entry.id)) {
                scene.pulse = sparkle_.picture(figure->pixel, entry.colors);
            }
            scene.figures.push_back(*std::move(figure));
        }
    }
}

// Built on figure_of(), so hidden creatures do not appear. During a step, "cell" is still the one
// it began from.
List ModEncounters::rows() const {
    List rows;
    for (const Entry& entry : entries_) {
        if (const auto figure = figure_of(entry)) {
            Record& row = rows.emplace_back(to_record(*figure)).get_object();
            row["id"] = entry.id;
            row["cell"] = place(entry.cell);
            row["species"] = entry.species;
            row["level"] = entry.level;
            row["dvs"] = entry.dvs;
            row["shiny"] = entry.shiny;
        }
    }
    return rows;
}

// A walker is met on both cells of its step: between (3,4) and (4,4), either will do. Hidden ones
// are passed over here, though they still block the steps of others.
Record ModEncounters::meet(Cell cell) {
    for (const Entry& entry : entries_) {
        if (!entry.hidden && entry.stands_on(cell)) {
            met_ = entry.id;
            met_provider_ = entry.provider;
            return {{"species", entry.species}, {"level", entry.level}, {"dvs", entry.dvs}};
        }
    }
    return {};
}

void ModEncounters::battle_ended(const Record& ended) {
    if (met_.empty()) {
        return;
    }
    // Emptied before the provider is asked, so a battle is reported once.
    const std::string id = std::exchange(met_, {});
    if (const ModObject* const provider =
            rules_.of(ModRule::VISIBLE_ENCOUNTERS).find(met_provider_)) {
        // Asks through a copy, which would outlast a change to the registered providers during the
        // call.
        ModObject(*provider).ask("battle_finished", {id, ended});
    }
}

} // namespace tavrel
