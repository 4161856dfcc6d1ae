/*
 * Turns one row of a map's hidden list into a `HiddenEvent`: the cell, a list of script nodes and,
 * where an item lies there, its number and flag. The reader takes the row apart in its
 * constructor, then compares the routine's address with known ones and either builds the nodes by
 * hand or has the routine translated. The hand-made lists draw on texts and tables in the ROM, and
 * come back empty when a piece they need is missing. The names of a gym are searched for
 * separately in the map's script and passed in, so that the statue texts can be filled with them.
 */
#include "game/gen1/translator/hidden_events.h"

#include <bit>

#include "game/core/sound/gen1_sfx.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field/hidden_objects.h"
#include "game/gen1/layout/items.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/map_texts.h"
#include "game/gen1/translator/walk.h"
#include "game/import/text/gen1_text.h"
#include "game/import/text/text_filling.h"
#include "game/rom/rom_registry.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// One thing that a map hides, and what its nodes are made from.
class HiddenReader {
public:
    // The row holds y, x and the argument in one byte each, then the far pointer to the routine
    // from byte 3 on. The argument means something different to each routine: an item number, a
    // coded amount of coins, a trash can, a reason why a slot machine refuses.
    HiddenReader(ScriptTranslator& translator, int row, int index, int map)
        : translator_(translator),
          rom_(translator.rom),
          layout_(translator.layout),
          index_(index),
          map_(map),
          y_(rom_.u8(row)),
          x_(rom_.u8(row + 1)),
          argument_(rom_.u8(row + 2)),
          routine_(rom_.far_pointer(row + 3)),
          event_{y_, x_, {}, 0, 0} {}

    // Moves the event out of the reader, so a reader is good for one call. The label goes to the
    // translator before any node is made.
    HiddenEvent read(const std::optional<GymNames>& gym) {
        translator_.label(map_, "hidden " + std::to_string(index_));
        event_.script = make_nodes(gym);
        return std::move(event_);
    }

private:
    // Bank and address are joined into one ROM offset, since the same address in another bank is
    // another routine. A routine that has no name in the layout falls through to the general
    // translation.
    NodeList make_nodes(const std::optional<GymNames>& gym) {
        const int at = banked(routine_.bank, routine_.address);
        if (is_at(layout_.start_slot_machine, at)) {
            return slot_machine();
        }
        const std::string_view name = hidden_routine(layout_, at);
        return name == "hidden_items"     ? item()
               : name == "hidden_coins"   ? coins()
               : name == "bench_guy_text" ? bench_guy()
               : name == "gym_statues"    ? gym_statue(gym)
               : name == "gym_trash"      ? gym_trash()
                                          : translated();
    }

    // The walk starts with the argument and the map already known, so code that branches on either
    // can be followed down one way.
    NodeList translated() {
        KnownValues known;
        known.hidden_argument = argument_;
        known.cur_map = map_;
        return translator_.translate(routine_.bank, routine_.address, known);
    }

    // The text as a string, for callers that fill in a number or must know whether it is there
    // before they build nodes. `shared_nodes` gives finished nodes instead, looked up by number.
    std::string shared(std::string_view name) const {
        return Gen1Import::predef_text(rom_, layout_, routine_.bank, name);
    }
    NodeList shared_nodes(int number) const {
        return translator_.shared_text(routine_.bank, number);
    }

    /// Only for a player who looks that way.
    static NodeList facing(int facing, NodeList nodes, NodeList otherwise = {}) {
        // With no nodes there is no test at all, and `otherwise` is dropped too. Callers can
        // therefore pass on a missing text unchecked and still end up with an empty script.
        return nodes.empty() ? NodeList()
                             : NodeList{make_test(NodeOp::FACING, {{Node::FACING, facing}},
                                                  std::move(nodes), std::move(otherwise))};
    }

    /// The first row of a table for this map; -1 for none.
    int row_for_map(int table, int size) const {
        // A table offset of 0 or less stands for a table that this layout lacks, and ends the
        // search before anything is read. The search also stops at the end mark or the edge of the
        // ROM.
        for (int row = table; table > 0 && rom_.in_bounds(row) && rom_.u8(row) != LIST_END;
             row += size) {
            if (rom_.u8(row) == map_) {
                return row;
            }
        }
        return -1;
    }

    /// The place of this cell in the list of all that is hidden of a kind; -1 for none.
    int coord_index(int table) const {
        // The index counts the rows of all maps, not just this one's, because the caller adds it
        // to the base of a run of flags. A cell that matches in the third row gives 2, and so the
        // flag at base + 2. Leaving out or reordering rows would tie items to the wrong flags.
        for (int row = table, index = 0;
             table > 0 && rom_.in_bounds(row, HIDDEN_COORD_SIZE) && rom_.u8(row) != LIST_END;
             row += HIDDEN_COORD_SIZE, ++index) {
            if (rom_.u8(row) == map_ && rom_.u8(row + 1) == y_ && rom_.u8(row + 2) == x_) {
                return index;
            }
        }
        return -1;
    }

    // The first arm, for a flag that is set, is empty: whatever was found once stays silent from
    // then on.
    static NodeList unless_found(int flag, NodeList nodes) {
        return {make_test(NodeOp::BRANCH, {{Node::FLAG, flag}, {Node::ENGINE, true}}, {},
                          std::move(nodes))};
    }

    NodeList slot_machine() const {
        // Some arguments mark a machine that can't be played. Its text is shown whichever way the
        // player looks, since no facing test is put around it.
        if (const std::string_view refusal = value_for(SLOTS_REFUSALS, argument_, {});
            !refusal.empty()) {
            const std::string text = shared(refusal);
            return text.empty() ? NodeList() : NodeList{text_node(text)};
        }
        // These two texts are looked up in the bank of the check, which need not be the bank of
        // the hidden routine that `shared` uses.
        const int bank = layout_.slots_check_bank;
        const std::string no_case = Gen1Import::predef_text(rom_, layout_, bank, "slots_coin_case");
        const std::string no_coins = Gen1Import::predef_text(rom_, layout_, bank, "slots_no_coins");
        const std::string play =
            Gen1Import::facility_text(rom_, facility_text_offset(layout_, SLOTS_TEXT_AT, "play"));
        // One missing text gives up the whole machine, rather than leaving a question with an
        // empty arm.
        if (no_case.empty() || no_coins.empty() || play.empty()) {
            return {};
        }
        constexpr int PLAYER = -1;
        const NodePtr choice = make_node(NodeOp::CHOICE);
        choice->set_arm(
            Arm::YES,
            {make_node(NodeOp::EMOTE, {{Node::OBJECT, PLAYER}, {Node::EMOTE_KIND, SMILE_BUBBLE}}),
             make_node(NodeOp::SLOT_MACHINE, {{Node::LUCKY_INDEX, index_ + 1}})});
        choice->set_arm(Arm::NO, {});
        // The coin case is asked for first, then at least one coin, and the question to play comes
        // last. Each test that fails shows its own text and ends there.
        const NodeList question = {
            make_test(NodeOp::HAS_ITEM, {{Node::ITEM, ITEM_COIN_CASE}},
                      {make_test(NodeOp::HAS_COINS, {{Node::COINS, 1}, {Node::TEST, "at_least"}},
                                 {text_node(play), choice}, {text_node(no_coins)})},
                      {text_node(no_case)})};
        // A player who looks right passes the outer test, one who looks left the inner one.
        // Looking up or down leads to the empty list.
        return facing(FACING_RIGHT, question, facing(FACING_LEFT, question));
    }

    // One edition has rows of another size and another number of bytes behind the last row. The
    // node carries the raw table along with the row size, because the bytes can't be split into
    // rows without it.
    NodeList gym_trash() const {
        const bool third = layout_.id == RomRegistry::OSTRIN;
        const int row_size = third ? TRASH_ROW_SIZE_OSTRIN : TRASH_ROW_SIZE;
        const int tail = third ? TRASH_TABLE_TAIL_OSTRIN : TRASH_TABLE_TAIL;
        const NodePtr node = make_node(
            NodeOp::GYM_TRASH,
            {{Node::CAN, argument_},
             {Node::ROW_SIZE, row_size},
             {Node::TABLE_BYTES,
              Gen1Import::numbers_at(rom_, layout_.gym_trash_cans, TRASH_CANS * row_size + tail)}});
        // Paired by position with `TRASH_TEXTS`: text i goes into arm i. A text that is added or
        // moved there needs the same change here.
        constexpr Arm ARMS[] = {Arm::TRASH, Arm::FIRST_LOCK, Arm::SECOND_LOCK, Arm::RESET};
        for (std::size_t i = 0; i < TRASH_TEXTS.size(); ++i) {
            NodeList nodes = shared_nodes(text_predef(layout_.id, TRASH_TEXTS[i]));
            if (nodes.empty()) {
                return {};
            }
            node->set_arm(ARMS[i], std::move(nodes));
        }
        return {node};
    }

    NodeList item() {
        // The item's own list is searched, not the one for coins; each kind has its own flags,
        // counted from 0.
        const int index = coord_index(layout_.hidden_item_coords);
        const std::string found = shared("found_hidden_item");
        const std::string full = shared("hidden_item_bag_full");
        if (index < 0 || found.empty() || full.empty()) {
            return {};
        }
        const int flag = engine_flag_base("obtained_hidden_items") + index;
        // Set only after the checks above, so an event that names an item also has a script that
        // gives it.
        event_.item = argument_;
        event_.item_flag = flag;
        const NodePtr text = text_node(found);
        text->set({Node::PRESS, false});
        const NodePtr gift =
            make_node(NodeOp::GIVE_ITEM,
                      {{Node::ITEM, argument_}, {Node::COUNT, 1}, {Node::HIDDEN_ITEM, index}});
        // The flag is set in this arm alone. With a full bag it stays unset, so the item still
        // lies there when the player comes back with room.
        gift->set_arm(Arm::OK,
                      {flag_node(flag, true, true),
                       make_node(NodeOp::SOUND, {{Node::WHAT, "sound"},
                                                 {Node::INDEX, Gen1Sfx::SFX_GET_ITEM_2},
                                                 {Node::WAIT, true}}),
                       make_node(NodeOp::SOUND, {{Node::WHAT, "wait"}, {Node::WAIT, true}})});
        gift->set_arm(Arm::FULL, {text_node(full)});
        // The item is named ahead of the text and the gift, and all three stand behind the flag,
        // so a second visit shows nothing.
        return unless_found(flag, {make_node(NodeOp::NAME_ITEM,
                                             {{Node::ITEM, argument_}, {Node::HIDDEN_ITEM, index}}),
                                   text, gift});
    }

    NodeList coins() const {
        const int index = coord_index(layout_.hidden_coin_coords);
        const int amount = hidden_coin_amount(argument_);
        // The address in memory from which the texts print the amount. As the amount follows from
        // the argument, it is written into both texts here.
        const int buffer = layout_.money_hram + COIN_BUFFER_AT;
        const std::string found = fill_number(shared("found_hidden_coins"), buffer, amount);
        const std::string dropped = fill_number(shared("dropped_hidden_coins"), buffer, amount);
        if (index < 0 || found.empty() || dropped.empty()) {
            return {};
        }
        const int flag = engine_flag_base("obtained_hidden_coins") + index;
        // The coins are added first, so whoever reaches the ceiling reads that some were dropped.
        NodeList nodes = {
            make_node(NodeOp::ADD_COINS, {{Node::AMOUNT, amount}}), flag_node(flag, true, true),
            make_test(NodeOp::HAS_COINS, {{Node::COINS, COIN_CEILING}, {Node::TEST, "exactly"}},
                      {text_node(dropped)}, {text_node(found)})};
        // The coin case is tested outside the flag. Without one nothing is shown and the flag
        // stays unset, so the coins can still be found later.
        return {make_test(NodeOp::HAS_ITEM, {{Node::ITEM, ITEM_COIN_CASE}},
                          unless_found(flag, std::move(nodes)), {})};
    }

    NodeList bench_guy() const {
        const int row = row_for_map(layout_.bench_guy_texts, BENCH_GUY_ROW_SIZE);
        // A row holds the map, the direction the player must look in and the number of the text. A
        // number that yields no nodes gives an empty list through `facing`.
        return row < 0 ? NodeList() : facing(rom_.u8(row + 1), shared_nodes(rom_.u8(row + 2)));
    }

    NodeList gym_statue(const std::optional<GymNames>& gym) const {
        const int row = row_for_map(layout_.map_badge_flags, BADGE_ROW_SIZE);
        // Without a row the mask is 0, which has no bit set and is turned away by the same check
        // as a mask with several bits.
        const auto mask = static_cast<unsigned>(row < 0 ? 0 : rom_.u8(row + 1));
        if (!std::has_single_bit(mask)) {
            return {};
        }
        // Fills the names into text nodes at the top of the list; nodes inside arms are not
        // searched. Without names the texts stay as they were read.
        const auto words = [&](std::string_view name) {
            NodeList nodes = shared_nodes(text_predef(layout_.id, name));
            for (const NodePtr& node : nodes) {
                if (gym && node->op == NodeOp::TEXT) {
                    node->set(
                        {Node::TEXT, filled(node->get(Node::TEXT), {gym->city, gym->leader})});
                }
            }
            return nodes;
        };
        // The single bit becomes the number of the badge: a mask of 4 gives badge 2. Whoever has
        // that badge reads the first text, others the second.
        return facing(FACING_UP, {make_test(NodeOp::BADGE, {{Node::BADGE, std::countr_zero(mask)}},
                                            words("gym_statue_badge"), words("gym_statue"))});
    }

    static constexpr int LIST_END = 255;

    ScriptTranslator& translator_;
    // Members are initialised in the order they are declared. This one must stay above the
    // coordinates and the routine, which are read through it, and those above `event_`, which
    // copies y and x.
    const RomFile& rom_;
    const LayoutProfile& layout_;
    int index_, map_, y_, x_, argument_;
    BankedAddress routine_;
    HiddenEvent event_;
};

} // namespace

// Keys are left out rather than written empty, so a reader of the record has to test for them.
// Item 0 means that no item lies there.
Record HiddenEvent::to_record() const {
    Record row{{"y", y}, {"x", x}};
    if (!script.empty()) {
        row["script"] = to_list(script);
    }
    if (item > 0) {
        row["hidden_item"] = item;
        row["hidden_item_flag"] = item_flag;
    }
    return row;
}

// Looks for two loads in a row, HL with the city and DE with the leader, followed by a call or the
// like to the routine that stores the names. The search tries every byte in its range, not just
// the starts of instructions, so all three opcodes and the target have to fit before a match
// counts.
std::optional<GymNames> gym_names(const ScriptTranslator& translator, int bank, int map_script) {
    const RomFile& rom = translator.rom;
    // The operand sits one byte behind the opcode, low byte first, and points into the same bank
    // as the map's script.
    const auto name = [&](int load, int length) {
        return Gen1Text::decode(rom, banked(bank, rom.u16le(load + 1)), length);
    };
    const int first = banked(bank, map_script);
    for (int at = first; at < first + GYM_NAME_SEARCH; ++at) {
        const int leader = at + SCRIPT_LONG_SIZE, call = leader + SCRIPT_LONG_SIZE;
        if (rom.u8(at) == SCRIPT_LD_HL && rom.u8(leader) == SCRIPT_LD_DE &&
            lists(GYM_NAME_TAILS, rom.u8(call)) &&
            is_at(translator.layout.load_gym_names, rom.u16le(call + 1))) {
            return GymNames{name(at, GYM_CITY_LENGTH), name(leader, GYM_LEADER_LENGTH)};
        }
    }
    return {};
}

HiddenEvent hidden_event(ScriptTranslator& translator, int row, int index, int map,
                         const std::optional<GymNames>& gym) {
    return HiddenReader(translator, row, index, map).read(gym);
}

} // namespace tavrel::Gen1Translator
