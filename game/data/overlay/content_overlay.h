#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/core/result.h"

namespace tavrel {

/// What mods can change. Rows of the first five kinds can also be new; of the others only the
/// cartridge's own can be patched.
enum class ContentKind {
    SPECIES,
    MOVE,
    ITEM,
    TRAINER,
    TYPE,
    MATCHUP,      ///< numbered by matchup_number()
    ENCOUNTER,    ///< numbered by encounter_number()
    FISHING,      ///< groups, from 1
    TREEMON,      ///< sets, from 0
    BUG_CONTEST,  ///< creatures of the contest, from 0
    ROAMING,      ///< roaming creatures, from 0
    FISHING_TIME, ///< groups by time of day, from 0
    CHECK         ///< of the world's catalogue
};
inline constexpr int CONTENT_KIND_COUNT = 13;

/// "species", "move", "bug_contest" and so on.
std::string_view name_of(ContentKind kind);
std::optional<ContentKind> content_kind_of(std::string_view name);

/// How a change was taken; a refusal has a reason and says in `detail` what it is about.
struct ContentResult : Result {
    std::string kind;
    std::int64_t number = 0;

    /// As mods see it.
    Record to_record() const;
};

/// The changes that mods make to game data: new rows, numbered from 256, and patches of the
/// cartridge's own. One mod owns each row that is changed.
///
/// Everything shows at the next read. A row that was handed out stays as it was for whoever holds
/// it.
class Gen2ContentOverlay {
public:
    static constexpr int FIRST_MOD_NUMBER = 256;
    static constexpr std::string_view ENCOUNTER_METHODS[] = {"grass", "surf", "swarm_grass",
                                                             "swarm_water"};

    /// A new row. What it does not name comes from a plain row of its kind; defining a number again
    /// replaces the owner's row.
    ContentResult define(std::string_view kind, std::string_view owner, std::int64_t number,
                         const Record& row);

    /// Fields to lay over a row of the cartridge. Records merge key by key, all else is replaced
    /// whole. Patching a number again replaces the owner's patch.
    ContentResult patch(std::string_view kind, std::string_view owner, std::int64_t number,
                        const Record& fields);

    /// The row to show in place of the cartridge's. A patch alone makes no row: an empty one stays
    /// empty.
    SharedRecord resolve(ContentKind kind, std::int64_t number, const SharedRecord& base) const;

    /// The shades of a picture that a mod supplies: "front", "back" and "icon" of a species, "pic"
    /// of a trainer. Null without one. Rows hold only the picture's size.
    SharedBytes picture(ContentKind kind, std::int64_t number, std::string_view name) const;

    bool defines(ContentKind kind, std::int64_t number) const;
    std::vector<int> defined_numbers(ContentKind kind) const;
    std::vector<std::int64_t> patched_numbers(ContentKind kind) const;

    /// What is laid over a row, or the whole of a new one; null if nobody changed it.
    SharedRecord fields_of(ContentKind kind, std::int64_t number) const;

    /// Empty if nobody changed the row.
    std::string owner_of(ContentKind kind, std::int64_t number) const;

    /// By what a mod says of the type, or by the cartridge's rule.
    bool type_is_physical(int type) const;

    /// The number of a map's table or of a pair of types; -1 for what there cannot be.
    static std::int64_t encounter_number(std::string_view method, int group, int number);
    static std::int64_t matchup_number(std::int64_t attacking, std::int64_t defending);

    /// Makes the new rows that an owner has by now its lasting ones...
    void keep_rows(std::string_view owner);

    /// ...and takes it back to them: its patches go, and whatever it has defined since.
    void clear_since_kept(std::string_view owner);

    /// Releases all rows of an owner, or only its patches, of one kind or of all.
    void clear_owner(std::string_view owner);
    void clear_patches(std::string_view owner, std::optional<ContentKind> kind = {});

    /// Forgets everything.
    void reset();

    /// True until the first change after a reset; also once all owners were cleared, it stays
    /// false.
    bool is_empty() const { return !changed_; }

    /// Rises with every change. Whoever keeps something made of rows makes it anew when this
    /// differs.
    std::int64_t revision() const { return revision_; }

private:
    struct Change {
        std::string owner;
        bool defined = false;
        SharedRecord fields;
        std::map<std::string, SharedBytes, std::less<>> pictures;
    };
    using Changes = std::map<std::int64_t, Change>;

    ContentResult store(ContentKind kind, std::string_view owner, std::int64_t number,
                        const Record& fields, bool defined);
    const Change* find(ContentKind kind, std::int64_t number) const;
    static void release(Changes& changes, std::string_view owner);

    std::array<Changes, CONTENT_KIND_COUNT> changes_, kept_;
    bool changed_ = false;
    std::int64_t revision_ = 0;
};

} // namespace tavrel
