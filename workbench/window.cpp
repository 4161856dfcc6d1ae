#include <QCoreApplication>
#include <QKeyEvent>

#include "game/core/text.h"
#include "game/launcher/gallery/gallery.h"
#include "game/launcher/look/display.h"
#include "game/main/program.h"
#include "platform/main_window.h"
#include "workbench/command.h"

namespace tavrel::workbench {

namespace {

constexpr int HELD = 20;    // pictures in which a finger stays: a step or two
constexpr int SETTLED = 45; // pictures in which fonts, textures and movements have arrived

/// "390x844"; nothing changes for anything else.
void resize(MainWindow& window, const std::string& size) {
    const std::vector<std::string> sides = split_text(size, 'x');
    if (sides.size() == 2) {
        const auto side = [&](std::size_t i) {
            return static_cast<int>(std::clamp<std::int64_t>(number_of_text(sides[i], 0), 1, 8192));
        };
        window.setMinimumSize({1, 1});
        window.resize(side(0), side(1));
    }
}

/// Presses a key as the window system would, by Qt's name of it: "Down", "PgDown", "Return".
void press(Platform& platform, const std::string& name) {
    const QKeySequence keys(QString::fromStdString(name));
    const int key = keys.isEmpty() ? 0 : keys[0].key();
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
        QKeyEvent event(type, key, Qt::NoModifier);
        QCoreApplication::sendEvent(&platform.window(), &event);
    }
}

/// Moves the mouse there; "click" presses it too.
void point(Platform& platform, bool click, QPointF at) {
    const auto send = [&](QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons held) {
        QMouseEvent event(type, at, at, button, held, Qt::NoModifier);
        QCoreApplication::sendEvent(&platform.window(), &event);
    };
    send(QEvent::MouseMove, Qt::NoButton, Qt::NoButton);
    if (click) {
        send(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton);
        send(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton);
    }
}

/// "Down", "point:120:80", "click:120:80" or "touch:120:80".
void take_step(Platform& platform, const std::string& step) {
    const std::vector<std::string> parts = split_text(step, ':');
    if (parts.size() == 3 && parts[0] == "touch") {
        for (const bool pressed : {true, false}) {
            platform.input().dispatch(
                InputEvent::touch(0, pressed, static_cast<double>(number_of_text(parts[1], 0)),
                                  static_cast<double>(number_of_text(parts[2], 0))));
            platform.run_pictures(HELD);
        }
    } else if (parts.size() == 3) {
        point(platform, parts[0] == "click",
              QPointF(static_cast<double>(number_of_text(parts[1], 0)),
                      static_cast<double>(number_of_text(parts[2], 0))));
    } else {
        press(platform, step);
    }
}

/// The real window, drawn in memory.
Record window(const Call& call) {
    Platform::hide();
    Program program(call.launch, call.folders);
    program.services.log.add_sink([](LogLevel level, const std::string& line) {
        if (level != LogLevel::INFO) {
            std::fprintf(stderr, "%s\n", line.c_str());
        }
    });
    Platform& platform = program.platform();
    if (const std::string theme = call.launch.value_of("--theme"); !theme.empty()) {
        program.settings().current().ui_theme = theme;
        program.kit().apply_options();
    }
    if (call.launch.value_of("--page") == "gallery") {
        program.app().change_screen(
            [&] { return std::make_unique<Gallery>(platform, program.kit()); });
        program.app().run_frames(1);
    }
    resize(platform.window(), call.launch.value_of("--size"));
    platform.run_pictures(SETTLED);
    std::vector<std::string> steps = split_text(call.launch.value_of("--keys"), ',');
    std::erase(steps, "");
    for (const std::string& step : steps) {
        const bool last = &step == &steps.back();
        take_step(platform, step);
        platform.run_pictures(
            last ? static_cast<int>(number_of_text(call.launch.value_of("--after"), SETTLED))
                 : SETTLED);
    }
    return write_picture(platform.snapshot(), call.arguments[0]);
}

const Registered COMMAND{{"window", "OUT.png",
                          "Takes a picture of the program's window (--size 390x844, --theme dark, "
                          "--keys Down,Return,click:120:80, --after 5 pictures, --page gallery)",
                          window}};

} // namespace

} // namespace tavrel::workbench
