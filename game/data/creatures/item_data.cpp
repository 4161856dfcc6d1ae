/*
 * Reads stored item rows into Item values. The row table gets its rows through item_record, not
 * straight from the game tables, so an Item and the record shown to mods agree. While the ball
 * event runs, item_record lays fixed fields over the row of that one item, and switching the event
 * has its entry made anew.
 */
#include "game/data/creatures/item_data.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

namespace {

using Gen2Layout::BC_BALL_ITEM;

/// What the event makes of the ball, whatever a mod says of it: a key item that cannot be used,
/// sold or thrown away.
SharedRecord event_ball(const Record& row, std::string_view name) {
    // Only these fields are replaced. Others, such as heal_amount or hold_effect, keep what the
    // row says.
    const Record event{
        {"name", name},       {"description", "A mysterious BALL."},
        {"price", 0},         {"pocket", 2},
        {"permissions", 128}, {"effect", 0},
        {"parameter", 0},     {"field_menu", 6},
        {"battle_menu", 0},
    };
    // The row is shared and constant, so the changes go into a copy; the stored row is then still
    // there when the event ends.
    Record ball = row;
    for (const auto& [key, value] : event) {
        ball[key] = value;
    }
    return std::make_shared<const Record>(std::move(ball));
}

Item item_of(const Record& row, std::int64_t number) {
    Item item;
    item.number = static_cast<int>(number);
    item.name = text_of(row, "name");
    item.description = text_of(row, "description");
    item.price = small_int_of(row, "price");
    item.effect = small_int_of(row, "effect");
    // A missing parameter reads as -1, so that a stored 0 remains a value of its own.
    item.parameter = small_int_of(row, "parameter", -1);
    item.permissions = small_int_of(row, "permissions");
    item.pocket = small_int_of(row, "pocket");
    item.field_menu = small_int_of(row, "field_menu");
    item.battle_menu = small_int_of(row, "battle_menu");
    item.heal_amount = small_int_of(row, "heal_amount");
    item.status_mask = small_int_of(row, "status_mask");

    const Record& evolution = record_of(row, "evolution");
    item.evolution_method = small_int_of(evolution, "method");
    item.evolution_parameter = small_int_of(evolution, "parameter");
    item.field_move = small_int_of(row, "field_move");

    item.hold_effect = small_int_of(row, "hold_effect");
    item.hold_effect_parameter = small_int_of(row, "hold_effect_parameter");
    item.importance = small_int_of(row, "importance");
    item.registrability = small_int_of(row, "registrability");
    item.type = small_int_of(row, "type");
    item.battle_usage = small_int_of(row, "battle_usage");
    item.secondary_id = small_int_of(row, "secondary_id");
    item.unused = flag_of(row, "unused");
    return item;
}

} // namespace

ItemData::ItemData(const GameData& data)
    : GameTopic(data),
      items_(
          tables(), [this](std::int64_t number) { return item_record(static_cast<int>(number)); },
          item_of) {}

SharedRecord ItemData::item_record(int number) const {
    SharedRecord row = tables().numbered(ContentKind::ITEM, Section::ITEMS, number);
    return bc_ball_event_ && number == BC_BALL_ITEM ? event_ball(*row, data_.words().errand_ball)
                                                    : row;
}

int ItemData::item_count() const {
    return static_cast<int>(tables().list(Section::ITEMS).size());
}

void ItemData::set_bc_ball_event(bool running) const {
    // The exchange stores the new state and returns the old one, so repeating the same state does
    // nothing. The flag has to be set before the entry is made anew, because item_record reads it
    // while making the row.
    if (std::exchange(bc_ball_event_, running) != running) {
        items_.make_anew(BC_BALL_ITEM);
    }
}

} // namespace tavrel
