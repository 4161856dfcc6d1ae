#pragma once

#include <functional>

#include "game/save/save_data.h"

namespace tavrel {

namespace refusals {
inline constexpr char SAVE_FAILED[] = "save_failed", INVALID_SAVE[] = "invalid_save";
} // namespace refusals

class Gen2SaveStore;

/// The world that is being played, as far as its save is concerned.
struct SavedWorld {
    const GameData& data;
    Gen2WorldState& state;
    std::function<Gen2WorldSnapshot()> snapshot; ///< of the place and the state as they are now
    Gen2SaveStore* store = nullptr;              ///< null for a world that is never written
    std::function<bool()> script_runs{};
};

/// Puts the world as it is now into its save. Nothing is written during play without it: with
/// a party of today and a world of yesterday a gift could be had twice.
void take_world(Gen2SaveData& save, const SavedWorld& world);

/// Has a save written that a script may go on to change: then it waits for the script's end.
Result keep_with_script(Gen2SaveData& save, const SavedWorld& world);

/// A change to the saved game during play: all of it or nothing.
///
///     Gen2WorldTransaction transaction(world, *save);
///     if (!transaction) {
///         return transaction.result();
///     }
///     transaction.candidate().party[0].item = 0;
///     world.state.apply_changes(...);
///     return transaction.commit();
///
/// Begin before anything changes. Unless commit() succeeds, the save stays as it was and the
/// world's state goes back to what it was at the beginning, at the latest with this object.
class Gen2WorldTransaction {
public:
    /// With BEARS_OLD_FAULTS a save that is unsound already takes the change all the same: a story
    /// depends on it. finish() keeps it and tells that it is not on the disk.
    enum class Check { STRICT, BEARS_OLD_FAULTS };

    Gen2WorldTransaction(SavedWorld world, Gen2SaveData* save, Check check = Check::STRICT);
    Gen2WorldTransaction(SavedWorld world, Gen2SaveData& save)
        : Gen2WorldTransaction(std::move(world), &save) {}
    ~Gen2WorldTransaction() { restore(); }
    Gen2WorldTransaction(const Gen2WorldTransaction&) = delete;
    Gen2WorldTransaction& operator=(const Gen2WorldTransaction&) = delete;

    /// False if there is no save ("missing_save") or no sound one ("invalid_save"), and once the
    /// transaction has failed.
    explicit operator bool() const { return result_.ok; }
    const Result& result() const { return result_; }

    Gen2SaveData& candidate() { return candidate_; }

    /// Puts the candidate, with the world as it is now, in the save's place. Fails with
    /// "candidate_save_invalid" or "save_failed"; the message says more. A run with one catch per
    /// area is written at once if `persist` says so, or when the running script has ended.
    const Result& commit(bool persist = true);

    /// Gives up: the world's state goes back.
    void restore();

    // Where a script goes on with the change, nothing can go back afterwards. Check first, let the
    // script go on, then finish: that keeps the change in any case, and a failure only tells that
    // it is not on the disk.

    const Result& check();
    const Result& finish(bool persist = true);

private:
    const Result& fail(const char* reason, const Result& cause);
    Result write();

    SavedWorld world_;
    Gen2SaveData* save_;
    Gen2SaveData candidate_;
    Gen2WorldState before_;
    Result result_;
    bool open_ = false;  ///< the state may still have to go back
    bool sound_ = false; ///< the save was, before the change
};

/// Copies what a change may concern. Play time, the party that waits outside the contest, the count
/// of resets and the mark of the first save go on in the target.
void copy_into(Gen2SaveData& target, const Gen2SaveData& source);

} // namespace tavrel
