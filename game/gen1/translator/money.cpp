/*
 * Turns the parts of a script that give, ask for, show or take money, coins, items and creatures
 * into nodes. The digits of an amount reach WalkState one byte at a time through store_decimal;
 * the steps that deal in amounts later read them back as a number. What is given or asked for by
 * number is taken from registers B and C. A step whose inputs are not known returns UNREAD before
 * it emits or records a thing, and otherwise goes on at `next`.
 */
#include "game/gen1/layout/script/memory.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

/// The gift is given; the carry flag then tells whether it was taken.
Step given(Walk& walk, int next) {
    // Both registers are emptied so that a later step cannot take this gift's number, level or
    // count for its own.
    walk.state.b = {};
    walk.state.c = {};
    ask(walk.state, TestKind::CARRY);
    return next;
}

int money_value(const WalkState& state) {
    return decimal_value(state.decimals[0]);
}

// Coins lie in the first buffer too, from COIN_BUFFER_AT on, so the bytes before that are skipped
// and need not be known.
int coin_value(const WalkState& state) {
    return decimal_value(state.decimals[0], COIN_BUFFER_AT);
}

} // namespace

// Each byte holds two decimal digits, the high four bits first: 0x12 and 0x34 give 12, then 12 *
// 100 + 34 = 1234. One unknown byte from `first` on makes the whole amount -1, which callers
// refuse together with 0 by asking for at least 1.
int decimal_value(const WalkState::DecimalBytes& bytes, int first) {
    int value = 0;
    for (auto at = static_cast<std::size_t>(first); at < bytes.size(); ++at) {
        if (!bytes[at]) {
            return -1;
        }
        value = value * 100 + (*bytes[at] >> 4) * 10 + (*bytes[at] & 15);
    }
    return value;
}

Step give_creature(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    const WalkState& state = walk.state;
    const int level = state.c.value.value_or(0);
    const bool fossil = is_at(layout.fossil_mon, state.b.source);
    const int species = state.b.known() ? species_of(walk.context, *state.b.value) : 0;
    // An unknown level counts as 0 and is refused. The species may stay unknown if B was read from
    // the fossil byte, since the node then names that byte as its source.
    if (level < 1 || (species < 1 && !fossil)) {
        return UNREAD;
    }
    walk.emit(NodeOp::GIVE_MIRELK, {fossil ? Node::Filled(Node::FROM_NAME, "fossil_mon")
                                           : Node::Filled(Node::SPECIES, species),
                                    {Node::LEVEL, level},
                                    {Node::BUFFER, layout.name_buffer}});
    return given(walk, next);
}

Step give_item(Walk& walk, int next) {
    const WalkState& state = walk.state;
    // An unknown count becomes 0 here, so C is sure to have a value when the node reads it.
    if (!state.b.value || state.c.value.value_or(0) < 1) {
        return UNREAD;
    }
    walk.emit(NodeOp::GIVE_ITEM, {{Node::ITEM, *state.b.value}, {Node::COUNT, *state.c.value}});
    return given(walk, next);
}

Step ask_item(Walk& walk, int next) {
    WalkState& state = walk.state;
    if (!state.b.value) {
        return UNREAD;
    }
    state.asks.asked = *state.b.value;
    // The item is copied into `asks` first; B is then emptied, as after the question it no longer
    // stands for the item.
    state.b.value.reset();
    ask(state, TestKind::ITEM);
    return next;
}

Store store_decimal(Walk& walk, int address) {
    WalkState& state = walk.state;
    for (std::size_t buffer = 0; buffer < SCRIPT_BCD_BUFFERS.size(); ++buffer) {
        const int first = place_named(walk.context.layout, SCRIPT_BCD_BUFFERS[buffer]);
        // A buffer without a place in this layout is skipped, else low addresses could seem to lie
        // in it.
        if (first <= 0 || address < first || address >= first + MONEY_BYTES) {
            continue;
        }
        if (!state.a.value) {
            return Store::NOT_NAMED;
        }
        state.decimals[buffer][static_cast<std::size_t>(address - first)] = state.a.value;
        // This byte has further uses, so its value is kept under those names as well as among the
        // digits.
        if (is_at(walk.context.layout.which_trade, address)) {
            state.trade = state.which_badge = state.a.value;
        }
        return Store::OK;
    }
    return Store::NOT_NAMED;
}

Step ask_money(Walk& walk, int next) {
    const int price = money_value(walk.state);
    // Fails for a price of 0 and for digits that are not all known, which come back as -1.
    if (price < 1) {
        return UNREAD;
    }
    walk.state.asks.price = price;
    ask(walk.state, TestKind::MONEY, true);
    return next;
}

Step ask_coins(Walk& walk, int next) {
    const int coins = coin_value(walk.state);
    if (coins < 1) {
        return UNREAD;
    }
    walk.state.asks.coins = coins;
    ask(walk.state, TestKind::COINS);
    return next;
}

Step show_money(Walk& walk, int next) {
    if (walk.state.text_box != MONEY_BOX_ID) {
        return UNREAD;
    }
    walk.emit(NodeOp::MONEY_BOX);
    return next;
}

Step spend_money(Walk& walk, int next) {
    const LayoutProfile& layout = walk.context.layout;
    const WalkState& state = walk.state;
    constexpr int LAST = MONEY_BYTES - 1;
    // The subtraction runs from the last byte backwards, so DE and HL must point at the ends of
    // the two amounts and C must hold their length.
    if (state.de != layout.player_money + LAST || state.c.value != MONEY_BYTES) {
        return UNREAD;
    }
    for (std::size_t buffer = 0; buffer < SCRIPT_BCD_BUFFERS.size(); ++buffer) {
        const int first = place_named(layout, SCRIPT_BCD_BUFFERS[buffer]);
        const int amount = decimal_value(state.decimals[buffer]);
        // HL tells which buffer holds the price; the amount must also be fully known and not 0.
        if (state.hl == first + LAST && amount >= 1) {
            walk.emit(NodeOp::SPEND_MONEY, {{Node::AMOUNT, amount}});
            return next;
        }
    }
    return UNREAD;
}

Step add_coins(Walk& walk, int next) {
    const WalkState& state = walk.state;
    const int amount = coin_value(state);
    if (state.de != walk.context.layout.player_coins + COIN_BYTES - 1 ||
        state.c.value != COIN_BYTES || amount < 1) {
        return UNREAD;
    }
    walk.emit(NodeOp::ADD_COINS, {{Node::AMOUNT, amount}});
    return next;
}

} // namespace tavrel::Gen1Translator
