#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/core/files/launch.h"
#include "game/core/log.h"
#include "game/core/picture.h"
#include "game/core/ports/desktop.h"
#include "game/core/ports/file_dialogs.h"
#include "game/core/ports/http_client.h"
#include "game/core/ports/images.h"
#include "game/core/ports/sample_stream.h"
#include "game/core/ports/windows.h"
#include "game/input/input_chain.h"
#include "game/input/input_hardware.h"

class QQmlEngine;

namespace tavrel {

class MainWindow;

/// The system around the program: its window, devices and desktop. A process has one at most.
class Platform {
public:
    /// Why no window can be opened here, in one line; "" if one can.
    static std::string display_problem();

    /// Has all windows drawn in memory, without a display or a graphics card, and sounds go
    /// nowhere. To be called before anything else.
    static void hide();

    explicit Platform(Log& log);
    ~Platform();

    /// Shows the window and runs until it is closed or quit() is called.
    int run();
    void quit();

    /// Shows a hidden window for a number of pictures. They follow each other at once, and its time
    /// passes by a sixtieth of a second with each.
    void run_pictures(int count);

    /// What the window shows now.
    Picture snapshot();

    /// Before each picture, with the seconds since the last one.
    Signal<double> ticked;

    /// The user turned to the program again, or the machine woke up.
    Signal<> resumed;

    /// Asked when the user closes the window. If it answers no, quit() may follow later.
    std::function<bool()> may_close;

    /// Asked after each tick for what the window shows below its pages, in that many pixels.
    std::function<ScreenFrame(Size)> picture;

    InputChain& input();
    InputHardware& input_hardware();
    Windows& windows();
    Desktop& desktop();
    FileDialogs& file_dialogs();
    HttpClient& http();
    Images& images();

    /// A stream of its own on the one sound device; several are mixed.
    std::unique_ptr<SampleStream> open_sound();

    // For the launcher's pages, which are Qt themselves.
    MainWindow& window();
    QQmlEngine& pages();

private:
    void tick(double seconds);

    struct Parts;
    Log& log_;
    std::unique_ptr<Parts> parts_;
};

} // namespace tavrel
