#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/one_of.h"
#include "game/data/records/map_place.h"
#include "game/data/records/movement_mode.h"
#include "game/world/script/pending.h"
#include "game/world/script/script_event.h"

/// What the scripts of a first-generation map do, once their nodes are resolved: a list of steps,
/// run from first to last. step_runner.h runs them.
namespace tavrel {

struct Gen1World;
struct Step;

using Steps = std::vector<Step>;

/// What follows the answer to a request; it runs before the steps that stood behind the request.
using Answered = std::function<Steps(Gen1World& gen1, const RuntimeAnswer& answer)>;

/// So many cells, or passes on the spot for a direction below 0.
struct WalkLeg {
    int direction = 0; ///< a facing
    int steps = 0;
};

namespace step {

// These hold the script until somebody answers.

struct Text {
    std::string text;
    bool press = true;    ///< else the script goes on once the text stands there
    bool at_once = false; ///< not letter by letter
};

/// A button, behind a text that asked for none.
struct Button {
    bool postponed = false; ///< it belongs to a text that stays while something is heard
    std::vector<ScriptEvent::What> shown; ///< meanwhile
};

struct Choice {
    std::string question;
    Steps yes, no;
    bool printed = false; ///< the question stands there already
};

struct Ask {
    RuntimeRequest::Values request;
    Answered then;         ///< may be missing
    int object_index = -1; ///< who fights
};

struct Wait {
    pending::Wait wait;
    std::optional<events::Presentation> show;
};

/// What could not be known before the steps in front of it have ended.
struct GoOn {
    std::function<Steps(Gen1World& gen1)> then;
};

// All others are done at once. Amounts are the new ones, never differences.

struct Event {
    ScriptEvent::What event;
};

struct Money {
    int amount = 0;
};
struct Coins {
    int amount = 0;
};
struct Item {
    int item = 0, quantity = 0;
};
struct MoneyBox {
    events::MoneyWindow kind = events::MoneyWindow::MONEY_TOP_RIGHT;
};

struct Flag {
    int flag = 0;
    bool set = true, engine = false;
};
struct MapScript {
    int byte = 0, value = 0;
};
struct MapLoad {
    int bit = 0;
};
struct Volatile {
    std::string name;
    int value = 0;
};
struct NamedByte {
    std::string name;
    int value = 0;
};
struct Scratch {
    int address = 0, value = 0;
};
struct SavedCoordIndex {
    int value = 0;
};
/// Names that were looked up, for the texts of later scripts: the last one, and those for certain
/// places in memory.
struct Names {
    std::string last;
    std::map<int, std::string> at;
};
/// Who counts as the one who is talked to.
struct TalkedTo {
    int object = -1;
};
struct TextTable {
    int table = 0;
};
struct Fossil {
    bool item = false; ///< else the creature that it becomes
    int value = 0;
};
struct Starter {
    bool player = false; ///< else the rival
    int index = 0;       ///< the cartridge's own number
};
struct TradeDone {
    int trade = 0;
};

struct LastMap {
    int map = 0;
};

/// Without a map: the town from which this house was entered.
struct BlackoutMap {
    std::optional<int> map;
};
struct WarpTo {
    int map = 0, warp = 0;
};
struct DropLastWarp {};
struct EraseRows {
    int first = 0, rows = 0, tile = 0;
};
struct Block {
    Cell block;
    int number = 0;
    bool redraw = true;
    bool card_key = false; ///< a door that stays open
};

struct SafariBalls {
    int count = 0;
};
struct SafariSteps {
    int steps = 0;
};
struct SafariVisit {}; ///< one more request for a free ball
struct SafariAdmission {
    int balls = 0; ///< none: nobody was let in
};

// Who moves, and where to

struct Walk {
    std::vector<WalkLeg> legs;
    bool spins = false;
};
struct PlayerFacing {
    int facing = 0;
};
struct PlayerCoord {
    bool row = false;
    int value = 0;
};
struct Riding {
    MovementMode mode = MovementMode::WALK;
};
struct Toggle {
    int index = -1;
    bool hidden = false;
};

/// -1 is the player, 14 the companion where there is one.
struct Emote {
    int object = -1, kind = 0;
};

/// Moves are facings, from 4 on the same at a run.
struct ObjectMove {
    int index = 0;
    std::vector<int> moves;
};
struct ObjectPath {
    int index = 0, target = 0;
    bool towards = false;
    int y_adjust = 0;
};
struct ObjectStay {
    int index = 0;
};
struct ObjectFacing {
    int index = 0, facing = 0;
};
struct ObjectPosition {
    int index = 0;
    bool row = false;
    int value = 0;
};
struct KeepPosition {
    int index = 0;
};
struct RestorePosition {
    int index = 0;
};
struct LedWalk {
    int table = 0, object = 0;
};

struct Companion {
    std::string what;
    int value = 0;
};
struct CompanionMovement {
    Bytes bytes;
    bool refresh = false;
};

// The cable club

struct LinkState {
    int value = 0;
};
struct LinkConnected {
    bool set = false;
};
struct Cup {
    int cup = 0;
};
struct CupMenu {};
struct SpecialWarp {
    std::string_view name;
};
struct BackToLinkRoom {};

} // namespace step

struct Step
    : OneOf<step::Text, step::Button, step::Choice, step::Ask, step::Wait, step::GoOn, step::Event,
            step::Money, step::Coins, step::Item, step::MoneyBox, step::Flag, step::MapScript,
            step::MapLoad, step::Volatile, step::NamedByte, step::Scratch, step::SavedCoordIndex,
            step::TextTable, step::Fossil, step::Starter, step::TradeDone, step::Names,
            step::LastMap, step::BlackoutMap, step::WarpTo, step::DropLastWarp, step::EraseRows,
            step::Block, step::SafariBalls, step::SafariSteps, step::SafariVisit,
            step::SafariAdmission, step::TalkedTo, step::Walk, step::PlayerFacing,
            step::PlayerCoord, step::Riding, step::Toggle, step::Emote, step::ObjectMove,
            step::ObjectPath, step::ObjectStay, step::ObjectFacing, step::ObjectPosition,
            step::KeepPosition, step::RestorePosition, step::LedWalk, step::Companion,
            step::CompanionMovement, step::LinkState, step::LinkConnected, step::Cup, step::CupMenu,
            step::SpecialWarp, step::BackToLinkRoom> {
    using OneOf::OneOf;
};

/// Adds steps to a list, at its end or in front of all others.
void add(Steps& steps, Steps more);
void put_first(Steps& steps, Steps more);

/// Time that passes, with what is seen or heard meanwhile.
inline constexpr int UNTIL_IT_ENDS = -1; ///< frames: as long as that takes
step::Wait wait_frames(int frames, std::optional<events::Presentation> show = {});
step::Wait wait_for_movement();

/// How long a changed block in sight takes to be drawn.
step::Wait wait_for_redraw();

} // namespace tavrel
