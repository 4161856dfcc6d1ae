#include <sys/wait.h>
#include <unistd.h>

#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "bench/compare.h"
#include "game/main/program.h"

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

void show_window() {
    Log log;
    Platform platform(log);
    platform.picture = [](Size area) {
        return ScreenFrame{
            area.width, area.height, {}, {{.picture = share(Picture(160, 144)), .scale = 4}}};
    };
    platform.run_pictures(0);
}

void show_program() {
    const TemporaryFolder home;
    Program program(Launch{}, home.folders());
    program.platform().run_pictures(0);
}

void show_empty_window() {
    int count = 1;
    char name[] = "empty";
    char* arguments[] = {name, nullptr};
    QGuiApplication application(count, arguments);
    QQmlApplicationEngine engine;
    engine.loadData("import QtQuick\nWindow { visible: true; width: 960; height: 720 }");
    const auto* const window = qobject_cast<QQuickWindow*>(engine.rootObjects().value(0));
    QObject::connect(window, &QQuickWindow::frameSwapped, &application, &QGuiApplication::quit);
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
    compare(
        state, 8, 1, [] { start_afresh(show_program); }, [] { start_afresh(show_empty_window); });
}
BENCHMARK(first_shelf)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
} // namespace tavrel
