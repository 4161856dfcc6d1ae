#include "game/save/world_transaction.h"

#include "game/save/save_store.h"
#include "game/save/save_validator.h"

namespace tavrel {

Gen2WorldTransaction::Gen2WorldTransaction(SavedWorld world, Gen2SaveData& save)
    : world_(std::move(world)), save_(save) {
    if (const Result valid = Gen2SaveValidator::validate(save, world_.data); !valid) {
        result_ = {false, "invalid_save", {}, valid.message};
        return;
    }
    candidate_ = save;
    before_ = world_.state;
    open_ = true;
}

const Result& Gen2WorldTransaction::commit(bool persist) {
    if (!open_) {
        return result_;
    }
    candidate_.world = world_.snapshot();
    if (const Result valid = Gen2SaveValidator::validate(candidate_, world_.data); !valid) {
        return fail("candidate_save_invalid", valid);
    }
    if (persist && world_.store) {
        // A gift that was fetched must not lie there again when the new pack is loaded.
        candidate_.mystery_gift = world_.state.mystery_gift;
        candidate_.mystery_gift.backup();
        if (const Result stored = world_.store->update(candidate_, world_.data); !stored) {
            return fail("save_failed", stored);
        }
    }
    open_ = false;
    copy_into(save_, candidate_);
    return result_;
}

const Result& Gen2WorldTransaction::fail(const char* reason, const Result& cause) {
    result_ = {false, reason, {}, cause.message};
    restore();
    return result_;
}

void Gen2WorldTransaction::restore() {
    if (std::exchange(open_, false) && world_.state.values() != before_.values()) {
        world_.state.restore(before_);
    }
}

void copy_into(Gen2SaveData& target, const Gen2SaveData& source) {
    const VellGameTime time = target.game_time;
    auto stashed = std::move(target.contest_stashed_party);
    target.copy_from(source);
    target.game_time = time;
    target.contest_stashed_party = std::move(stashed);
}

} // namespace tavrel
