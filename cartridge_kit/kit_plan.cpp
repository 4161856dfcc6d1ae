/*
 * Works out byte offsets for the blocks of a cartridge and collects a sentence for what cannot be
 * satisfied. With banks, blocks that lie behind one another form chains, and chains that must
 * share a bank form families. Chains with a fixed place claim their bytes first; then families are
 * settled, those with the least choice first. Offsets are written straight into the caller's
 * blocks through pointers, so the span must stay put during a run. Without banks, one pass over
 * the fixed blocks and one over the rest do the job.
 */
#include "cartridge_kit/kit_plan.h"

#include <algorithm>
#include <map>
#include <numeric>

#include "cartridge_kit/bank_space.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// Blocks at fixed distances from each other.
struct Chain {
    std::vector<PlannedBlock*> blocks; ///< the first one leads
    std::vector<int> distances;        ///< of each from the first
    // From the start of the first block to the furthest end of a block in the chain, gaps
    // included.
    int length = 0;
    int offset = -1; ///< where the first block lies
};

/// Chains that must share a bank.
struct Family {
    std::vector<Chain> chains;
    std::vector<int> banks; ///< those that suit everyone
    // Sum of the chain lengths. It ranks families in run() and is the size that a complaint names.
    int size = 0;

    std::string names() const {
        std::vector<std::string> names;
        for (const Chain& chain : chains) {
            for (const PlannedBlock* block : chain.blocks) {
                names.push_back(block->name);
            }
        }
        constexpr std::size_t SHOWN = 4;
        // Of six names four are shown, followed by "and 2 more".
        const std::size_t more = names.size() > SHOWN ? names.size() - SHOWN : 0;
        names.resize(names.size() - more);
        return join_texts(names, ", ") + (more ? " and " + std::to_string(more) + " more" : "");
    }
};

class Planner {
public:
    Planner(std::span<PlannedBlock> blocks, int dump_size, int kept_free) : blocks_(blocks) {
        const int end = dump_size - kept_free;
        // The last space stops at `end`, even in the middle of a bank; this alone keeps the final
        // kept_free bytes from being handed out.
        for (int start = 0; start < end; start += RomFile::BANK_SIZE) {
            spaces_.emplace_back(start, std::min(start + RomFile::BANK_SIZE, end));
        }
        for (std::size_t i = 0; i < blocks.size(); ++i) {
            // On a duplicate the first block keeps the name, and blocks that refer to the name get
            // that one.
            if (!numbers_.try_emplace(blocks[i].name, i).second) {
                complain("There are two blocks called " + blocks[i].name + ".");
            }
        }
    }

    // All chains are pinned before any family is settled; otherwise a block that could lie
    // anywhere might take the bytes another one insists on.
    std::vector<std::string> run() {
        std::vector<Family> families = make_families();
        for (Family& family : families) {
            for (Chain& chain : family.chains) {
                pin(chain, family);
            }
        }
        // Fewer banks come first, then larger families, hence the minus: with one bank each, 300
        // bytes go before 80. Ties keep the order of make_families(), which follows the block
        // numbers.
        std::ranges::stable_sort(families, [](const Family& a, const Family& b) {
            return std::pair(a.banks.size(), -a.size) < std::pair(b.banks.size(), -b.size);
        });
        for (Family& family : families) {
            settle(family);
        }
        return std::move(problems_);
    }

private:
    void complain(std::string problem) { problems_.push_back(std::move(problem)); }

    /// The number of a block that another one refers to, or its own.
    std::size_t number_of(const std::string& name, std::size_t asking) {
        const auto found = numbers_.find(name);
        if (found == numbers_.end()) {
            complain(blocks_[asking].name + " wants to lie by " + name + ", which does not exist.");
            // With its own number the block simply starts a chain of its own, so planning goes on
            // and later faults are reported in the same run.
            return asking;
        }
        return found->second;
    }

    std::vector<Family> make_families() {
        const std::size_t count = blocks_.size();
        // `before` holds the block that each one lies behind, or itself if it leads. `kin` links
        // blocks that must share a bank: following it ends at a root, and blocks with the same
        // root are one family.
        std::vector<std::size_t> before(count), kin(count);
        std::iota(before.begin(), before.end(), std::size_t{0});
        std::iota(kin.begin(), kin.end(), std::size_t{0});
        const auto root = [&](std::size_t block) {
            while (kin[block] != block) {
                block = kin[block];
            }
            return block;
        };
        for (std::size_t i = 0; i < count; ++i) {
            const Place& where = blocks_[i].where;
            if (!where.behind.empty()) {
                before[i] = number_of(where.behind, i);
                kin[root(i)] = root(before[i]);
            }
            if (!where.beside.empty()) {
                // Lying beside a block joins the families but sets no distance, so `before` stays
                // as it is.
                kin[root(i)] = root(number_of(where.beside, i));
            }
        }

        std::map<std::size_t, Chain> chains;
        for (std::size_t i = 0; i < count; ++i) {
            std::size_t first = i;
            int distance = 0;
            for (std::size_t steps = 0; before[first] != first; ++steps) {
                // A walk without a circle visits each block at most once, so more steps than
                // blocks prove that the blocks lie behind each other in a ring.
                if (steps > count) {
                    complain(blocks_[i].name + " lies behind itself.");
                    break;
                }
                // Walks back to the leader. If A has 10 bytes, B has 5 and lies behind A with a
                // gap of 2, and C lies right behind B, then C gathers 0 + 5 and 2 + 10, which puts
                // it 17 from A.
                distance += blocks_[first].where.gap + blocks_[before[first]].size;
                first = before[first];
            }
            Chain& chain = chains[first];
            const bool leads = first == i;
            // The leader may have a higher number than its followers, so it is put in front
            // whenever it turns up. Both lists must be inserted into alike, as they share their
            // indices.
            chain.blocks.insert(leads ? chain.blocks.begin() : chain.blocks.end(), &blocks_[i]);
            chain.distances.insert(leads ? chain.distances.begin() : chain.distances.end(),
                                   distance);
            chain.length = std::max(chain.length, distance + blocks_[i].size);
        }

        std::map<std::size_t, Family> families;
        for (auto& [first, chain] : chains) {
            Family& family = families[root(first)];
            family.size += chain.length;
            family.chains.push_back(std::move(chain));
        }
        std::vector<Family> result;
        for (auto& [first, family] : families) {
            family.banks = banks_for(family);
            // Longest first, because settle() takes room in this order and short chains fit more
            // easily into what remains.
            std::ranges::stable_sort(family.chains, std::greater(), &Chain::length);
            result.push_back(std::move(family));
        }
        return result;
    }

    // A bank suits only if every block of the family accepts it. Wishes that contradict each other
    // leave the list empty, which settle() reports.
    std::vector<int> banks_for(const Family& family) const {
        std::vector<int> banks;
        for (int bank = 0; bank < static_cast<int>(spaces_.size()); ++bank) {
            bool suits = true;
            for (const Chain& chain : family.chains) {
                for (const PlannedBlock* block : chain.blocks) {
                    const Place& where = block->where;
                    // The first bank is refused only by a block with no wish at all; one that is
                    // fixed, lies behind or beside another, or lists its banks leaves that to the
                    // other conditions.
                    const bool free = where.offset < 0 && where.behind.empty();
                    suits = suits && (where.offset < 0 || RomFile::bank_of(where.offset) == bank) &&
                            (where.banks.empty() || std::ranges::count(where.banks, bank) > 0) &&
                            (bank > 0 || !free || !where.banks.empty() || !where.beside.empty());
                }
            }
            if (suits) {
                banks.push_back(bank);
            }
        }
        return banks;
    }

    /// Takes the place of a chain in which a block insists on one.
    void pin(Chain& chain, const Family& family) {
        for (std::size_t i = 0; i < chain.blocks.size(); ++i) {
            const int wanted = chain.blocks[i]->where.offset;
            if (wanted < 0) {
                continue;
            }
            // Counts back to the start of the chain: a block wanted at 0x4010 that lies 0x10 into
            // its chain puts the chain at 0x4000. If several blocks insist, all must arrive at the
            // same start.
            const int offset = wanted - chain.distances[i];
            if (chain.offset >= 0 && chain.offset != offset) {
                complain(chain.blocks[i]->name + " cannot lie at its place and behind " +
                         chain.blocks[i]->where.behind + " too.");
                return;
            }
            chain.offset = offset;
        }
        // Chains without a fixed place wait for settle(), which also speaks up for families
        // without a bank.
        if (chain.offset < 0 || family.banks.empty()) {
            return;
        }
        // A fixed block suits no bank but its own, so the list has exactly one entry here.
        BankSpace& space = spaces_[static_cast<std::size_t>(family.banks.front())];
        for (std::size_t i = 0; i < chain.blocks.size(); ++i) {
            PlannedBlock& block = *chain.blocks[i];
            const int offset = chain.offset + chain.distances[i];
            // Blocks are taken one by one, so gaps inside a fixed chain stay available to others.
            // settle() takes a chain's whole length instead.
            if (space.take_at(offset, block.size)) {
                block.offset = offset;
            } else {
                complain(format_text("%s (%d bytes) does not fit at $%X: %s.", block.name.c_str(),
                                     block.size, static_cast<unsigned>(offset),
                                     neighbour_of(offset, block.size).c_str()));
            }
        }
    }

    std::string neighbour_of(int offset, int size) const {
        for (const PlannedBlock& block : blocks_) {
            // Ends are exclusive: a block at 100 with 20 bytes does not collide with one at 120.
            if (block.offset >= 0 && block.offset < offset + size &&
                offset < block.offset + block.size) {
                return block.name + " lies there";
            }
        }
        return "the bank ends there";
    }

    /// Finds a bank for the chains that have no place yet: the fullest one in which all have room.
    void settle(Family& family) {
        std::vector<Chain*> open;
        for (Chain& chain : family.chains) {
            if (chain.offset < 0) {
                open.push_back(&chain);
            }
        }
        // A fully pinned family without a bank must go on to the complaint below, since pin() said
        // nothing about it.
        if (open.empty() && !family.banks.empty()) {
            return;
        }
        std::vector<int> offsets;
        BankSpace* chosen = nullptr;
        std::optional<BankSpace> left;
        int largest = 0;
        for (const int bank : family.banks) {
            BankSpace& space = spaces_[static_cast<std::size_t>(bank)];
            largest = std::max(largest, space.largest_gap());
            // Fewer free bytes win, and on a tie the earlier bank stays. `chosen` is still
            // untouched here, so both counts are from before this family.
            if (left && chosen->free_bytes() <= space.free_bytes()) {
                continue;
            }
            // Tried out on a copy, so a bank that holds only some of the chains loses nothing.
            BankSpace trial = space;
            std::vector<int> found;
            for (const Chain* chain : open) {
                if (const auto offset = trial.take(chain->length)) {
                    found.push_back(*offset);
                }
            }
            // Only a complete list is kept, since offsets[i] must belong to open[i].
            if (found.size() == open.size()) {
                offsets = std::move(found);
                chosen = &space;
                left = std::move(trial);
            }
        }
        if (!left) {
            complain_of_room(family, largest);
            return;
        }
        *chosen = std::move(*left);
        for (std::size_t i = 0; i < open.size(); ++i) {
            for (std::size_t block = 0; block < open[i]->blocks.size(); ++block) {
                open[i]->blocks[block]->offset = offsets[i] + open[i]->distances[block];
            }
        }
    }

    void complain_of_room(const Family& family, int largest) {
        if (family.banks.empty()) {
            complain("No bank suits " + family.names() + ".");
            return;
        }
        const std::string banks = family.banks.size() == 1
                                      ? "bank " + std::to_string(family.banks.front())
                                      : "any of " + std::to_string(family.banks.size()) + " banks";
        complain(
            format_text("%s (%d bytes) do not fit into %s, where at most %d are free in a row.",
                        family.names().c_str(), family.size, banks.c_str(), largest));
    }

    std::span<PlannedBlock> blocks_;
    std::vector<BankSpace> spaces_;
    std::map<std::string, std::size_t> numbers_;
    std::vector<std::string> problems_;
};

} // namespace

std::vector<std::string> plan_cartridge(std::span<PlannedBlock> blocks, int dump_size,
                                        int kept_free) {
    return Planner(blocks, dump_size, kept_free).run();
}

// Of a block's wishes only a fixed offset counts here; the others keep the order in which they
// were given.
std::vector<std::string> plan_wide_cartridge(std::span<PlannedBlock> blocks, int dump_size,
                                             int kept_free) {
    constexpr int STEP = 4;
    std::vector<PlannedBlock*> pinned;
    for (PlannedBlock& block : blocks) {
        if (block.where.offset >= 0) {
            block.offset = block.where.offset;
            pinned.push_back(&block);
        }
    }
    std::ranges::stable_sort(pinned, {}, &PlannedBlock::offset);
    std::vector<std::string> problems;
    int end = 0;
    for (const PlannedBlock* last = nullptr; const PlannedBlock* block : pinned) {
        if (block->offset < end) {
            problems.push_back(format_text(
                "%s does not fit at $%X: %s (%d bytes) lies there.", block->name.c_str(),
                static_cast<unsigned>(block->offset), last->name.c_str(), last->size));
        }
        end = std::max(end, block->offset + block->size);
        last = block;
    }
    for (PlannedBlock& block : blocks) {
        if (block.where.offset < 0) {
            // Rounds up to the next multiple of four: 10 becomes 12, and 12 stays.
            block.offset = (end + STEP - 1) / STEP * STEP;
            end = block.offset + block.size;
        }
    }
    if (end > dump_size - kept_free) {
        // If blocks end at 1050, the dump has 1024 bytes and 16 stay free, 42 are missing.
        problems.push_back(
            format_text("The cartridge needs %d bytes more.", end - dump_size + kept_free));
    }
    return problems;
}

} // namespace tavrel
