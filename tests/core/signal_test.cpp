/*
 * Checks what listeners may do to a signal while it is calling them: end connections, call it
 * again, destroy it or add to it. Deferred calls and the seeded random numbers are checked in the
 * same way, by counting what ran or came out.
 */
#include "game/core/signal.h"

#include <gtest/gtest.h>

#include "game/core/deferred_calls.h"
#include "game/core/random.h"

namespace tavrel {
namespace {

TEST(Signal, ListenersMayEndThemselvesAndOthers) {
    Signal<int> signal;
    std::vector<std::string> heard;
    Connection first, second;
    // The first listener ends the second before its turn, so the running call has to skip it.
    first = signal.connect([&](int) {
        heard.push_back("first");
        first.end();
        second.end();
    });
    second = signal.connect([&](int) { heard.push_back("second"); });
    const Connection third = signal.connect([&](int n) {
        heard.push_back("third");
        if (n > 0) {
            signal(n - 1);
        }
    });
    // The third listener calls the signal with 0 while the call with 1 is still running. It is the
    // only one left by then, so it is heard twice.
    signal(1);
    EXPECT_EQ(heard, (std::vector<std::string>{"first", "third", "third"}));
}

TEST(Signal, MayBeDestroyedByItsListener) {
    auto signal = std::make_unique<Signal<>>();
    int heard = 0;
    signal->listen([&] {
        ++heard;
        signal.reset();
    });
    // This listener still has its turn after the signal is gone, so a running call must keep its
    // listeners alive without the signal.
    signal->listen([&] { ++heard; });
    (*signal)();
    EXPECT_EQ(heard, 2);
}

TEST(Signal, AddedListenersHearTheNextCall) {
    Signal<> signal;
    int heard = 0;
    // Each call adds one more listener, which stays silent until the next call. The second call
    // therefore reaches just the one added by the first.
    signal.listen([&] { signal.listen([&] { ++heard; }); });
    signal();
    EXPECT_EQ(heard, 0);
    signal();
    EXPECT_EQ(heard, 1);
}

TEST(Signal, KeepsNoEndedListenersWhileItIsSilent) {
    Signal<> signal;
    const auto kept = std::make_shared<int>();
    for (int i = 0; i < 10; ++i) {
        const Connection connection = signal.connect([kept] {});
    }
    // Each connection ends with its loop turn, though the signal is never called. Beside the
    // test's own pointer, at most one ended listener may still hold a copy.
    EXPECT_LE(kept.use_count(), 2);
}

TEST(DeferredCalls, CallsAddedWhileRunningWait) {
    DeferredCalls deferred;
    int runs = 0;
    // The function queues itself again, so a run that went on until the queue was empty would
    // never return.
    std::function<void()> again = [&] {
        ++runs;
        deferred.later(again);
    };
    deferred.later(again);
    deferred.run();
    EXPECT_EQ(runs, 1);
    deferred.run();
    EXPECT_EQ(runs, 2);
}

TEST(Random, RepeatsItselfAndStaysInRange) {
    Random one(42), two(42);
    bool low = false, high = false;
    for (int i = 0; i < 1000; ++i) {
        const int number = one.between(-2, 3);
        EXPECT_EQ(number, two.between(-2, 3));
        ASSERT_TRUE(number >= -2 && number <= 3);
        low = low || number == -2;
        high = high || number == 3;
    }
    EXPECT_TRUE(low && high);
    // This range holds 2^32 numbers, more than an int can count. The comparison holds for any int;
    // what matters is that the draw copes with the span.
    EXPECT_GE(one.between(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()),
              std::numeric_limits<int>::min());
}

} // namespace
} // namespace tavrel
