#include "test_platform.h"

#include <gtest/gtest.h>

#include <QCoreApplication>
#include <QElapsedTimer>

namespace tavrel {

namespace {

std::unique_ptr<Platform> platform;

/// No test needs a display or a sound card. Qt wants to be taken down before static objects.
class Surroundings : public testing::Environment {
public:
    void SetUp() override { Platform::hide(); }
    void TearDown() override { platform.reset(); }
};

const testing::Environment* const SURROUNDINGS =
    testing::AddGlobalTestEnvironment(new Surroundings);

} // namespace

Platform& test_platform() {
    static Log log;
    if (!platform) {
        platform = std::make_unique<Platform>(log);
    }
    return *platform;
}

bool wait_until(const std::function<bool()>& done) {
    QElapsedTimer time;
    time.start();
    while (!done()) {
        if (time.elapsed() > 10'000) {
            return false;
        }
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 20);
    }
    return true;
}

} // namespace tavrel
