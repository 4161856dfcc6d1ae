#include <sys/wait.h>
#include <unistd.h>

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "bench/compare.h"
#include "game/main/program.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

/// Does the work in a process of its own, where the toolkit has not been used before.
template <typename Work>
void start_afresh(Work work) {
    const pid_t child = fork();
    if (child == 0) {
        work();
        _exit(0);
    }
    waitpid(child, nullptr, 0);
}

/// Ends the process with the window's first picture: what follows is not measured.
void end_with_first_picture(QQuickWindow& window) {
    QObject::connect(
        &window, &QQuickWindow::frameSwapped, &window, [] { _exit(0); }, Qt::DirectConnection);
}

void show_window() {
    Log log;
    Platform platform(log);
    platform.picture = [](Size area) {
        return ScreenFrame{
            area.width, area.height, {}, {{.picture = share(Picture(160, 144)), .scale = 4}}};
    };
    end_with_first_picture(platform.window());
    platform.run();
}

void show_program(const Folders& folders) {
    Program program(Launch{}, folders);
    end_with_first_picture(program.platform().window());
    program.run();
}

void show_empty_window() {
    int count = 1;
    char name[] = "empty";
    char* arguments[] = {name, nullptr};
    QGuiApplication application(count, arguments);
    QQmlApplicationEngine engine;
    engine.loadData("import QtQuick\nWindow { visible: true; width: 960; height: 720 }");
    end_with_first_picture(*qobject_cast<QQuickWindow*>(engine.rootObjects().value(0)));
    QGuiApplication::exec();
}

/// Each from its start to its first picture, against an empty window of the same toolkit.
void first_frame(benchmark::State& state) {
    Platform::hide();
    compare(
        state, 3, 1, [] { start_afresh(show_window); }, [] { start_afresh(show_empty_window); });
}
BENCHMARK(first_frame)->Unit(benchmark::kMillisecond)->UseRealTime();

void first_shelf(benchmark::State& state) {
    Platform::hide();
    const auto start_program = [] {
        const TemporaryFolder home; // a new one: the last start had no end, which the shelf tells
        start_afresh([&] { show_program(home.folders()); });
    };
    compare(state, 3, 1, start_program, [] { start_afresh(show_empty_window); });
}
// Without a number it would first be tried once, and one start alone may be far off.
BENCHMARK(first_shelf)->Iterations(30)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
} // namespace tavrel
