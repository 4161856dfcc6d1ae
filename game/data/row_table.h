#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <unordered_map>
#include <utility>

#include "game/core/record.h"

namespace tavrel {

class GameTables;
enum class ContentKind;
enum class Section;

/// Where the records of a table's rows come from.
class RowSource {
public:
    using Find = std::function<SharedRecord(std::int64_t number)>;
    using Stamp = std::pair<int, std::int64_t>;

    RowSource(const GameTables& tables, Find find) : tables_(tables), find_(std::move(find)) {}
    RowSource(const GameTables& tables, ContentKind kind, Section section);

    SharedRecord find(std::int64_t number) const { return find_(number); }

    /// Changes whenever mods may have changed a record.
    Stamp stamp() const;

private:
    const GameTables& tables_;
    Find find_;
};

/// Typed rows by their number. Each is made from its record when somebody first asks for it, and
/// made anew when mods have changed something since.
///
/// Rows never move: a reference stays good as long as the table. What lies inside a row may go with
/// the next change of mods, so hold a row's number across a callback, not a part of it.
template <typename Row>
class RowTable {
public:
    using Make = std::function<Row(const Record& record, std::int64_t number)>;

    /// `find` gives the record as mods want it, or an empty one where there is no such row.
    RowTable(const GameTables& tables, RowSource::Find find, Make make)
        : source_(tables, std::move(find)), make_(std::move(make)) {}

    /// For the rows of a list, counted from 1.
    RowTable(const GameTables& tables, ContentKind kind, Section section, Make make)
        : source_(tables, kind, section), make_(std::move(make)) {}

    /// A default row where there is none.
    const Row& operator[](std::int64_t number) const {
        static const Row NONE{};
        const auto stamp = source_.stamp();
        Kept* kept = place_of(number);
        if (kept == nullptr || kept->stamp != stamp) {
            const SharedRecord record = source_.find(number);
            if (kept == nullptr) {
                if (record->empty()) {
                    return NONE; // not remembered: anybody may ask for any number
                }
                kept = &sparse_[number];
            }
            kept->stamp = stamp;
            kept->exists = !record->empty();
            if (kept->exists) {
                kept->row = make_(*record, number);
            }
        }
        return kept->exists ? kept->row : NONE;
    }

    /// For a row that changes by other means than mods.
    void make_anew(std::int64_t number) const {
        if (Kept* kept = place_of(number)) {
            kept->stamp = {-1, -1};
        }
    }

private:
    /// Numbers below this have a place of their own from the first look on.
    static constexpr std::int64_t DENSE = 512;

    struct Kept {
        RowSource::Stamp stamp{-1, -1};
        bool exists = false;
        Row row;
    };

    Kept* place_of(std::int64_t number) const {
        if (number >= 0 && number < DENSE) {
            while (dense_.size() <= static_cast<std::size_t>(number)) {
                dense_.emplace_back();
            }
            return &dense_[static_cast<std::size_t>(number)];
        }
        const auto found = sparse_.find(number);
        return found == sparse_.end() ? nullptr : &found->second;
    }

    RowSource source_;
    Make make_;
    mutable std::deque<Kept> dense_;
    mutable std::unordered_map<std::int64_t, Kept> sparse_;
};

} // namespace tavrel
