/*
 * Declares the port through which the program sets up its main window and opens further picture
 * windows, each owned by the caller.
 */
#pragma once

#include "game/core/ports/windows.h"

namespace tavrel {

class MainWindow;

class QtWindows : public Windows {
public:
    explicit QtWindows(MainWindow& window) : window_(window) {}

    void set_mode(WindowMode mode) override;
    void set_title(const std::string& title) override;
    void set_frame_cap(int frames_per_second) override;
    std::unique_ptr<PictureWindow> open_picture_window(const std::string& title,
                                                       Size size) override;

private:
    // Not owned; it must outlive this object.
    MainWindow& window_;
};

} // namespace tavrel
