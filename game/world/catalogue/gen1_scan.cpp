/*
 * Reads the scripts, texts, objects and prize menus of a first generation cartridge and yields its
 * checks together with the story. read() first learns which maps share a scene byte, then goes
 * through the maps one by one; read_map() hands each script to walk() with a Context of where and
 * when it runs. For each node walk() calls add_site(), which stores what is given, and
 * add_facts(), which notes flags, scenes and gates, both judging by the path of branches that led
 * there. map_ names the map being read and must be set before any of this.
 */
#include <algorithm>

#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/nodes/script_node.h"
#include "game/world/catalogue/scans.h"
#include "game/world/catalogue/script_path.h"
#include "game/world/gen1/sites.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/state/engine_flags.h"

namespace tavrel {

namespace {

using Kind = Condition::Kind;

/// Variants of a place are numbered in the order in which scripts reach it, so this one stays.
constexpr Arm ARMS[] = {Arm::THEN,       Arm::ELSE,        Arm::OK,   Arm::FULL,  Arm::YES,
                        Arm::NO,         Arm::DONE,        Arm::GOT,  Arm::OTHER, Arm::TRASH,
                        Arm::FIRST_LOCK, Arm::SECOND_LOCK, Arm::RESET};

// Stricter than matches() in the catalogue: a field that just one of the rows has makes them
// differ, whereas there a field missing from the values is ignored.
bool same_site(const Record& one, const Record& other) {
    return std::ranges::all_of(SITE_FIELDS, [&](std::string_view field) {
        return value_of(one, field) == value_of(other, field);
    });
}

class Gen1Scan {
public:
    explicit Gen1Scan(const GameData& data) : data_(data) {}

    CheckRows read() {
        // This pass must be complete before scripts are read, since a script may set the scene of
        // a map that comes later in the list, and scene_of() needs all the owners of its byte.
        for (const Gen2WorldMap& map : data_.maps().world_maps()) {
            each_node(nodes_from(map.scripts.entry), [&](const ScriptNode& node) {
                if (node.op == NodeOp::MAP_SCRIPT_TABLE) {
                    owners_[byte_of(node)].insert(map.number);
                }
            });
        }
        for (const Gen2WorldMap& map : data_.maps().world_maps()) {
            map_ = &map;
            read_map(map);
        }
        add_prizes();
        Gen2WorldStory& story = rows_.story;
        story.add_objects(data_);
        story.add_gen1_flutes();
        story.merge_gates();
        for (const Gen2WorldMap& map : data_.maps().world_maps()) {
            for (const ObjectEvent& object : map.events.objects) {
                if (object.toggle_index >= 0 && object.toggle_on) {
                    add_once(story.initial, {Kind::TOGGLE, object.toggle_index});
                }
            }
        }
        // The rows are moved out, so a scan serves for one read().
        return std::move(rows_);
    }

private:
    /// From where and when a script runs.
    struct Context {
        std::vector<StoryPlace> at;
        Conditions holds;
        bool sends_back = false; ///< its walks keep the player off cells
        const HiddenEvent* hidden = nullptr;
    };
    using Scopes = std::vector<const NodeList*>;

    static int byte_of(const ScriptNode& node) {
        return node.has(Node::BYTE) ? node.get(Node::BYTE) : -1;
    }

    void read_map(const Gen2WorldMap& map) {
        // Texts are numbered from 1, as the objects refer to them, so the first value gets id 1.
        int text_id = 0;
        for (const Value& value : map.texts) {
            ++text_id;
            read_text(as_record(value), speakers(text_id));
            add_mart(as_record(value), text_id);
        }
        for (const auto& [address, texts] : map.alternate_texts) {
            for (const Value& value : texts) {
                // speakers() finds people by text number, which is not known here, so these run
                // without a speaker's place or conditions.
                read_text(as_record(value), {});
            }
        }
        for (const HiddenEvent& event : map.events.hidden_events) {
            read_script(list_of(event.row, "script"),
                        {.at = {{map.id(), event.cell}}, .hidden = &event});
        }
        read_script(map.scripts.entry, {.sends_back = true});
        for (const Value& value : map.scripts.states) {
            const int state = small_int_of(as_record(value), "id");
            // A state runs while the map is in that scene, so the scene is known throughout. Of
            // the states, only the walks in state 0 count as sending the player back; those of
            // later states give no gate.
            read_script(list_of(as_record(value), "nodes"),
                        {.holds = {Condition::scene(map.id(), state)}, .sends_back = state == 0});
        }
        for (const MapScripts::Callback& callback : map.scripts.callbacks) {
            read_script(as_list(callback.nodes), {.sends_back = true});
        }
        // The index counts the objects that give nothing too, since it becomes part of the check's
        // id: if only the third object is an item, its index is 2.
        int index = 0;
        for (const ObjectEvent& object : map.events.objects) {
            const Conditions anytime;
            if (object.item > 0) {
                add_event(CheckKind::ITEM, SiteSource::OBJECT, index, {{map.id(), object.cell}},
                          anytime, {{"item", object.item}, {"quantity", 1}, {"hidden", false}});
            } else if (object.species > 0 && object.trainer_class == 0) {
                add_event(CheckKind::STATIC, SiteSource::OBJECT, index, {{map.id(), object.cell}},
                          anytime, {{"species", object.species}, {"level", object.level}});
            }
            ++index;
        }
    }

    /// Who says a text. If it is somebody who comes later, his coming is known.
    Context speakers(int text_id) const {
        Context context;
        for (const ObjectEvent& object : map_->events.objects) {
            if (object.text == text_id) {
                context.at.push_back({map_->id(), object.cell});
                // An object that is off at first must have been switched on before it can speak,
                // so its toggle is known to hold.
                if (object.toggle_index >= 0 && !object.toggle_on) {
                    context.holds.emplace_back(Kind::TOGGLE, object.toggle_index);
                }
            }
        }
        for (const BackgroundEvent& event : map_->events.bg_events) {
            if (event.text == text_id) {
                context.at.push_back({map_->id(), event.cell});
            }
        }
        // With two speakers either may have been spoken to, so the toggle of one proves nothing
        // and is dropped; with none there is nothing to drop.
        if (context.at.size() != 1) {
            context.holds.clear();
        }
        return context;
    }

    /// A trainer's goes on before the fight, once he is beaten, and when he is spoken to later.
    void read_text(const Record& text, const Context& context) {
        // Each script starts from an empty path, so what a branch of one proved is not taken as
        // known in the next.
        read_script(list_of(text, "script"), context);
        const Record& trainer = record_of(text, "trainer");
        read_script(list_of(trainer, "before_script"), context);
        read_script(list_of(trainer, "end_script"), context);
        read_script(list_of(trainer, "after_script"), context);
    }

    void read_script(const List& script, const Context& context) {
        // The list must live through the whole walk, as path and scopes keep plain pointers into
        // it.
        const NodeList nodes = nodes_from(script);
        ScriptPath path;
        Scopes scopes;
        walk(nodes, context, path, scopes);
    }

    // Goes depth first. scopes holds the lists from the outermost to the current one, and path
    // holds the arms taken; each push has its pop, so an arm does not inherit what the one before
    // it proved.
    void walk(const NodeList& nodes, const Context& context, ScriptPath& path, Scopes& scopes) {
        scopes.push_back(&nodes);
        for (const NodePtr& pointer : nodes) {
            const ScriptNode& node = *pointer;
            add_site(node, context, path, scopes);
            add_facts(node, context, path, nodes);
            // A branch may test a flag that was read by an earlier node; the step then carries
            // that node along, so that the path still tells which flag was meant.
            const ScriptNode* noted = node.op == NodeOp::BRANCH && node.has(Node::SNAPSHOT)
                                          ? noted_flag(scopes, node.get(Node::SNAPSHOT))
                                          : nullptr;
            for (const Arm arm : ARMS) {
                if (const NodeList* inner = node.arm(arm)) {
                    path.push_back({&node, arm == Arm::THEN, noted});
                    walk(*inner, context, path, scopes);
                    path.pop_back();
                }
            }
            // Rows of a node may have scripts of their own. nodes_from() makes a temporary list
            // that lasts until walk() returns, by which time its pointer is off scopes again.
            for (const Value& row : node.get(Node::ROWS)) {
                if (const List& then = list_of(as_record(row), "then"); !then.empty()) {
                    path.push_back({&node, false});
                    walk(nodes_from(then), context, path, scopes);
                    path.pop_back();
                }
            }
        }
        scopes.pop_back();
    }

    static const ScriptNode* noted_flag(const Scopes& scopes, int snapshot) {
        // Searches from the innermost list outward and each list from its end, and the first test
        // with this snapshot decides. One marked EITHER ends the search with null instead of
        // letting it go on to another test.
        for (auto scope = scopes.rbegin(); scope != scopes.rend(); ++scope) {
            for (auto node = (*scope)->rbegin(); node != (*scope)->rend(); ++node) {
                if ((*node)->op == NodeOp::FLAG_TEST && (*node)->get(Node::SNAPSHOT) == snapshot) {
                    return !(*node)->has(Node::EITHER) ? node->get() : nullptr;
                }
            }
        }
        return nullptr;
    }

    Conditions known_at(const ScriptPath& path, const Context& context, bool missing_items) const {
        Conditions known;
        // Conditions from the path come first, then those of the context, each once. Only gates
        // ask with missing_items.
        for (const PathStep& step : path) {
            add_known(known, step, missing_items);
        }
        for (const Condition condition : context.holds) {
            add_once(known, condition);
        }
        return known;
    }

    std::vector<StoryPlace> places_of(const ScriptPath& path, const Context& context) const {
        std::vector<StoryPlace> places;
        // Cells known from the path are the most exact answer; failing those come the places of
        // the context, and at last the whole map.
        for (const Cell cell : cells_of(path)) {
            places.push_back({map_->id(), cell});
        }
        return !places.empty()       ? places
               : !context.at.empty() ? context.at
                                     : std::vector{StoryPlace{map_->id()}};
    }

    // What is given

    void add_site(const ScriptNode& node, const Context& context, const ScriptPath& path,
                  const Scopes& scopes) {
        // Hidden items are numbered by map and event, not by the address of the command, so this
        // comes before the test for SITE.
        if (node.op == NodeOp::GIVE_ITEM && node.has(Node::HIDDEN_ITEM)) {
            add_event(
                CheckKind::ITEM, SiteSource::HIDDEN, node.get(Node::HIDDEN_ITEM),
                places_of(path, context), known_at(path, context, false),
                {{"item", node.get(Node::ITEM)},
                 {"quantity", 1},
                 {"hidden", true},
                 {"engine_flag",
                  context.hidden ? small_int_of(context.hidden->row, "hidden_item_flag") : 0}});
            return;
        }
        if (!node.has(Node::SITE) || node.get(Node::SITE) < 0) {
            return;
        }
        const auto add = [&](CheckKind kind, Record row, Condition more = {}) {
            Conditions known = known_at(path, context, false);
            if (more) {
                add_once(known, more);
            }
            store(kind, site_address(node), places_of(path, context), known, std::move(row));
        };
        switch (node.op) {
            case NodeOp::GIVE_MIRELK:
                if (node.get(Node::SPECIES) >= 1) {
                    Record row{{"species", node.get(Node::SPECIES)},
                               {"level", node.get(Node::LEVEL)},
                               {"item", 0},
                               {"price", 0}};
                    // The kind must be settled before row is moved, as creature_kind() also writes
                    // the price and the linked addresses into it.
                    const CheckKind kind = creature_kind(node, path, scopes, row);
                    add(kind, std::move(row));
                }
                return;
            case NodeOp::GIVE_ITEM:
                return add(CheckKind::ITEM, {{"item", node.get(Node::ITEM)},
                                             {"quantity", std::max(node.get(Node::COUNT), 1)},
                                             {"price", 0},
                                             {"hidden", false}});
            case NodeOp::WILD_BATTLE:
                return add(CheckKind::STATIC, {{"species", node.get(Node::SPECIES)},
                                               {"level", node.get(Node::LEVEL)}});
            case NodeOp::TRADE: {
                // An unknown trade leaves species 0, which CheckRows::add() refuses.
                const NpcTrade* trade = data_.facilities().npc_trade(node.get(Node::TRADE_ID));
                return add(CheckKind::TRADE,
                           {{"trade", node.get(Node::TRADE_ID)},
                            {"species", trade ? trade->offered_species : 0},
                            {"requested_species", trade ? trade->requested_species : 0}});
            }
            case NodeOp::HOLLICKS_AIDE:
                // The number of species owned is asked by the node itself and is no step on the
                // path, so it is passed as an extra condition.
                return add(CheckKind::ITEM,
                           {{"item", node.get(Node::ITEM)},
                            {"quantity", 1},
                            {"price", 0},
                            {"hidden", false}},
                           {Kind::OWNED, node.get(Node::REQUIREMENT)});
            case NodeOp::FLAG:
                if (const int badge = badge_of(node); badge >= 0 && node.get(Node::SET)) {
                    add(CheckKind::BADGE,
                        {{"badge", badge}, {"engine_flag", node.get(Node::FLAG)}});
                }
                return;
            default:
                return;
        }
    }

    /// A creature may be paid for, or be the first one that the player chooses.
    static CheckKind creature_kind(const ScriptNode& node, const ScriptPath& path,
                                   const Scopes& scopes, Record& row) {
        // A prize is a creature whose OK arm spends the same amount that a HAS_MONEY on the path
        // asked for: 500 asked and 500 spent give price 500 and the addresses of both commands.
        // This is tried before the search for a starter, so a creature that is paid for does not
        // become one.
        const auto site = [](const ScriptNode& at) {
            return at.has(Node::SITE) ? site_address(at).address : -1;
        };
        const NodeList* taken = node.arm(Arm::OK);
        for (const NodePtr& spending : taken ? *taken : NodeList()) {
            if (spending->op != NodeOp::SPEND_MONEY || spending->get(Node::AMOUNT) <= 0) {
                continue;
            }
            for (const PathStep& step : path) {
                if (step.node->op == NodeOp::HAS_MONEY &&
                    step.node->get(Node::PRICE) == spending->get(Node::AMOUNT)) {
                    row["price"] = step.node->get(Node::PRICE);
                    row["ask_address"] = site(*step.node);
                    row["spend_address"] = site(*spending);
                    return CheckKind::PRIZE;
                }
            }
        }
        // Looks only at nodes directly in the enclosing lists, not inside their other arms, so a
        // SET_STARTER in a neighbouring arm does not count.
        for (const NodeList* scope : scopes) {
            for (const NodePtr& other : *scope) {
                if (other->op == NodeOp::SET_STARTER && other->get(Node::WHO) == "player") {
                    // Without an address no link could lead from that command to this row, so the
                    // creature passes as a gift.
                    if (!other->has(Node::SITE)) {
                        return CheckKind::GIFT;
                    }
                    row["starter_address"] = site(*other);
                    return CheckKind::STARTER;
                }
            }
        }
        return CheckKind::GIFT;
    }

    int badge_of(const ScriptNode& node) const {
        return node.get(Node::ENGINE)
                   ? badge_of_flag(node.get(Node::FLAG), data_.is_quenloe_profile())
                   : -1;
    }

    void place(Record& row, const std::vector<StoryPlace>& at, const Conditions& known) const {
        row["map"] = List{map_->group, map_->number};
        row["requires"] = requirements_of(known);
        // A cell is stored only if there is a single candidate; with several the row keeps just
        // its map.
        if (at.size() == 1 && !at.front().whole_map()) {
            row["cell"] = List{at.front().cell.x, at.front().cell.y};
        }
    }

    void store(CheckKind kind, BankedAddress site, const std::vector<StoryPlace>& at,
               const Conditions& known, Record row) {
        row["bank"] = site.bank;
        row["address"] = site.address;
        place(row, at, known);
        // The same command can be reached with different goods, each of which gets a variant:
        // species 4, then 7, become variants 0 and 1, and a second 4 ends at variant 0. Taking the
        // first free number is what lets gen1_site() stop at the first gap. Once
        // GEN1_CHECK_VARIANTS are in use, further goods are not stored.
        for (int variant = 0; variant < GEN1_CHECK_VARIANTS; ++variant) {
            const std::int64_t id = gen1_check_id(kind, site.bank, site.address, variant);
            const auto there = rows_.rows.find(id);
            if (there == rows_.rows.end()) {
                rows_.add(data_, kind, id, std::move(row));
                return;
            }
            // The earlier row stays as it is, with the place and conditions of the first way
            // found.
            if (same_site(*there->second, row)) {
                return;
            }
        }
    }

    void add_event(CheckKind kind, SiteSource source, int index, const std::vector<StoryPlace>& at,
                   const Conditions& known, Record row) {
        row["event_index"] = index;
        place(row, at, known);
        // There are no variants here: an event that is met again keeps its first row, because
        // add() refuses a known id.
        rows_.add(data_, kind, event_check_id(kind, static_cast<int>(source), map_->number, index),
                  std::move(row));
    }

    void add_mart(const Record& text, int text_id) {
        if (small_int_of(text, "command") != Gen1Layout::TEXT_SCRIPT_MART) {
            return;
        }
        List items;
        for (const Value& value : list_of(text, "items")) {
            if (const int item = as_small_int(value); item > 0) {
                items.emplace_back(
                    Record{{"item", item}, {"price", data_.items().item(item).price}});
            }
        }
        add_event(CheckKind::SHOP, SiteSource::TEXT, text_id - 1, {{map_->id()}}, {},
                  {{"text", text_id}, {"items", std::move(items)}});
    }

    void add_prizes() {
        const auto sells_prizes = [](const Value& text) {
            return small_int_of(as_record(text), "command") == Gen1Layout::TEXT_SCRIPT_PRIZE_VENDOR;
        };
        const auto& maps = data_.maps().world_maps();
        const auto hall = std::ranges::find_if(maps, [&](const Gen2WorldMap& map) {
            return std::ranges::any_of(map.texts, sells_prizes);
        });
        if (hall == maps.end()) {
            return;
        }
        // place() and add_event() take the map from here, which after the main loop is still the
        // last one read.
        map_ = &*hall;
        int menu = 0;
        for (const Value& value : data_.household().prize_menus()) {
            const bool machines = flag_of(as_record(value), "tms");
            // The index starts at prize_index() of the menu and rises with its rows. The menu
            // number rises for an empty menu too, so the ids of the menus after it do not shift.
            int index = prize_index(menu++, 0);
            for (const Value& prize : list_of(as_record(value), "rows")) {
                const Record& sold = as_record(prize);
                const int goods = small_int_of(sold, "item");
                Record row{{"price", small_int_of(sold, "cost")}, {"item", machines ? goods : 0}};
                if (!machines) {
                    row["species"] = goods;
                    row["level"] = small_int_of(sold, "level");
                }
                add_event(CheckKind::PRIZE, SiteSource::PRIZE, index++, {{map_->id()}}, {},
                          std::move(row));
            }
        }
    }

    // What changes the world

    void add_facts(const ScriptNode& node, const Context& context, const ScriptPath& path,
                   const NodeList& siblings) {
        if (node.op == NodeOp::WALK) {
            const std::vector<Cell> cells = cells_of(path);
            // A walk makes a gate only in a script that sends the player back and only if the path
            // names cells: those are closed while everything that the path proves holds, missing
            // items included.
            if (context.sends_back && !cells.empty()) {
                rows_.story.gates.push_back(
                    {map_->id(), cells, {known_at(path, context, true)}, true});
                // Scenes that are set next to such a walk go with the turning back itself and are
                // kept apart as transient.
                for (const NodePtr& sibling : siblings) {
                    if (const Condition scene = scene_of(*sibling)) {
                        rows_.story.transient.insert(scene);
                    }
                }
            }
        } else if (node.op == NodeOp::BADGE_GUARDS) {
            add_checkpoint(node);
        } else if (const Condition fact = fact_of(node)) {
            rows_.story.add_setter({fact}, known_at(path, context, false),
                                   places_of(path, context));
        }
    }

    Condition fact_of(const ScriptNode& node) const {
        // Flags of badges are left out, as add_site() makes checks of them.
        if (node.op == NodeOp::FLAG && badge_of(node) < 0) {
            const Condition set = flag_condition(node, node.get(Node::FLAG));
            return node.get(Node::SET) ? set : !set;
        }
        if (node.op == NodeOp::TOGGLE_OBJECT && node.has(Node::INDEX)) {
            const Condition shown(Kind::TOGGLE, node.get(Node::INDEX));
            return node.get(Node::HIDDEN) ? !shown : shown;
        }
        return scene_of(node);
    }

    /// The scene that a script leaves a map in. Several maps may share a byte; then only this one
    /// can be meant.
    Condition scene_of(const ScriptNode& node) const {
        if (node.op != NodeOp::SET_MAP_SCRIPT || !node.has(Node::VALUE)) {
            return {};
        }
        // Suppose maps 3 and 8 share a byte: a script of map 3 means map 3, while one of map 5
        // could mean either and gives nothing. If only map 8 has the byte, a script of map 5 means
        // map 8.
        const auto found = owners_.find(byte_of(node));
        const bool own = found != owners_.end() && found->second.contains(map_->number);
        if (!own && (found == owners_.end() || found->second.size() != 1)) {
            return {};
        }
        return Condition::scene({map_->group, own ? map_->number : *found->second.begin()},
                                node.get(Node::VALUE));
    }

    /// Guards on a road, each of whom closes a row of cells until he has seen a badge.
    void add_checkpoint(const ScriptNode& node) {
        const Ground ground(data_, *map_);
        for (const Value& value : node.get(Node::ROWS)) {
            const Record& row = as_record(value);
            const int y = Node::read(row, Node::Y);
            std::vector<Cell> cells;
            for (int x = 0; x < map_->collision_width; ++x) {
                // In the row PAST_Y the cells from PAST_X onward stay open: with PAST_Y 8 and
                // PAST_X 10, a guard at y = 8 closes x = 0 to 9 at most, and one at another y may
                // close the full width.
                const bool past = y == node.get(Node::PAST_Y) && x >= node.get(Node::PAST_X);
                if (!past && standable_at(ground, {x, y})) {
                    cells.push_back({x, y});
                }
            }
            const Condition seen(Kind::EVENT, Node::read(row, Node::FLAG));
            // The gate is shut while the guard's event is not set, and each guard has a gate of
            // his own.
            rows_.story.gates.push_back({map_->id(), cells, {{!seen}}});
        }
    }

    const GameData& data_;
    const Gen2WorldMap* map_ = nullptr;   ///< that is read
    std::map<int, std::set<int>> owners_; ///< maps by the byte that holds their scene
    CheckRows rows_;
};

} // namespace

CheckRows scan_gen1_checks(const GameData& data) {
    return Gen1Scan(data).read();
}

} // namespace tavrel
