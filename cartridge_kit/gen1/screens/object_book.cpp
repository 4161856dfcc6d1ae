/*
 * Collects figures, framesets and kinds by number and lays them out as tables. figure() cuts a
 * picture into tiles, frameset() refers to figures by the numbers returned, and kinds refer to
 * framesets likewise. tables() comes last and writes three tables of fixed length, with the rows
 * they point to behind them.
 */
#include "cartridge_kit/gen1/screens/object_book.h"

#include <algorithm>

#include "game/core/handheld.h"

namespace tavrel {

ObjectBook::Objects ObjectBook::objects_of(const PixelBuffer& picture, Point shift) {
    Objects objects;
    for (int y = 0; y < picture.height; y += TILE) {
        for (int x = 0; x < picture.width; x += TILE) {
            const PixelBuffer tile = cut(picture, {x, y, TILE, TILE});
            if (std::ranges::any_of(tile.pixels, [](int shade) { return shade != 0; })) {
                // Places count from the picture's middle: in one that is two tiles wide, the
                // columns lie at -TILE and 0 before the shift.
                objects.push_back({y - picture.height / 2 + shift.y,
                                   x - picture.width / 2 + shift.x,
                                   first_tile_ + tiles_->lay(kit_, tile).front(), 0});
            }
        }
    }
    return objects;
}

int ObjectBook::figure(const PixelBuffer& picture, Point shift) {
    figures_.push_back(objects_of(picture, shift));
    return static_cast<int>(figures_.size()) - 1;
}

int ObjectBook::figure(const PixelBuffer& picture, const PixelBuffer& other, Point others_shift,
                       std::initializer_list<int> others) {
    Objects all = objects_of(picture, {});
    const Objects more = objects_of(other, others_shift);
    for (std::size_t i = 0; i < more.size(); ++i) {
        // Each object goes in before the next slot is used, so ascending slots are final numbers:
        // with {0, 2} the old first object ends up as 1, between the two new ones. Objects without
        // a slot go to the end.
        const std::size_t slot =
            i < others.size() ? static_cast<std::size_t>(others.begin()[i]) : all.size();
        all.insert(all.begin() + static_cast<std::ptrdiff_t>(std::min(slot, all.size())), more[i]);
    }
    figures_.push_back(std::move(all));
    return static_cast<int>(figures_.size()) - 1;
}

int ObjectBook::frameset(std::initializer_list<Frame> frames, End end) {
    KitBlock rows;
    for (const auto& [figure, count, turn] : frames) {
        // The turn uses the two highest bits of the byte, so a count must stay below 64: 8 frames
        // mirrored are 0x48.
        rows.add({figure, count | turn});
    }
    rows.add({end, 0});
    framesets_.push_back(std::move(rows));
    return static_cast<int>(framesets_.size()) - 1;
}

KitBlock ObjectBook::tables(const Table& kind_table, const Table& frame_table,
                            const Table& figure_table) const {
    KitBlock block, rows;
    block.mark(kind_table.place);
    for (std::size_t kind = 0; kind < kind_table.count; ++kind) {
        const auto known = kinds.find(static_cast<int>(kind));
        // A kind that nobody set gets frameset 0 and behaviour 0.
        const Kind own = known == kinds.end() ? Kind() : known->second;
        block.add({own.frameset, own.behaviour, 0});
    }
    // Whatever is left over is like the first.
    const auto label = [](const Table& table, std::size_t number, std::size_t known) {
        // The label is the place without its first character, then a number. Entries past the
        // known ones lead to number 0, so there must be at least one frameset and one figure.
        return std::string(table.place).substr(1) + "." +
               std::to_string(number < known ? number : 0);
    };
    block.mark(frame_table.place);
    for (std::size_t set = 0; set < frame_table.count; ++set) {
        block.add_near(label(frame_table, set, framesets_.size()));
    }
    for (std::size_t set = 0; set < framesets_.size(); ++set) {
        rows.mark(label(frame_table, set, framesets_.size()));
        rows.add(framesets_[set]);
    }
    block.mark(figure_table.place);
    for (std::size_t figure = 0; figure < figure_table.count; ++figure) {
        block.add(0);
        block.add_near(label(figure_table, figure, figures_.size()));
    }
    for (std::size_t figure = 0; figure < figures_.size(); ++figure) {
        rows.mark(label(figure_table, figure, figures_.size()));
        // The number of objects comes first, then four values for each.
        rows.add(std::ssize(figures_[figure]));
        for (const std::array<int, 4>& object : figures_[figure]) {
            for (const int value : object) {
                rows.add(value);
            }
        }
    }
    // Those past the end of a table still get their rows, but no entry leads to them.
    if (framesets_.size() > frame_table.count || figures_.size() > figure_table.count) {
        kit_.complain(std::string(frame_table.place) + " has too many figures or framesets.");
    }
    // The rows wait until all three tables are complete, so none of them is interrupted.
    block.add(rows);
    return block;
}

} // namespace tavrel
