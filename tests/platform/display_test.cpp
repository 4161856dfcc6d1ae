/*
 * Checks which problem Platform::display_problem() reports for combinations of the variables that
 * tell Qt where to draw. A local socket in a temporary folder plays the Wayland display that
 * answers. The environment belongs to the whole process, so its values are kept first and put back
 * at the end.
 */
#include <gtest/gtest.h>

#include <QLocalServer>

#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "test_platform.h"

namespace tavrel {
namespace {

TEST(Platform, KnowsWhetherADisplayAnswers) {
    test_platform(); // the server below wants an event loop
    const TemporaryFolder folder;
    QLocalServer server;
    ASSERT_TRUE(
        server.listen(QString::fromStdString(text_of_path(folder.path() / "wayland-answers"))));
    constexpr const char* VARIABLES[] = {"QT_QPA_PLATFORM", "DISPLAY", "WAYLAND_DISPLAY",
                                         "XDG_RUNTIME_DIR"};
    std::map<const char*, QByteArray> before;
    for (const char* variable : VARIABLES) {
        // An unset variable gives a null array, one set to nothing an empty one. The restoring
        // loop below needs that difference.
        before[variable] = qgetenv(variable);
    }
    // Wayland looks for a socket name such as wayland-answers in this folder.
    qputenv("XDG_RUNTIME_DIR", QByteArray::fromStdString(text_of_path(folder.path())));

    const std::string NONE = "There is no display here.", DEAD = "The display does not answer.";
    const struct {
        const char *drawn_by, *x11, *wayland;
        std::string problem;
    } CASES[] = {
        {"", "", "", NONE},
        {"xcb", "", "", NONE},
        {"offscreen", "", "", ""},
        {"", ":4095", "", DEAD},
        {"", "", "wayland-gone", DEAD},
        {"", "", "wayland-answers", ""},
        {"", ":4095", "wayland-answers", ""},
    };
    // Drawing offscreen needs no display, and one display that answers is enough even beside a
    // dead one.
    for (const auto& row : CASES) {
        qputenv("QT_QPA_PLATFORM", row.drawn_by);
        qputenv("DISPLAY", row.x11);
        qputenv("WAYLAND_DISPLAY", row.wayland);
        EXPECT_EQ(Platform::display_problem(), row.problem)
            << row.drawn_by << "|" << row.x11 << "|" << row.wayland;
    }
    for (const auto& [variable, value] : before) {
        value.isNull() ? qunsetenv(variable) : qputenv(variable, value);
    }
}

} // namespace
} // namespace tavrel
