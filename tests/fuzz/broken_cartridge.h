#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "game/core/bytes.h"
#include "game/import/layout/field_table.h"
#include "game/rom/edition_facts.h"
#include "tests/fuzz/fuzz.h"

namespace tavrel {

/// Breaks a dump at the places that its layout knows, or the layout itself. Each four bytes say
/// what is broken: a place, where in it, and how.
inline void break_cartridge(ByteView how, const std::vector<LayoutField>& fields, Bytes& dump) {
    for (; how.size() >= 4; how = how.subspan(4)) {
        const std::size_t which = (how[0] | std::size_t{how[1]} << 8) % (2 * fields.size());
        LayoutNumber& place = *fields[which % fields.size()].place;
        if (which >= fields.size()) {
            place = how[2] << 13 | how[3];
        } else if (fits(place + how[2], 1, dump.size())) {
            dump[static_cast<std::size_t>(place + how[2])] = how[3];
        }
    }
}

/// A sound cartridge without the empty end of its dump, so that a copy costs little.
template <typename Layout>
struct SoundCartridge {
    SoundCartridge(ComposedCartridge cartridge, auto layout_for) {
        EditionFacts facts;
        facts.add(cartridge.id, cartridge.facts);
        layout = layout_for(cartridge.id, facts).profile;
        dump = std::move(cartridge.dump);
        while (!dump.empty() && dump.back() == 0) {
            dump.pop_back();
        }
    }
    std::shared_ptr<const Layout> layout;
    Bytes dump;
};

/// Lets one check, step or section of an import loose on a dump.
template <typename Job>
void try_part(Job& job, std::size_t part, auto checks, auto steps, auto sections) {
    part %= checks.size() + steps.size() + sections.size();
    if (part < checks.size()) {
        const Result result = checks[part].run(job.rom, job.layout);
        demand(result.ok || !result.message.empty());
    } else if (part < checks.size() + steps.size()) {
        steps[part - checks.size()].finish(job);
        demand(!job.failed() || !job.outcome().message.empty());
    } else if (const auto read = sections[part - checks.size() - steps.size()].read) {
        read(job.rom, job.layout);
    }
}

/// Breaks a copy of a cartridge and lets one part of its import loose on it. The second byte picks
/// the part, the rest says what is broken; `fields` gives the places of a layout that may be.
template <typename Job, typename Layout>
void try_import(const SoundCartridge<Layout>& whole, ByteView input, auto fields, auto checks,
                auto steps, auto sections) {
    Bytes dump = whole.dump;
    const auto layout = std::make_shared<Layout>(*whole.layout);
    break_cartridge(input.subspan(2), fields(*layout), dump);
    Job job(RomFile::from_bytes(std::move(dump), layout->id), layout, RomCache::in_memory());
    try_part(job, input[1], checks, steps, sections);
}

} // namespace tavrel
