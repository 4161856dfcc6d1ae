/*
 * Tells characters on an endless round from scenes that lead somewhere, and looks after the rest
 * of the script memory: stored scripts turned into nodes, marks by name, memory taken over from an
 * earlier game, names in texts. Patrol collects one record per pass of the map's script, and a
 * record that recurs turns the states passed meanwhile into patrol states. Some marks live both in
 * the script memory and in the overworld, so reading, writing and taking up have to keep the two
 * in step.
 */
#include "game/world/gen1/script_memory.h"

#include <algorithm>
#include <utility>

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/import/text/text_filling.h"

namespace tavrel {

void Patrol::begin_pass(int state) {
    reach(state);
    begun_ = false;
}

void Patrol::reach(int state) {
    state_ = state;
    passed_.set(state);
}

void Patrol::begin_walk(int object, Cell from, const WorldValues& world,
                        const Gen1Aftermath& memory) {
    constexpr std::size_t LONG_ENOUGH = 3;     // so many walks
    constexpr std::size_t LONGEST = 256;       // nobody walks as often before he speaks
    constexpr std::ptrdiff_t MOST_COUNTED = 8; // by a scene that counts them in memory alone
    was_free_ = false;
    // In a state already known as a patrol nothing more is recorded, and begun_ stays as it is.
    // Otherwise only the first walk of a pass counts.
    if (goes_on() || std::exchange(begun_, true)) {
        return;
    }
    if (starts_.empty()) {
        passed_ = {state_};
    }
    Start start{object, from, world, memory};
    const auto looks_alike = [&start](const Start& before) {
        return before.object == start.object && before.cell == start.cell &&
               before.world == start.world;
    };
    // A record equal in everything, script memory included, is a repeat at once; with the memory
    // left out it takes eight earlier ones. Of three equal walks the second is a repeat, but the
    // list holds only two; the third makes it a patrol.
    const bool again = std::ranges::count(starts_, start) > 0 ||
                       std::ranges::count_if(starts_, looks_alike) >= MOST_COUNTED;
    starts_.push_back(std::move(start));
    if ((again && starts_.size() >= LONG_ENOUGH) || starts_.size() == LONGEST) {
        for (const int state : passed_) {
            rounds_.set(state);
        }
    }
}

void Patrol::note_free_pass() {
    // The first free pass only sets the flag; from the second on, with no walk between, the
    // records are dropped. rounds_ stays, so a known patrol remains one.
    if (std::exchange(was_free_, true)) {
        begin_anew();
    }
}

namespace {

/// Marks that the overworld keeps itself, as far as it has to know them.
struct KeptMark {
    std::string_view name;
    bool Gen1State::*mark;
};
constexpr KeptMark KEPT_MARKS[] = {
    {"gym_leader", &Gen1State::gym_leader},
    {"zumbrel_script_active", &Gen1State::companion_script_active},
    {"pushed_boulder", &Gen1State::pushed_boulder},
};

const KeptMark* kept_mark(std::string_view name) {
    const auto* found = std::ranges::find(KEPT_MARKS, name, &KeptMark::name);
    return found == std::end(KEPT_MARKS) ? nullptr : found;
}

} // namespace

const NodeList& nodes_of(Gen1World& gen1, const List& stored) {
    constexpr int MOST_ANSWERS =
        4096; ///< that one script keeps: those that it leads into keep more
    const auto [place, missing] = gen1.memory.nodes.try_emplace(&stored);
    if (missing) {
        place->second = nodes_from(stored);
        // The size already counts the new entry: the first script passes 4096, the second 8192.
        count_answers_from(place->second,
                           MOST_ANSWERS * static_cast<int>(gen1.memory.nodes.size()));
    }
    return place->second;
}

int volatile_value(const Gen1World& gen1, std::string_view name) {
    const int value = gen1.memory.volatiles.of(std::string(name));
    const KeptMark* kept = kept_mark(name);
    return value == 0 && kept && gen1.world.first.*kept->mark ? 1 : value; // set by the overworld
}

void set_volatile(Gen1World& gen1, const std::string& name, int value) {
    gen1.memory.volatiles.set(name, value);
    if (const KeptMark* kept = kept_mark(name)) {
        gen1.world.first.*kept->mark = value != 0;
    }
}

void take_up(Gen1World& gen1, const Gen1Aftermath& left) {
    // Replaces only the Gen1Aftermath part; steps, pending and patrol keep what they hold. The
    // loop then also clears marks that are 0 in it.
    static_cast<Gen1Aftermath&>(gen1.memory) = left;
    for (const KeptMark& kept : KEPT_MARKS) {
        gen1.world.first.*kept.mark = left.volatiles.of(std::string(kept.name)) != 0;
    }
}

std::string with_names(const Gen1World& gen1, std::string_view text) {
    return with_names(gen1.world, text);
}

std::string with_names(const Overworld& world, std::string_view text,
                       const std::vector<Filling>& values) {
    const auto or_unnamed = [](const std::string& name) { return name.empty() ? "???" : name; };
    return filled(
        text, values,
        {{"<PLAYER>", or_unnamed(world.player.name)}, {"<RIVAL>", or_unnamed(world.rival_name)}});
}

std::string special_text(const Gen1World& gen1, std::string_view run, std::string_view name) {
    return with_names(gen1, gen1.data().texts().special_text(run, name));
}

} // namespace tavrel
