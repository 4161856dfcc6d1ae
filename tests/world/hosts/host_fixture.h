/*
 * Sets up a complete HostWorld for tests, with no real script or user interface behind it.
 * host_rows() lays down the items, a test changes the running state with put() and calls host
 * functions, and what they store goes through the snapshot function into save and the store.
 * Answers to a waiting script end up in the answers list instead of in a script. The host refers
 * back to members of the fixture, so the fixture must stay where it was built.
 */
#pragma once

#include "game/core/random.h"
#include "game/world/hosts/host_world.h"
#include "game/world/script/script_result.h"
#include "tests/save/save_fixture.h"

namespace tavrel {

/// A running game around the small save: its world's state, a pack, and a script that waits.
struct HostFixture : SaveFixture {
    static constexpr int POTION = 18, GREAT_BALL = 4, MASTER_BALL = 1, KEY = 7, STONE = 8,
                         CANDY = 32, REPEL = 20, MACHINE = 191, HIDDEN_MACHINE = 243, NUT = 92,
                         IRON = 28, REVIVE = 39, ASH = 156, HERB = 124;
    static constexpr int MANY = 100; ///< from here on there are enough to fill a pocket

    explicit HostFixture(const char* edition = "quenloe")
        : HostFixture(host_rows(edition).build()) {}
    explicit HostFixture(TestGame made) : SaveFixture(std::move(made)) {}

    static TestGameBuilder host_rows(const char* edition) {
        const auto item = [](const char* name, int pocket, Record more = {}) {
            // emplace leaves an entry alone that is already there, so a price or pocket passed in
            // more would win over the default.
            more.emplace("name", name);
            more.emplace("pocket", pocket);
            more.emplace("price", 300);
            return more;
        };
        TestGameBuilder rows = game_rows(edition);
        for (int more = 0; more < 20; ++more) {
            rows.item(MANY + more, item("PEBBLE", 1));
        }
        return rows.item(NUT, item("NUT", 1))
            .item(POTION, item("POTION", 1, {{"field_menu", 5}, {"heal_amount", 20}}))
            .item(GREAT_BALL, item("GREAT BALL", 3))
            .item(MASTER_BALL, item("MASTER BALL", 3))
            .item(KEY, item("KEY", 2, {{"permissions", 128}}))
            .item(REPEL, item("REPEL", 1))
            .item(CANDY, item("CANDY", 1))
            .item(IRON, item("IRON", 1))
            .item(REVIVE, item("REVIVE", 1))
            .item(HERB, item("HERB", 1))
            .item(ASH, item("ASH", 1))
            .item(MACHINE, item("TM01", 4))
            .item(HIDDEN_MACHINE, item("HM01", 4))
            .trainer(1, {{"name", "RIVAL"}});
    }

    // Sets the quantity and does not add to it; 0 takes the item out. This touches the running
    // state, not the copy in the save.
    void put(int item, int quantity) { state.apply_changes({.items = {{item, quantity}}}); }

    /// Lets a script wait for the answer to a request.
    template <typename T>
    void ask(T values) {
        request.values = std::move(values);
        // The host keeps just the address, which is why the request is a member and not a local
        // variable.
        host.request = &request;
    }

    /// The state that the save holds; its copy shares nothing with the running one.
    const Gen2WorldState& saved_state() const { return save.world->world_state; }

    Gen2WorldState state;
    ScriptedRandom random{0};

    RuntimeRequest request;
    std::vector<RuntimeAnswer> answers; ///< that the script got
    bool script_fails = false;

    // Members are built in the order of their declaration, so whatever the host takes in has to
    // stand above it.
    HostWorld host{.saved = {.data = *game,
                             .state = state,
                             .snapshot =
                                 [this] {
                                     // Starts from the world as last saved and exchanges its state
                                     // for the running one. save.world must therefore be set
                                     // before anything is stored.
                                     Gen2WorldSnapshot now = *save.world;
                                     now.world_state = state;
                                     return now;
                                 },
                             .store = &store},
                   .save = &save,
                   .random = random,
                   .resume = [this](const RuntimeAnswer& answer, const Gen2SaveData*) {
                       answers.push_back(answer);
                       ScriptResult result;
                       // Read at the time of the call, so a test can set script_fails at any point
                       // before the answer is given.
                       result.status = script_fails ? ScriptResult::Status::FAILED
                                                    : ScriptResult::Status::COMPLETE;
                       return ScriptResults{result};
                   }};
};

} // namespace tavrel
