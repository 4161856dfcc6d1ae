#include <QGuiApplication>
#include <QQmlApplicationEngine>
#include <QQuickWindow>

#include "bench/afresh.h"
#include "bench/compare.h"
#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/files/files.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/main/program.h"
#include "platform/main_window.h"

namespace tavrel {
namespace {

/// Ends the process with the window's first picture: what follows is not measured.
void end_with_first_picture(QQuickWindow& window) {
    QObject::connect(
        &window, &QQuickWindow::frameSwapped, &window, [] { _exit(0); }, Qt::DirectConnection);
}

double show_window() {
    Log log;
    Platform platform(log);
    platform.picture = [](Size area) {
        return ScreenFrame{
            area.width, area.height, {}, {{.picture = share(Picture(160, 144)), .scale = 4}}};
    };
    end_with_first_picture(platform.window());
    return platform.run();
}

double show_program(const Folders& folders) {
    Program program(Launch{}, folders);
    end_with_first_picture(program.platform().window());
    return program.run();
}

double show_empty_window() {
    int count = 1;
    char name[] = "empty";
    char* arguments[] = {name, nullptr};
    QGuiApplication application(count, arguments);
    QQmlApplicationEngine engine;
    engine.loadData("import QtQuick\nWindow { visible: true; width: 960; height: 720 }");
    end_with_first_picture(*qobject_cast<QQuickWindow*>(engine.rootObjects().value(0)));
    return QGuiApplication::exec();
}

/// Each from its start to its first picture, against an empty window of the same toolkit.
void first_frame(benchmark::State& state) {
    Platform::hide();
    compare(
        state, 1.5, 1, [] { afresh(show_window); }, [] { afresh(show_empty_window); });
}
BENCHMARK(first_frame)->Unit(benchmark::kMillisecond)->UseRealTime();

/// Three imported cartridges, as most starts find them.
void first_shelf(benchmark::State& state) {
    Platform::hide();
    const TemporaryFolder home;
    const Folders folders = home.folders();
    // In a process of its own: starts would inherit its memory, and pay for it.
    const bool imported = afresh([&] {
        for (const std::string& id : RomRegistry::ids_of_generation(RomRegistry::GEN2)) {
            const ComposedCartridge cartridge = compose_gen2(id);
            cartridge.write(folders.user);
            const EditionFacts facts(folders);
            const auto rom = RomFile::open_verified(cartridge.dump_path(folders.user), facts);
            if (!rom ||
                !flag_of(gen2_importer(folders, facts).import_rom(*rom, {})->finish(), "ok")) {
                return false;
            }
        }
        return true;
    });
    if (!imported) {
        state.SkipWithError("A cartridge could not be imported.");
        return;
    }
    afresh([&] { // the first start draws what the shelf shows, and keeps it
        Program program(Launch{}, folders);
        const auto kept = [&] { return entries_of(folders.user / "cartridge_faces").size(); };
        for (std::size_t before = 0; kept() < 3 || kept() > before;) {
            before = kept();
            program.platform().run_pictures(120);
        }
        return 0;
    });
    const auto start_program = [&] {
        afresh([&] { return show_program(folders); });
        std::filesystem::remove_all(folders.user / "logs"); // it had no end, which the shelf tells
    };
    compare(state, 3, 1, start_program, [] { afresh(show_empty_window); });
}
// Without a number it would first be tried once, and one start alone may be far off.
BENCHMARK(first_shelf)->Iterations(30)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
} // namespace tavrel
