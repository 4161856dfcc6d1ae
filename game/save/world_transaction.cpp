/*
 * Lets a change work on a copy of the save and on the live world state, then keeps both or puts
 * the state back. The constructor settles and validates the copy and remembers the state. commit()
 * checks, writes and only then touches the real save, while finish() keeps the change even if
 * writing fails. `open_` tells whether the state may still go back.
 */
#include "game/save/world_transaction.h"

#include "game/save/save_store.h"
#include "game/save/save_validator.h"

namespace tavrel {

void take_world(Gen2SaveData& save, const SavedWorld& world) {
    save.world = world.snapshot();
    // A gift that was fetched must not lie there again when the new pack is loaded.
    save.mystery_gift = world.state.mystery_gift;
    save.mystery_gift.backup();
}

Result keep_with_script(Gen2SaveData& save, const SavedWorld& world) {
    // A world without a store counts as written.
    return !world.store                               ? Result()
           : world.script_runs && world.script_runs() ? world.store->update_later(save, world.data)
                                                      : world.store->update(save, world.data);
}

Gen2WorldTransaction::Gen2WorldTransaction(SavedWorld world, Gen2SaveData* save, Check check)
    : world_(std::move(world)), save_(save) {
    if (!save) {
        result_ = Result::failure("missing_save");
        return;
    }
    candidate_ = *save;
    const Result valid = Gen2SaveValidator::settle_and_validate(candidate_, world_.data);
    sound_ = valid.ok;
    if (!sound_ && check == Check::STRICT) {
        result_ = {false, refusals::INVALID_SAVE, {}, valid.message};
        return;
    }
    before_ = world_.state;
    open_ = true;
}

const Result& Gen2WorldTransaction::check() {
    // A save that was unsound from the start is not tested again, as its old faults would refuse
    // every change.
    if (open_ && sound_) {
        take_world(candidate_, world_);
        if (const Result valid = Gen2SaveValidator::settle_and_validate(candidate_, world_.data);
            !valid) {
            return fail("candidate_save_invalid", valid);
        }
    }
    return result_;
}

const Result& Gen2WorldTransaction::commit(bool persist) {
    if (!open_ || !check()) {
        return result_;
    }
    if (const Result written = persist ? write() : Result(); !written) {
        return fail(refusals::SAVE_FAILED, written);
    }
    // Cleared before the object dies, or the destructor would take the world state back from under
    // the saved change.
    open_ = false;
    copy_into(*save_, candidate_);
    return result_;
}

const Result& Gen2WorldTransaction::finish(bool persist) {
    if (open_) {
        open_ = false;
        take_world(candidate_, world_);
        const Result written = persist ? keep_with_script(candidate_, world_) : Result();
        copy_into(*save_, candidate_);
        if (!written) {
            result_ = {false, refusals::SAVE_FAILED, {}, written.message};
        }
    }
    return result_;
}

Result Gen2WorldTransaction::write() {
    return keep_with_script(candidate_, world_);
}

const Result& Gen2WorldTransaction::fail(const char* reason, const Result& cause) {
    result_ = {false, reason, {}, cause.message};
    restore();
    return result_;
}

void Gen2WorldTransaction::restore() {
    // The exchange makes a second call do nothing, so fail() and the destructor can both come
    // here.
    if (std::exchange(open_, false) && world_.state.values() != before_.values()) {
        world_.state.restore(before_);
    }
}

void copy_into(Gen2SaveData& target, const Gen2SaveData& source) {
    // These two are set aside because copy_from() may overwrite them with the candidate's older
    // values.
    const VellGameTime time = target.game_time;
    auto stashed = std::move(target.contest_stashed_party);
    target.copy_from(source);
    target.game_time = time;
    target.contest_stashed_party = std::move(stashed);
}

} // namespace tavrel
