/*
 * Keeps the score of battles over the cable, once in total and once in the opponent's row, and
 * converts both to and from the stored record. The outcome is a pointer to the count that goes up.
 */
#include "game/save/link_record.h"

#include "game/core/stored_form.h"

namespace tavrel {

namespace {

void count(LinkScore& score, LinkRecord::Outcome outcome) {
    score.*outcome = score.*outcome + 1;
}

int battles(const LinkScore& score) {
    return score.wins + score.losses + score.draws;
}

} // namespace

void LinkRecord::add_battle(const std::string& name, int id, Outcome outcome) {
    const Word number{id};
    const auto known = std::ranges::find_if(records, [&](const Opponent& opponent) {
        return opponent.name == name && opponent.id == number;
    });
    const auto free = std::ranges::find(records, std::string(), &Opponent::name);
    Opponent& opponent = known != records.end()  ? *known
                         : free != records.end() ? *free
                                                 : records.back();
    // A newcomer's row is overwritten whole and begins with a fresh score; otherwise it would
    // inherit the counts of the opponent it displaces.
    if (known == records.end()) {
        opponent = {{}, name, number};
    }
    count(*this, outcome);
    count(opponent, outcome);

    // At most one exchange a battle: the first row from the top that has a busier one below trades
    // places with it. Totals 3, 2, 3 become 3, 3, 2, and equal totals stay put.
    for (auto upper = records.begin(); upper != records.end(); ++upper) {
        for (auto lower = upper + 1; lower != records.end(); ++lower) {
            if (battles(*lower) > battles(*upper)) {
                std::swap(*upper, *lower);
                return;
            }
        }
    }
}

Record LinkRecord::to_record() const {
    return {{"wins", int{wins}},
            {"losses", int{losses}},
            {"draws", int{draws}},
            {"records", to_stored(records)}};
}

LinkRecord LinkRecord::from_record(const Value& stored) {
    const StoredReader read{as_record(stored)};
    LinkRecord record;
    read("wins", record.wins);
    read("losses", record.losses);
    read("draws", record.draws);
    std::vector<Opponent> opponents;
    read("records", opponents, StoredList{static_cast<int>(record.records.size())});
    std::ranges::copy(opponents, record.records.begin());
    return record;
}

} // namespace tavrel
