#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <span>
#include <string>

#include "game/import/job/import_run.h"

namespace tavrel {

/// Bytes that break a dump, and what the check says to them.
template <typename Layout>
struct CheckFault {
    typename CheckFor<Layout>::Function* check;
    int at;
    Bytes with;
    const char* message;
};

/// Each check accepts the dump as it is and finds its fault in a broken one.
template <typename Layout>
void expect_faults(const Bytes& dump, const Layout& layout,
                   std::span<const CheckFault<Layout>> faults) {
    for (const CheckFault<Layout>& fault : faults) {
        SCOPED_TRACE(fault.message);
        const Result sound = fault.check(RomFile::from_bytes(dump, layout.id), layout);
        EXPECT_TRUE(sound.ok) << sound.message;
        Bytes broken = dump;
        std::ranges::copy(fault.with, broken.begin() + fault.at);
        const Result result = fault.check(RomFile::from_bytes(std::move(broken)), layout);
        EXPECT_FALSE(result.ok);
        EXPECT_EQ(result.message, fault.message);
    }
}

} // namespace tavrel
