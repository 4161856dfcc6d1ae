/*
 * Plays a game forward until nothing more can be had, and judges a placement by what was taken on
 * the way. Run keeps tasks for checks and for scripts that set facts; a task waits first for its
 * place to be reached, then for its conditions. What a task brings is noted in changed_, and the
 * next round uses those keys to open gates and to try blocked tasks again. When a round brings
 * nothing new, the usable moves are reckoned afresh, and a gain starts the flood over on another
 * graph. Each question plays its own Run against the same constant Plan.
 */
#include "game/world/catalogue/progression.h"

#include <algorithm>

#include "game/data/overlay/content_overlay.h"
#include "game/world/catalogue/progression_plan.h"

namespace tavrel {

namespace {

using Kind = Condition::Kind;

/// A condition that does not hold yet, and after which change it is worth asking again. An HM that
/// is held still waits for the badge that allows its move.
struct Unmet {
    // The key is what the task is filed under in blocked_, and may be wider than the condition: a
    // demand for five badges waits under Plan::ANY_BADGE.
    Condition condition, key;
    int badge = -1, for_item = 0;

    // A missing badge is named before the condition itself, and for_item adds the HM that is
    // already held but cannot be used without it.
    Record requirement() const {
        return for_item > 0 ? Record{{"badge", badge}, {"for_item", for_item}}
               : badge >= 0 ? Record{{"badge", badge}}
                            : condition.requirement();
    }
};

} // namespace

/// One game, played as far as it goes.
class Gen2WorldProgression::Run {
public:
    // The whole game is played in here, so a Run is finished once it exists. The open gates have
    // to be in place before play(), as flood_again() carries them into each new flood.
    Run(const Plan& plan, const Patches& patches, const HeldThings& held)
        : plan_(plan),
          facts_(plan.initial),
          items_(held.items.begin(), held.items.end()),
          badges_(held.badges.begin(), held.badges.end()),
          closed_(plan.closed_at_start),
          links_(plan.catalog.story().links.size(), 1),
          wild_(plan.wild.size(), 1),
          flood_(plan.walk.graph(0)) {
        lay_over(patches);
        flood_.open = plan.open_at_start;
        play();
    }

    bool took(std::size_t row) const { return taken_[row] != 0; }
    const Plan::Gift& gift(std::size_t row) const { return gifts_[row]; }

    /// Whether the player has it at the end, from wherever.
    bool holds(const Plan::Gift& gift) const {
        return (gift.badge < 0 || badges_.contains(gift.badge)) &&
               (gift.item <= 0 || items_.contains(gift.item));
    }

    SharedRecord row(std::size_t index) const {
        const auto patched = patched_.find(index);
        return patched == patched_.end() ? plan_.rows[index].row : patched->second;
    }

    /// Why a check was not taken.
    Record requirement(std::size_t index) {
        // Place and conditions are those of the plan: a patch alters what a check gives, not what
        // it asks for. Only the map that is reported comes from the patched row.
        const Plan::Row& row = plan_.rows[index];
        if (!flood_.reaches(row.place)) {
            return {{"map", value_of(*this->row(index), "map")}};
        }
        const auto unmet = first_unmet(row.requires_all);
        return unmet ? unmet->requirement() : Record();
    }

private:
    /// Something that waits for its place to be reached and for its conditions.
    struct Task {
        const Conditions* conditions;
        StoryPlace place;
        // Tells the two sorts of task apart: -1 for a script, which has a setter instead.
        int row = -1;
        const Gen2WorldStory::Setter* setter = nullptr;
        // Stays true when the graph is replaced; from then on the task waits for conditions only.
        bool placed = false;
    };
    // Bounds the loop in play(), which otherwise ends at a round without change that brings no new
    // move either.
    static constexpr int MAX_ROUNDS = 512;

    /// Only the rows that are changed are made anew.
    void lay_over(const Patches& patches) {
        Gen2ContentOverlay overlay;
        for (const auto& [id, fields] : patches) {
            overlay.patch(name_of(ContentKind::CHECK), "progression", id, fields);
        }
        gifts_.reserve(plan_.rows.size());
        for (const Plan::Row& row : plan_.rows) {
            const bool changed = patches.contains(row.id);
            if (changed) {
                // Until the push below, the size of gifts_ is the number of the row at hand, so
                // patched_ is keyed by the same number as gifts_ and taken_.
                patched_[gifts_.size()] = overlay.resolve(ContentKind::CHECK, row.id, row.row);
            }
            gifts_.push_back(changed ? plan_.gift_of(*patched_[gifts_.size()]) : row.gift);
        }
        taken_.resize(plan_.rows.size());
    }

    // The first flood comes before the tasks because it sizes waiting_, into which place() files
    // them. Each round then works through what the last one changed, while its own changes gather
    // for the next.
    void play() {
        moves_ = usable_moves();
        flood_again();
        add_tasks();
        std::unordered_set<Condition> before;
        for (int round = 0; round < MAX_ROUNDS; ++round) {
            open_gates(round == 0, before);
            open_links();
            unblock(before);
            // Has to be read before place_fresh(), which empties the list.
            const bool moved = !flood_.fresh.empty();
            place_fresh();
            // New ground may have new wild species, and nothing else reports them. So tasks that
            // wait for a number of species are asked again after each advance.
            if (moved && blocked_.contains(Plan::ANY_SPECIES)) {
                changed_.insert(Plan::ANY_SPECIES);
            }
            before = std::exchange(changed_, {});
            if (moved || !before.empty()) {
                continue;
            }
            // Asked only after a quiet round, since other moves mean another graph and a flood
            // from the start. A badge won in round 3 is used for gates and tasks in round 4, but
            // for moves only once all has settled.
            const auto usable = usable_moves();
            if (usable == moves_) {
                return;
            }
            moves_ = usable;
            flood_again();
        }
    }

    // Having the machine is not enough: if its move is tied to a badge, that badge is needed too.
    Gen2WorldReachability::Moves usable_moves() const {
        Gen2WorldReachability::Moves moves = 0;
        for (const auto& [item, machine] : plan_.machines) {
            if (items_.contains(item) && (machine.badge < 0 || badges_.contains(machine.badge))) {
                moves |= Gen2WorldReachability::bit_of(machine.move);
            }
        }
        return moves;
    }

    /// From the start, with the moves known by now. Everything that still waits looks for its place
    /// in the new graph.
    void flood_again() {
        // Opened gates are carried over, for their numbers do not depend on the graph.
        Gen2WorldReachability::Flood flood(plan_.walk.graph(moves_));
        flood.open = std::move(flood_.open);
        flood_ = std::move(flood);
        flood_.spread(flood_.graph->vertices_at(plan_.start));
        // The lists go by vertices of the old graph, so they are emptied and filled again.
        waiting_.assign(flood_.reached.size(), {});
        for (std::size_t task = 0; task < tasks_.size(); ++task) {
            // Tasks already placed are done or wait in blocked_; placing them again would file
            // them twice.
            if (!tasks_[task].placed) {
                place(static_cast<int>(task));
            }
        }
    }

    // Tasks

    void add_tasks() {
        for (std::size_t i = 0; i < plan_.rows.size(); ++i) {
            const Plan::Row& row = plan_.rows[i];
            tasks_.push_back({&row.requires_all, row.place, static_cast<int>(i)});
        }
        for (const Gen2WorldStory::Setter* setter : plan_.setters) {
            // A script with no place still gets one task, and one with several gets a task for
            // each, so that whichever is reached first sets the facts.
            if (setter->at.empty()) {
                tasks_.push_back({&setter->requires_all, {}, -1, setter});
            }
            for (const StoryPlace& place : setter->at) {
                tasks_.push_back({&setter->requires_all, place, -1, setter});
            }
        }
        for (std::size_t task = 0; task < tasks_.size(); ++task) {
            place(static_cast<int>(task));
        }
    }

    void place(int number) {
        Task& task = tasks_[number];
        if (flood_.reaches(task.place)) {
            task.placed = true;
            attempt(number);
            return;
        }
        // Filed under every vertex from which the place might be reached, so the same task can
        // stand in several lists; the check of placed in place_fresh() skips those already dealt
        // with.
        for (const int vertex : flood_.graph->vertices_near(task.place)) {
            waiting_[vertex].push_back(number);
        }
    }

    void place_fresh() {
        for (const int vertex : std::exchange(flood_.fresh, {})) {
            // The list is taken out first because place() may add to waiting_ during the loop.
            for (const int task : std::exchange(waiting_[vertex], {})) {
                if (!tasks_[task].placed) {
                    place(task);
                }
            }
        }
    }

    // Files a task under its first unmet condition only. Once that key changes the task is tried
    // again from the top, and may then be filed under a later condition.
    void attempt(int number) {
        const Task& task = tasks_[number];
        if (const auto unmet = first_unmet(*task.conditions)) {
            blocked_[unmet->key].push_back(number);
        } else if (task.setter) {
            for (const Condition fact : task.setter->sets) {
                set(fact);
            }
        } else {
            take(task.row);
        }
    }

    void unblock(const std::unordered_set<Condition>& changed) {
        for (const Condition key : changed) {
            // Taking the list out of the map lets attempt() file a task under the same key again:
            // one that wants five badges comes back here after each badge until the fifth.
            if (auto blocked = blocked_.extract(key)) {
                std::ranges::for_each(blocked.mapped(), [this](int task) { attempt(task); });
            }
        }
    }

    // The check counts as taken even if it gives nothing new. Only a first copy of an item or
    // badge is reported as a change, so duplicates do not keep the rounds going.
    void take(int row) {
        taken_[row] = 1;
        const Plan::Gift& gift = gifts_[row];
        if (gift.item > 0 && items_.insert(gift.item).second) {
            changed_.insert({Kind::ITEM, gift.item});
        }
        if (gift.badge >= 0 && badges_.insert(gift.badge).second) {
            changed_.insert(Plan::ANY_BADGE);
        }
    }

    void set(Condition fact) {
        if (!facts_.insert(fact).second) {
            return;
        }
        changed_.insert(fact);
        // Gates wait for any other scene of the map rather than a certain one, hence the second
        // key.
        if (fact.kind() == Kind::SCENE) {
            scenes_[fact.map()].insert(fact);
            changed_.insert(Plan::any_scene(fact));
        }
    }

    // Conditions

    bool holds(Condition condition) {
        const int number = condition.number();
        // facts_ only grows, so a flag and its opposite can both hold: each was true at some time.
        // A negated flag fails only if the flag is set at the start, some kept script can clear it
        // and none has yet. Items and badges can always be thought of as not yet taken.
        if (condition.negated()) {
            return condition.kind() == Kind::ITEM || condition.kind() == Kind::BADGES ||
                   facts_.contains(condition) || !plan_.settable.contains(condition) ||
                   !plan_.initial.contains(!condition);
        }
        switch (condition.kind()) {
            case Kind::ITEM:
                // An item that plan_.items does not list counts as held, so that it blocks
                // nothing.
                return items_.contains(number) || !plan_.items.contains(number);
            case Kind::BADGES:
                return std::ssize(badges_) >= number;
            case Kind::OWNED:
                return owned_species() >= number;
            case Kind::SPECIAL:
                return false;
            default:
                break;
        }
        if (const int badge = plan_.badge_of(condition); badge >= 0) {
            return badges_.contains(badge);
        }
        // What no kept script can set is taken as given instead of blocking for good. Scene 0 is
        // where a map begins.
        return facts_.contains(condition) || !plan_.settable.contains(condition) ||
               (condition.kind() == Kind::SCENE && condition.value() == 0);
    }

    std::optional<Unmet> first_unmet(const Conditions& conditions) {
        for (const Condition condition : conditions) {
            const int badge = plan_.badge_of(condition);
            if (!holds(condition)) {
                // take() reports badges only as ANY_BADGE and play() reports species only as
                // ANY_SPECIES; a task filed under the exact condition would never be woken.
                const Condition key = condition.kind() == Kind::OWNED ? Plan::ANY_SPECIES
                                      : condition.kind() == Kind::BADGES || badge >= 0
                                          ? Plan::ANY_BADGE
                                          : condition;
                return Unmet{condition, key, badge};
            }
            if (condition.kind() != Kind::ITEM || condition.negated()) {
                continue;
            }
            // An HM in the list stands for the use of its move, so holding it does not suffice
            // while its badge is missing. Other machines need only be held.
            const auto machine = plan_.machines.find(condition.number());
            if (machine != plan_.machines.end() && machine->second.hm &&
                machine->second.badge >= 0 && !badges_.contains(machine->second.badge)) {
                return Unmet{condition, Plan::ANY_BADGE, machine->second.badge, condition.number()};
            }
        }
        return std::nullopt;
    }

    // Counts by need: each call adds the species of maps reached since the last one, and each map
    // is read once. A species found on several maps counts once.
    int owned_species() {
        for (std::size_t i = 0; i < wild_.size(); ++i) {
            if (wild_[i] && flood_.reaches({plan_.wild[i].map})) {
                wild_[i] = 0;
                owned_.insert(plan_.wild[i].species.begin(), plan_.wild[i].species.end());
            }
        }
        return static_cast<int>(owned_.size());
    }

    // Ways

    /// Whether a condition that keeps a gate closed has ended. A scene that a script only passes
    /// through does not count.
    bool ended(Condition closing) {
        if (closing.kind() == Kind::SCENE) {
            return std::ranges::any_of(scenes_[closing.map()], [&](Condition scene) {
                return scene != closing && !plan_.catalog.story().transient.contains(scene);
            });
        }
        // holds() says yes to every negated item, so a gate closed by having an item would open at
        // once without this exception. One closed by lacking an item opens when the item is held.
        return (closing.kind() != Kind::ITEM || closing.negated()) && holds(!closing);
    }

    void open_gates(bool all, const std::unordered_set<Condition>& changed) {
        std::set<int> candidates;
        for (std::size_t i = 0; all && i < closed_.size(); ++i) {
            candidates.insert(candidates.end(), static_cast<int>(i));
        }
        // In later rounds only gates filed under a changed key are looked at; the set drops those
        // named by several keys.
        for (const Condition key : changed) {
            if (const auto gates = plan_.gates_by_key.find(key);
                gates != plan_.gates_by_key.end()) {
                candidates.insert(gates->second.begin(), gates->second.end());
            }
        }
        for (const int candidate : candidates) {
            auto& [index, closing] = closed_[candidate];
            if (flood_.open[index]) {
                continue;
            }
            // The conditions of one list close the gate only together, so the end of any one
            // removes the list. The gate opens when no list is left: with lists {A, B} and {C}, it
            // takes the end of A or B, and of C.
            std::erase_if(closing, [&](const Conditions* list) {
                return std::ranges::any_of(*list, [&](Condition c) { return ended(c); });
            });
            if (closing.empty()) {
                flood_.open_gate(index);
            }
        }
    }

    void open_links() {
        const Gen2WorldStory& story = plan_.catalog.story();
        for (std::size_t i = 0; i < links_.size(); ++i) {
            if (links_[i] && !first_unmet(story.links[i].requires_all)) {
                links_[i] = 0;
                // Links are numbered after all gates: with 40 gates, link 3 is number 43.
                // Plan::sort_gates() lays out open_at_start in the same way.
                flood_.open_gate(static_cast<int>(story.gates.size() + i));
            }
        }
    }

    const Plan& plan_;
    std::vector<Plan::Gift> gifts_; ///< by row
    std::map<std::size_t, SharedRecord> patched_;
    std::vector<char> taken_;

    std::unordered_set<Condition> facts_;
    std::map<MapId, std::set<Condition>> scenes_; ///< that scripts have set
    std::set<int> items_, badges_, owned_;

    // A copy of the plan's list, because open_gates() strikes out closing lists as they end.
    std::vector<Plan::Gate> closed_;
    std::vector<char> links_, wild_; ///< not yet open, not yet reached
    Gen2WorldReachability::Moves moves_ = 0;
    Gen2WorldReachability::Flood flood_;

    std::vector<Task> tasks_;
    std::vector<std::vector<int>> waiting_; ///< tasks by the vertices of their places
    std::unordered_map<Condition, std::vector<int>> blocked_;
    std::unordered_set<Condition> changed_; ///< in this round
};

// A good verdict has an empty "missing"; one that failed for want of a catalogue has no such field
// at all.
Record PlacementVerdict::to_record() const {
    Record record{{"ok", ok}};
    if (!ok) {
        record["reason"] = reason;
    }
    record["reached"] = reached;
    record["critical"] = critical;
    if (missing) {
        record["missing"] = Record{{"check", value_of(*missing, "id")},
                                   {"kind", value_of(*missing, "kind")},
                                   {"requirement", requirement}};
    } else if (ok) {
        record["missing"] = Record();
    }
    return record;
}

Gen2WorldProgression::Gen2WorldProgression(const GameData& data) {
    if (const Gen2WorldCatalog* catalog = data.catalog()) {
        plan_ = std::make_unique<const Plan>(data, catalog->rows());
    }
}

// Defined here because Plan is incomplete in the header, and unique_ptr needs the whole type to
// delete it.
Gen2WorldProgression::~Gen2WorldProgression() = default;

// The first pass looks for critical gifts, as patched, that were not taken. That misses a badge
// replaced by a common item, as the row is then no longer critical; so the second pass asks
// whether each critical gift of the unpatched rows is held in the end, from whichever check. Only
// the first failure is reported, though the counts cover all rows.
PlacementVerdict Gen2WorldProgression::validate(const Patches& patches) const {
    PlacementVerdict verdict;
    if (!plan_) {
        verdict.reason = "missing_catalog";
        return verdict;
    }
    Run run(*plan_, patches, {});
    for (std::size_t i = 0; i < plan_->rows.size(); ++i) {
        verdict.reached += run.took(i) ? 1 : 0;
        verdict.critical += run.gift(i).critical ? 1 : 0;
        if (run.gift(i).critical && !run.took(i) && !verdict.missing) {
            verdict.missing = run.row(i);
            verdict.requirement = run.requirement(i);
        }
    }
    // What the cartridge gave there may have gone from the world.
    for (std::size_t i = 0; i < plan_->rows.size() && !verdict.missing; ++i) {
        const Plan::Gift& own = plan_->rows[i].gift;
        if (own.critical && !run.holds(own)) {
            verdict.missing = plan_->rows[i].row;
            verdict.requirement =
                own.badge >= 0 ? Record{{"badge", own.badge}} : Record{{"item", own.item}};
        }
    }
    verdict.ok = !verdict.missing;
    verdict.reason = verdict.ok ? "" : "unreachable_check";
    return verdict;
}

// Lists the ids in the order of the plan's rows. Without a catalogue the list is empty, which
// looks the same as nothing being reachable; validate() tells the two apart.
std::vector<std::int64_t> Gen2WorldProgression::reachable(const Patches& patches,
                                                          const HeldThings& held) const {
    std::vector<std::int64_t> ids;
    if (plan_) {
        const Run run(*plan_, patches, held);
        for (std::size_t i = 0; i < plan_->rows.size(); ++i) {
            if (run.took(i)) {
                ids.push_back(plan_->rows[i].id);
            }
        }
    }
    return ids;
}

} // namespace tavrel
