#include "game/save/link_record.h"

#include "game/core/stored_form.h"

namespace tavrel {

namespace {

template <typename Score, typename Visitor>
void each_stored_score(Score& score, Visitor&& visit) {
    visit("wins", score.wins);
    visit("losses", score.losses);
    visit("draws", score.draws);
}

} // namespace

Record LinkRecord::Opponent::to_record() const {
    Record row{{"name", name}, {"id", int{id}}};
    each_stored_score(*this, StoredWriter{row});
    return row;
}

LinkRecord::Opponent LinkRecord::Opponent::from_record(const Value& stored) {
    const StoredReader read{as_record(stored)};
    Opponent opponent;
    read("name", opponent.name);
    read("id", opponent.id);
    each_stored_score(opponent, read);
    return opponent;
}

Record LinkRecord::to_record() const {
    Record row;
    each_stored_score(*this, StoredWriter{row});
    row.emplace("records", to_stored(records));
    return row;
}

LinkRecord LinkRecord::from_record(const Value& stored) {
    const StoredReader read{as_record(stored)};
    LinkRecord record;
    each_stored_score(record, read);
    std::vector<Opponent> opponents;
    read("records", opponents, StoredList{static_cast<int>(record.records.size())});
    std::ranges::copy(opponents, record.records.begin());
    return record;
}

} // namespace tavrel
