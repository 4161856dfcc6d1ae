/*
 * Finds the best prize that the party and the storage win against a lucky number. Both loops skip
 * eggs and pass the rest to one closure, which has prize_for() compare the digits and keeps the
 * best winner so far.
 */
#include "game/world/rules/lucky_number.h"

namespace tavrel {

namespace {

/// By how many digits agree, counted from the last.
int prize_for(int lucky_id, int id) {
    // Indexed by the number of equal last digits: 12345 and 99345 share three, which gives prize
    // 2.
    constexpr int PRIZES[] = {0, 0, 3, 2, 2, 1};
    int wanted = lucky_id & 0xFFFF, given = id & 0xFFFF, same = 0;
    while (same < 5 && wanted % 10 == given % 10) {
        wanted /= 10;
        given /= 10;
        ++same;
    }
    return PRIZES[same];
}

} // namespace

LuckyWinner lucky_number_match(int lucky_id, const PartySummary& party) {
    LuckyWinner winner;
    const auto consider = [&](int id, int species, bool in_storage) {
        const int prize = prize_for(lucky_id, id);
        // A lower number is a better prize, but 0 means none and needs its own tests.
        if (prize != 0 && (winner.prize == 0 || prize <= winner.prize)) {
            winner = {prize, species, in_storage};
        }
    };
    for (const PartySummary::Member& member : party.members) {
        if (!member.egg) {
            consider(member.id_number, member.species, false);
        }
    }
    for (const PartySummary::Stored& stored : party.stored) {
        if (stored.species != PartySummary::SPECIES_EGG) {
            consider(stored.id_number, stored.species, true);
        }
    }
    return winner;
}

} // namespace tavrel
