#pragma once

#include <algorithm>
#include <vector>

namespace tavrel {

/// Who of the player's party has fought the current enemy and may share its experience. They keep
/// the order in which they came in.
class Participants {
public:
    void begin_with(int index) { members_ = {{index, true}}; }
    void join(int index) {
        if (Member* member = find(index)) {
            member->counts = true;
        } else {
            members_.push_back({index, true});
        }
    }
    void leave(int index) {
        if (Member* member = find(index)) {
            member->counts = false;
        }
    }

    /// Whoever fought, fainted and was revived counts again.
    void revive(int index) {
        if (Member* member = find(index)) {
            member->counts = true;
        }
    }

    std::vector<int> indexes() const {
        std::vector<int> counting;
        for (const Member& member : members_) {
            if (member.counts) {
                counting.push_back(member.index);
            }
        }
        return counting;
    }

private:
    struct Member {
        int index = 0;
        bool counts = true;
    };
    Member* find(int index) {
        const auto found = std::ranges::find(members_, index, &Member::index);
        return found == members_.end() ? nullptr : &*found;
    }

    std::vector<Member> members_;
};

} // namespace tavrel
