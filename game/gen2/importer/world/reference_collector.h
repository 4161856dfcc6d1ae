#pragma once

#include <vector>

#include "game/gen2/importer/gen2_job.h"

namespace tavrel::Gen2Import {

/// Collects what maps, standard scripts and phone calls can reach: the raw bytes of every script,
/// text and movement, by the place where it lies in the dump.
///
///     ReferenceCollector collector(job.rom, job.world);
///     collector.add_script({bank, address});
///
/// keeps that script and all that it leads to: each script with everything that it reaches, then
/// its texts, then its movements. What is there already keeps its place, so several collectors may
/// work on the same payloads, one after another. Nothing fails: an address that leads nowhere adds
/// nothing.
class ReferenceCollector {
public:
    ReferenceCollector(const RomFile& rom, WorldPayloads& into);

    void add_script(BankedAddress at) { follow({Kind::SCRIPT, at}); }

    /// Data that an event points to. It is kept among the scripts, but not searched unless a script
    /// leads there too.
    void add_data(BankedAddress at);

    void add_text(BankedAddress at) { follow({Kind::TEXT, at}); }

    /// The command queues that the collected scripts set up, by their place. Their own scripts are
    /// added and searched as well.
    Record command_queues();

private:
    enum class Kind { SCRIPT, TEXT, MOVEMENT };
    struct Reference {
        Kind kind;
        BankedAddress at;
    };

    void follow(Reference first);
    void keep_script(BankedAddress at);
    void keep_text(BankedAddress at);
    void keep_movement(BankedAddress at);
    void leave_open(Kind kind, const std::vector<BankedAddress>& places);
    Record command_queue(BankedAddress at);

    const RomFile& rom_;
    WorldPayloads& found_;
    const bool third_; ///< numbers its script commands otherwise
    std::vector<Reference> open_;
};

} // namespace tavrel::Gen2Import
