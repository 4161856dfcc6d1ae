#pragma once

#include <vector>

namespace tavrel {

struct Overworld;
struct PartySummary;

/// Who can use a move outside battle: a member of the party, or else an item that carries it.
struct FieldMoveSource {
    enum Kind { NONE, PARTY, ITEM } kind = NONE;
    int move = 0;
    int slot = -1; ///< of the member
    int item = 0;
    explicit operator bool() const { return kind != NONE; }
    bool operator==(const FieldMoveSource&) const = default;
};

/// The screen hands in the party whenever it may have changed. With no save active it clears
/// `world.party`.
void set_party_summary(Overworld& world, PartySummary summary);

/// The first member that knows a move, or -1. Eggs know nothing, whoever fainted still does.
int party_slot_with_move(const Overworld& world, int move);

FieldMoveSource field_move_source(const Overworld& world, int move);
int item_field_move_source(const Overworld& world, int move); ///< 0 for none

/// Whether the player has the badge that a move needs, if it needs one.
bool has_field_move_badge(const Overworld& world, int move);

/// What the start menu offers: moves that only an item carries and whose badge is there.
struct FieldMoveOffer {
    int move = 0, item = 0;
    bool operator==(const FieldMoveOffer&) const = default;
};
std::vector<FieldMoveOffer> item_field_move_offers(const Overworld& world);

} // namespace tavrel
