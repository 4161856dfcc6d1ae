/*
 * Shows the figures that mods put on the map, walks them about and serves what they ask for. Once
 * a frame the actors are advanced, walks under way move on, the sprite rows are read anew, new
 * requests are taken in and at most one waiting request is begun. While a row walks, the body in
 * its Walk decides where it stands, is drawn and blocks the way, and the row's own position counts
 * again once the walk is over. Texts and battles occupy text_ or battle_ until text_ended or
 * battle_ended reports back, and nothing further leaves the queue before then. Mods learn the
 * outcome through request_completed, while malformed rows are merely advised on.
 */
#include "game/mods/world/mod_actors.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/battle/rules/battle_type.h"
#include "game/battle/screen/screen_habits.h"
#include "game/core/sound/sound_port.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/reading.h"
#include "game/data/text/text_layout.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen2/layout/world/sprites.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/world/mod_world.h"
#include "game/render/world/draw_rows.h"
#include "game/world/overworld/ground/gen1_tiles.h"
#include "game/world/overworld/ground/ground.h"
#include "game/world/overworld/ground/hidden_items.h"
#include "game/world/overworld/ground/occupancy.h"
#include "game/world/overworld/view.h"
#include "game/world/screen/battles/battle_door.h"
#include "game/world/screen/battles/fight.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

constexpr int ICON_FRAME_FRAMES = 9, ICON_FRAMES = 2;
// Stands between the pages that text_of_pages joins, and so counts towards the length that
// take_request checks.
constexpr std::string_view PAGE_BREAK = "\uE000";

constexpr ModRuleProviders::Field SPRITE_FIELDS[] = {
    {"id", FieldForm::TEXT},      {"facing", FieldForm::NUMBER}, {"frame", FieldForm::NUMBER},
    {"emote", FieldForm::NUMBER}, {"solid", FieldForm::FLAG},    {"span", FieldForm::TABLE}};
constexpr ModRuleProviders::Field REQUEST_FIELDS[] = {
    {"id", FieldForm::TEXT},      {"tag", FieldForm::TEXT},   {"species", FieldForm::NUMBER},
    {"level", FieldForm::NUMBER}, {"dvs", FieldForm::NUMBER}, {"hp", FieldForm::NUMBER},
    {"status", FieldForm::NUMBER}};

PointF point_of(const List& place) {
    return {as_real(value_at(place, 0)), as_real(value_at(place, 1))};
}

/// Colours are {red, green, blue} from 0 to 1.
Palette palette_of(const List& colors) {
    Palette palette;
    for (const Value& value : colors) {
        const List& color = as_list(value);
        palette.push_back({static_cast<float>(as_real(value_at(color, 0))),
                           static_cast<float>(as_real(value_at(color, 1))),
                           static_cast<float>(as_real(value_at(color, 2)))});
    }
    return palette;
}

/// One page or several. Empty if one of them cannot be shown.
std::string text_of_pages(const Value& text) {
    // A lone string is treated as a list of one page. A single bad page rejects the whole text:
    // {"Hello", "  "} gives an empty string, since the second page is empty once trimmed. A list
    // without pages gives the same.
    const List pages = text.is_string() ? List{text} : as_list(text);
    std::string whole;
    for (const Value& value : pages) {
        const std::string page = trimmed(as_text(value));
        if (page.empty() || !Gen2TextLayout::unfilled_marker(page).empty()) {
            return {};
        }
        whole += whole.empty() ? page : std::string(PAGE_BREAK) + page;
    }
    return whole;
}

// Success is told by the absence of a reason: with none, ok is true and the record has no reason
// field.
Record step_result(const std::string& id, const std::string& tag, std::string_view reason = {}) {
    Record result{{"ok", reason.empty()}, {"kind", "step"}, {"id", id}, {"tag", tag}};
    if (!reason.empty()) {
        result["reason"] = reason;
    }
    return result;
}

/// The same of a row that walks: it has come to where its body is.
Record step_result(const std::string& id, const std::string& tag, const Gen2WorldObject& body,
                   std::string_view reason = {}) {
    Record result = step_result(id, tag, reason);
    result["cell"] = List{body.cell.x, body.cell.y};
    result["facing"] = body.facing;
    return result;
}

} // namespace

// An actor that is no longer registered gets no answer, and nobody is told. The object is asked
// through a copy, so the call does not depend on its entry staying where it is.
void ModActors::answer(const std::string& actor, const Record& result) const {
    if (const ModObject* const object = rules_.of(ModRule::WORLD_ACTOR).find(actor)) {
        ModObject(*object).ask("request_completed", {result});
    }
}

/// For the log: what is dropped without an answer.
void ModActors::advise(const std::string& actor, const std::string& text) const {
    rules_.advise(ModRule::WORLD_ACTOR, actor, text);
}

void ModActors::show_map() {
    // walks_ is emptied before the first answer goes out, so an answer that leads back here finds
    // no walk to end twice. A walk with two steps in its queue gives three answers: the step under
    // way with the cell and facing of its body, the queued ones without.
    for (const Walk& walk : std::exchange(walks_, {})) {
        answer(walk.actor, step_result(walk.id, walk.tag, walk.body, "map_changed"));
        for (const Step& step : walk.queue) {
            answer(walk.actor, step_result(walk.id, step.tag, "map_changed"));
        }
    }
    for (const auto& actor : std::vector(rules_.of(ModRule::WORLD_ACTOR).entries)) {
        actor.what.ask("set_world", {ModHandle{&MOD_WORLD_API, world_.stage()}});
    }
}

void ModActors::leave() {
    // Nothing is answered here. With text_ and battle_ empty, a text_ended or battle_ended that
    // still comes returns at once.
    sprites_.clear(); // their mod may be gone before the next game
    requests_.clear();
    asked_.clear();
    text_.reset();
    battle_.reset();
}

void ModActors::advance_frame() {
    const auto& actors = rules_.of(ModRule::WORLD_ACTOR).entries;
    if (actors.empty()) {
        return;
    }
    ++frames_;
    // Goes through a copy of the entries, because a mod that is asked something may cause the list
    // itself to change. The other loops that ask actors do the same.
    for (const auto& actor : std::vector(actors)) {
        actor.what.ask("advance_frame");
    }
    WorldStage& stage = *world_.stage();
    // Walks keep to the passes of the world and stand still whenever its objects may not move,
    // though the mods are asked on in those frames.
    if (stage.pass.now && objects_may_move(stage)) {
        advance_walks();
    }
    // The order matters: steps are looked up among the sprites just read, and a request taken in
    // now can be begun in this same frame.
    read_sprites();
    take_requests();
    spend_request();
}

// What is seen

std::optional<ModActors::Sprite> ModActors::read_sprite(const std::string& actor,
                                                        const Record& row) const {
    const SpriteData& data = world_.stage()->data.sprites();
    rules_.advise_on_fields(ModRule::WORLD_ACTOR, actor, row, SPRITE_FIELDS);
    const List& place = list_of(row, "position_cells");
    if (place.size() < 2 || !std::ranges::all_of(place, &Value::is_number)) {
        advise(actor, "a row of sprites() needs position_cells= with column and row");
    }
    Sprite sprite{.actor = actor, .id = text_of(row, "id")};
    WorldScene::Figure& figure = sprite.figure;
    sprite.icon = has(row, "icon");
    // icon= wins if a row has both icon= and sprite=.
    if (sprite.icon) {
        figure.sprite = data.overworld_icon(small_int_of(row, "icon"));
        if (figure.sprite) {
            figure.sprite->animate_icon_frames = true;
        }
    } else {
        figure.sprite = data.overworld_sprite(small_int_of(row, "sprite"));
    }
    if (!figure.sprite) {
        advise(actor, "a row of sprites() needs sprite= or icon=, a number that the cartridge has");
        return std::nullopt;
    }
    figure.kind = WorldScene::Figure::ACTOR;
    figure.cells = point_of(place);
    figure.facing = std::clamp(small_int_of(row, "facing"), 0, 3);
    // An icon ignores frame= and follows the common counter, so icons change together: frames_ 9
    // to 17 give 1 and 18 to 26 give 0. Other sprites keep the frame of their row, held to 0 to 3.
    figure.frame = sprite.icon ? frames_ / ICON_FRAME_FRAMES % ICON_FRAMES
                               : std::clamp(small_int_of(row, "frame"), 0, 3);
    figure.colors = palette_of(list_of(row, "colors"));
    const int emote = small_int_of(row, "emote", -1);
    figure.emote = emote >= 0 && emote < Gen2Layout::EMOTE_COUNT ? emote : -1;
    sprite.solid = flag_of(row, "solid");
    const Record& span = record_of(row, "span");
    // A span needs both of its ends, otherwise the row counts as standing. Progress is clamped
    // first, so that jump_offset_for gets nothing outside 0 to 1.
    if (has(span, "from") && has(span, "to")) {
        const StepKind kind = step_kind_of(text_of(span, "kind", "step"));
        figure.span = {cell_of(list_of(span, "from")), cell_of(list_of(span, "to")),
                       std::clamp(real_of(span, "progress"), 0.0, 1.0), name_of(kind)};
        if (is_jump(kind)) {
            figure.height = -jump_offset_for(figure.span->progress);
        }
    }
    return sprite;
}

void ModActors::read_sprites() {
    std::vector<Sprite> sprites;
    for (const auto& actor : std::vector(rules_.of(ModRule::WORLD_ACTOR).entries)) {
        for (const Value& row : actor.what.ask_list("sprites")) {
            if (auto sprite = read_sprite(actor.id, as_record(row))) {
                sprites.push_back(*std::move(sprite));
            }
        }
    }
    // Compares with the rows of the frame before, so that figures which stay as they are do not
    // cause a redraw. sprite is used without a test because read_sprite drops a row that has none.
    const auto same = [](const Sprite& a, const Sprite& b) {
        const WorldScene::Figure &x = a.figure, &y = b.figure;
        return x.cells == y.cells && x.facing == y.facing && x.frame == y.frame &&
               x.emote == y.emote && x.height == y.height && x.colors == y.colors &&
               x.sprite->number == y.sprite->number &&
               x.sprite->icon_number == y.sprite->icon_number;
    };
    if (!std::ranges::equal(sprites, sprites_, same)) {
        world_.stage()->redraw = true;
    }
    sprites_ = std::move(sprites);
    // Done even without a redraw, since solid may have changed and is not compared above.
    hold_cells();
}

// Actor and id are compared together, because two mods may choose the same id.
const ModActors::Walk* ModActors::walk_of(const Sprite& sprite) const {
    const auto walk = std::ranges::find_if(
        walks_, [&](const Walk& one) { return one.actor == sprite.actor && one.id == sprite.id; });
    return walk == walks_.end() ? nullptr : &*walk;
}

ModActors::Walk* ModActors::walk_of(const Sprite& sprite) {
    // Casting const away is sound here, as this overload runs on a ModActors that is not const and
    // walks_ is its own member.
    return const_cast<Walk*>(std::as_const(*this).walk_of(sprite));
}

/// Nobody walks into those who are solid, nor into a cell that one of them is leaving.
void ModActors::hold_cells() const {
    // Built anew from the current sprites, so whoever is gone or no longer solid drops out.
    // Whatever moves, removes or lands a walk has to call this again, or the cells lag behind the
    // bodies.
    std::set<Cell> cells;
    for (const Sprite& sprite : sprites_) {
        if (!sprite.solid) {
            continue;
        }
        if (const Walk* const walk = walk_of(sprite)) {
            cells.insert(walk->body.cell);
            cells.insert(walk->body.vacating_cell());
        } else {
            // Without a walk the row's own place counts, rounded to the nearest cell: {2.4, 5.6}
            // holds column 2, row 6.
            cells.insert({static_cast<int>(std::lround(sprite.figure.cells.x)),
                          static_cast<int>(std::lround(sprite.figure.cells.y))});
        }
    }
    set_actor_cells(world_.stage()->world, std::move(cells));
}

/// Who walks stands where his body is.
WorldScene::Figure ModActors::figure_of(const Sprite& sprite) const {
    WorldScene::Figure figure = sprite.figure;
    if (const Walk* const walk = walk_of(sprite)) {
        const double fraction = world_.stage()->world.pass_fraction;
        const Gen2WorldObject& body = walk->body;
        const PointF step = body.step_offset_cells(fraction);
        // begin_step puts body.cell on the target at once, so the offset is what places the figure
        // between the two cells while it steps. From column 4 to 5, body.cell.x is already 5 from
        // the first pass on.
        figure.cells = {body.cell.x + step.x, body.cell.y + step.y};
        figure.facing = body.drawn_facing();
        // Icons keep the beat from read_sprite, for the walking frames of a body belong to
        // overworld sprites.
        figure.frame = sprite.icon ? figure.frame : body.frame;
        if (const auto span = body.step_span(fraction)) {
            figure.span = {span->from, span->to, span->progress, name_of(span->kind)};
        }
    }
    return figure;
}

List ModActors::rows() const {
    List rows;
    for (const Sprite& sprite : sprites_) {
        const WorldScene::Figure figure = figure_of(sprite);
        // The record is completed in place inside the list. The reference holds until the next
        // emplace_back, which may move the rows.
        Record& row = rows.emplace_back(to_record(figure)).get_object();
        row["id"] = sprite.id;
        row["solid"] = sprite.solid;
    }
    return rows;
}

void ModActors::add_figures(WorldScene& scene) const {
    for (const Sprite& sprite : sprites_) {
        WorldScene::Figure figure = figure_of(sprite);
        figure.pixel = {static_cast<int>(std::lround(figure.cells.x * CELL_PIXELS)),
                        static_cast<int>(std::lround(figure.cells.y * CELL_PIXELS))};
        figure.row = figure.cells.y;
        // A figure between two cells takes the ground of the nearer one: at row 6.4 the grass of
        // row 6 is looked up, at 6.5 that of row 7.
        const Cell ground{static_cast<int>(std::lround(figure.cells.x)),
                          static_cast<int>(std::lround(figure.cells.y))};
        if (in_grass(world_.stage()->world, ground)) {
            figure.grass = ground;
        }
        scene.figures.push_back(std::move(figure));
    }
}

// Walking

void ModActors::ask_step(const std::string& actor, const Record& row) {
    // A direction that is none of the four is only advised on. An unknown id or a full queue is
    // answered, so that the mod can match it by its tag.
    const Step step{cell_of(list_of(row, "direction")), text_of(row, "tag")};
    const std::string id = text_of(row, "id");
    if (facing_of(step.direction) < 0) {
        return advise(actor, "a step needs direction=, one of {0, 1}, {0, -1}, {1, 0} and {-1, 0}");
    }
    const auto sprite = std::ranges::find_if(
        sprites_, [&](const Sprite& one) { return one.actor == actor && one.id == id; });
    // An empty id is refused even if a sprite without an id matches, since several rows may lack
    // one and a walk could not tell them apart.
    if (id.empty() || sprite == sprites_.end()) {
        answer(actor, step_result(id, step.tag, "unknown_id"));
        return;
    }
    if (Walk* const walk = walk_of(*sprite)) {
        // The step under way is not in the queue. With a limit of 8 a row can have nine steps
        // pending, and the tenth is refused.
        if (walk->queue.size() < MAX_QUEUED_STEPS) {
            walk->queue.push_back(step);
        } else {
            answer(actor, step_result(id, step.tag, "step_queue_full"));
        }
        return;
    }
    // The body starts from the whole cell nearest to the sprite. The walk joins walks_ only if its
    // first step begins; if that is blocked, begin_step has already answered and the walk is
    // dropped.
    Walk walk{.actor = actor, .id = id};
    walk.body.event.movement = Gen2WorldObject::MOVEMENT_SCRIPTED;
    walk.body.active = true;
    walk.body.cell = {static_cast<int>(std::lround(sprite->figure.cells.x)),
                      static_cast<int>(std::lround(sprite->figure.cells.y))};
    walk.body.facing = sprite->figure.facing;
    if (begin_step(walk, step)) {
        walks_.push_back(std::move(walk));
        hold_cells(); // the player may take his next step before sprites are read again
    }
}

// Starts one step, or answers "blocked" and returns false, on which the caller must not keep the
// walk.
bool ModActors::begin_step(Walk& walk, const Step& step) {
    walk.tag = step.tag;
    Gen2WorldObject& body = walk.body;
    // The body is given the direction before the way is tested, so that the answer to a blocked
    // step tells the facing it tried.
    body.apply_direction(step.direction);
    if (!can_object_walk_to(world_.stage()->world, body.cell + step.direction, body,
                            step.direction)) {
        answer(walk.actor, step_result(walk.id, step.tag, body, "blocked"));
        return false;
    }
    // The cell changes at the start of the step and not at its end. This way hold_cells claims the
    // target at once, beside the cell being left.
    body.cell += step.direction;
    body.start_step(step.direction, STEP_PASSES_NPC_WALK);
    return true;
}

void ModActors::advance_walks() {
    if (walks_.empty()) {
        return;
    }
    WorldStage& stage = *world_.stage();
    stage.redraw = stage.pass.moved = true;
    // Names are kept instead of pointers, because land erases from walks_ and adds to it. All
    // bodies are ticked before the first answer goes out, so no answer can disturb this loop.
    std::vector<std::pair<std::string, std::string>> landed; // an answer may end all walks
    for (Walk& walk : walks_) {
        walk.body.tick_step();
        if (!walk.body.is_stepping()) {
            landed.emplace_back(walk.actor, walk.id);
        }
    }
    if (!landed.empty()) {
        hold_cells(); // those behind them are free
    }
    for (const auto& [actor, id] : landed) {
        land(actor, id);
    }
}

/// Answers for a step, and goes on with the next one.
void ModActors::land(const std::string& actor, const std::string& id) {
    const auto find = [&] {
        return std::ranges::find_if(
            walks_, [&](const Walk& walk) { return walk.actor == actor && walk.id == id; });
    };
    auto walk = find();
    // The answer for a walk that landed earlier in the same pass may have ended this one.
    if (walk == walks_.end()) {
        return;
    }
    answer(actor, step_result(id, walk->tag, walk->body));
    // Looked up again, since the answer just given may have emptied or changed walks_ and left the
    // iterator invalid.
    walk = find();
    if (walk == walks_.end()) {
        return;
    }
    Walk next = std::move(*walk);
    walks_.erase(walk);
    // The row still has the place where the walk began until sprites are read again. After a step
    // from {4, 7} to {5, 7} it is set to {5, 7}, or hold_cells would claim the old cell once the
    // walk is gone.
    for (Sprite& sprite : sprites_) {
        if (sprite.actor == actor && sprite.id == id) {
            sprite.figure.cells = {double(next.body.cell.x), double(next.body.cell.y)};
        }
    }
    // The next step begins in the same pass, so a queue is walked without a pause. The walk is put
    // back only if that step could begin.
    if (!next.queue.empty()) {
        const Step step = std::move(next.queue.front());
        next.queue.pop_front();
        if (begin_step(next, step)) {
            walks_.push_back(std::move(next));
        }
    }
    hold_cells();
}

// Requests

bool ModActors::interact() {
    const WorldStage& stage = *world_.stage();
    const Cell cell = facing_cell(stage.world);
    const auto& actors = rules_.of(ModRule::WORLD_ACTOR).entries;
    // Actors are asked in the order of their entries, and the first to say yes ends the search;
    // those after it are not asked.
    return std::ranges::any_of(std::vector(actors), [&](const auto& actor) {
        return as_flag(
            actor.what.ask("interact", {List{cell.x, cell.y}, int{stage.world.player.facing}}));
    });
}

/// Who forgets to empty his list would hold the player for ever, so a row that comes back in each
/// frame counts once. One that comes twice and is gone was asked for twice, as by somebody who
/// wants the same again once he has it; but not if the first still waited when the second came, as
/// for somebody who strikes off what he has got. Cries and steps hold nobody.
void ModActors::take_requests() {
    for (const auto& actor : std::vector(rules_.of(ModRule::WORLD_ACTOR).entries)) {
        const List rows = actor.what.ask_list("take_requests");
        // The rows of the last frame are moved out and matched against the new ones. For one row:
        // in frame 1 it is taken. In frame 2, if its request is already done, it is kept in again.
        // If it is missing in frame 3, it is taken a second time; if it is there, again is dropped
        // and the mod is advised.
        std::vector<Asked> before = std::move(asked_[actor.id]), now;
        for (const Value& value : rows) {
            const Record& row = as_record(value);
            const std::string kind = text_of(row, "kind");
            if (kind == "cry" || kind == "step") {
                take_request(actor.id, row);
                continue;
            }
            // The digest covers the whole row, tag included, so two wishes that differ in nothing
            // but their tag are taken as two.
            const std::size_t what = std::hash<Record>()(row);
            // Each earlier row is matched once, because its frames are set to 0 when it is used.
            // Two equal rows in one frame are therefore two wishes, and each finds its own
            // forerunner in the next frame.
            const auto same = std::ranges::find_if(
                before, [&](const Asked& one) { return one.frames > 0 && one.what == what; });
            Asked& asked = now.emplace_back(Asked{.what = what, .frames = 1});
            if (same != before.end()) {
                asked.frames += std::exchange(same->frames, 0);
                // The row has come once more, so the second one was no wish of its own.
                same->again.reset();
            }
            if (asked.frames == 1) {
                take_request(actor.id, row);
            } else if (asked.frames == 2 && !waits_for(actor.id, what)) {
                asked.again = row;
            } else if (asked.frames > 2 && !waits_for(actor.id, what)) {
                advise(actor.id,
                       "take_requests() gives the same " + kind + " in each frame: it counts once");
            }
        }
        asked_[actor.id] = std::move(now);
        // What is left with again set was not matched in this frame: it came exactly twice, and
        // its first request was done when the second came.
        for (const Asked& gone : before) {
            if (gone.again) {
                take_request(actor.id, *gone.again);
            }
        }
    }
}

/// Whether what such a row has asked for has yet to be answered.
bool ModActors::waits_for(const std::string& actor, std::size_t what) const {
    const auto is_it = [&](const Request& request) {
        return request.actor == actor && request.what == what;
    };
    return std::ranges::any_of(requests_, is_it) || (text_ && is_it(*text_)) ||
           (battle_ && is_it(*battle_));
}

void ModActors::take_request(const std::string& actor, const Record& row) {
    WorldStage& stage = *world_.stage();
    // The digest is made in the same way as in take_requests, so that waits_for can find this
    // request again by its row.
    Request request{.actor = actor,
                    .kind = text_of(row, "kind"),
                    .tag = text_of(row, "tag"),
                    .what = std::hash<Record>()(row),
                    .species = small_int_of(row, "species"),
                    .level = small_int_of(row, "level")};
    rules_.advise_on_fields(ModRule::WORLD_ACTOR, actor, row, REQUEST_FIELDS);
    if (request.tag.size() > ModWorld::MAX_TEXT) {
        return advise(actor, "a tag is too long");
    }
    // Cries and steps are dealt with before the test for a full queue, so they work however many
    // requests wait.
    if (request.kind == "cry") {
        if (request.species > 0) {
            stage.services.sound.play(stage.data.sounds().cry(request.species));
        } else {
            advise(actor, "a cry needs species=");
        }
    } else if (request.kind == "step") {
        ask_step(actor, row);
    } else if (requests_.size() >= ModWorld::MAX_REQUESTS) {
        refuse(request, "request_queue_full");
    } else if (request.kind == "text" || request.kind == "yes_no") {
        request.text = text_of_pages(value_of(row, "text"));
        if (request.text.size() > ModWorld::MAX_TEXT) {
            advise(actor, "a text is too long");
        } else if (request.text.empty()) {
            advise(actor, "a text has a page without words, or with a mark that nobody fills");
        } else {
            requests_.push_back(std::move(request));
        }
    } else if (request.kind == "battle" || request.kind == "catch_demo") {
        // A wild battle that cannot be made is turned down here with its reason, before it takes a
        // place in the queue.
        const ModWild wild = mod_wild(stage.data, row);
        if (!wild) {
            advise(actor, "a " + request.kind + " was asked for in vain: " + wild.reason);
        } else {
            request.wish = wild.wish;
            request.wish.mod_tag = request.tag;
            if (request.kind == "catch_demo") {
                // A catch_demo is an ordinary battle wish marked as a tutorial. Both battle types
                // are filled in, and the gen1 one stays 0 unless the screen habits of the game
                // data ask for the old man.
                request.wish.battle_type = BattleType::TUTORIAL;
                request.wish.gen1_type = ScreenHabits::of(stage.data).several_people_teach
                                             ? Gen1Layout::BATTLE_TYPE_OLD_MAN
                                             : 0;
                request.wish.tutorial = true;
            }
            requests_.push_back(std::move(request));
        }
    } else if (request.kind == "mirelk_gift") {
        // Species and level are not looked at here; what give_mirelk tells when the turn comes is
        // the answer.
        requests_.push_back(std::move(request));
    } else {
        advise(actor, "there is no request of the kind \"" + request.kind + "\"");
    }
}

void ModActors::refuse(const Request& request, std::string_view reason) const {
    answer(request.actor,
           {{"ok", false}, {"kind", request.kind}, {"reason", reason}, {"tag", request.tag}});
}

void ModActors::spend_request() {
    // Requests go one at a time and in the order they came. As long as a text or battle is under
    // way or the world is not idle, they simply wait.
    if (requests_.empty() || text_ || battle_ || !world_.idle()) {
        return;
    }
    WorldStage& stage = *world_.stage();
    const Request request = std::move(requests_.front());
    requests_.pop_front();
    if (request.kind == "mirelk_gift") {
        // A gift is settled within this call and answered at once, so it needs no slot of its own.
        Record told = world_.give_mirelk(request.species, request.level, request.tag, "");
        told["kind"] = request.kind;
        answer(request.actor, told);
    } else if (request.kind == "battle" || request.kind == "catch_demo") {
        // The slot is filled before the battle starts, so that a battle_ended that comes during
        // the start finds its request. If the start fails, the slot has to be emptied again, or
        // the queue would stand still.
        battle_ = request;
        if (!start_battle(stage, {.wish = request.wish})) {
            battle_.reset();
            refuse(request, "battle_not_started");
        }
    } else {
        text_ = request;
        // No results means that the text could not be shown: the slot is freed and the mod is told
        // "world_busy". The request is not put back, so the mod has to ask again.
        const ScriptResults results =
            show_mod_text(stage.world, request.text, request.kind == "yes_no");
        if (results.empty()) {
            text_.reset();
            refuse(request, "world_busy");
        } else {
            hide_place_sign(stage);
            show_script_results(stage, results);
        }
    }
}

void ModActors::text_ended(const Result& result, bool accepted) {
    // A text that ends while no request of a mod is under way is not for the actors.
    if (!text_) {
        return;
    }
    // The slot is emptied before the answer goes out, so whatever the mod sets off from there
    // finds it free.
    const Request request = *std::exchange(text_, std::nullopt);
    Record told{{"ok", result.ok}, {"kind", request.kind}, {"tag", request.tag}};
    if (!result) {
        told["reason"] = result.reason.empty() ? "script_failed" : result.reason;
    }
    if (request.kind == "yes_no") {
        told["accepted"] = accepted;
    }
    answer(request.actor, told);
}

void ModActors::battle_ended(const Record& ended) {
    if (!battle_) {
        return;
    }
    const Request request = *std::exchange(battle_, std::nullopt);
    // An empty record stands for a battle that did not take place, and is told in the same words
    // as a failed start.
    if (ended.empty()) {
        refuse(request, "battle_not_started");
        return;
    }
    Record told = ended;
    // ok tells that the battle was held, not that it was won. It and kind replace fields of the
    // same name in ended, and the rest is passed on unchanged.
    told["ok"] = true;
    told["kind"] = request.kind;
    answer(request.actor, told);
}

} // namespace tavrel
