/*
 * Declares the scripts of first-generation maps as the overworld sees them. The short methods read
 * the state of a running scene straight from the script memory, while the others pass world and
 * memory on to the script code, which may change both.
 */
#pragma once

#include "game/world/gen1/script_memory.h"
#include "game/world/overworld/gen1_ports.h"

namespace tavrel {

/// The scripts of a first-generation cartridge, as its import has translated them.
class Gen1MapScripts : public Gen1Scripts {
public:
    // Steps that are left mean a scene is still under way.
    bool holding() const override { return !memory_.steps.empty(); }
    const Pending* pending() const override {
        // The pointer leads into the memory, so it must not be kept across a call that may end the
        // question. Null means that none is open.
        return memory_.pending ? &*memory_.pending : nullptr;
    }
    Results advance(Overworld& world, int choice, const RuntimeAnswer* answer) override;
    bool leads_player() const override { return memory_.led_walk.has_value(); }

    bool somebody_patrols() const override { return memory_.patrol.goes_on(); }
    void note_free_player() override { memory_.patrol.note_free_pass(); }

    std::optional<SavedPlace> saved_place() const override { return memory_.before_cable_club; }
    // This is the live memory and not a copy, so it goes on changing with the scripts.
    const Gen1Aftermath* aftermath() const override { return &memory_; }
    void go_on_after(Overworld& world, const Gen1Aftermath& left) override;

    Results interact(Overworld& world) override;
    Results look_around(Overworld& world) override;
    Results run_hidden_event(Overworld& world, const HiddenEvent& event) override;
    Results play_flute(Overworld& world, bool companion_woke) override;

    WarpEvent warp_taken(const Overworld& world, const WarpEvent& warp) const override;
    void note_blackout(Overworld& world) override;
    void set_map_script(Overworld& world, int map, int state) override;
    bool safari_ends_with_step(Overworld& world) override;
    void leave_safari_zone(Overworld& world) override;
    void faint_on_map(Overworld& world) override;
    Results show_cut(Overworld& world, bool grass) override;

    void leave_map(Overworld& world, MapId target) override;
    void enter_map(Overworld& world) override;

    const ScriptMemory& memory() const { return memory_; }

private:
    // All scenes share this one memory, so a second scene cannot run beside the first.
    ScriptMemory memory_;
};

} // namespace tavrel
