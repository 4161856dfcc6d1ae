/*
 * Declares the desktop port as Qt fulfils it, with the main window as the source of screen and
 * renderer facts and as the parent of pending D-Bus calls.
 */
#pragma once

#include "game/core/ports/desktop.h"

namespace tavrel {

class MainWindow;

/// The desktop around the main window.
class QtDesktop : public Desktop {
public:
    explicit QtDesktop(MainWindow& window) : window_(window) {}

    MachineFacts machine() const override;
    DisplayFacts display() const override;
    bool has_mouse() const override;
    std::string clipboard() const override;
    void set_clipboard(const std::string& text) override;
    bool open_address(const std::string& address) override;
    bool open_folder(const std::filesystem::path& folder) override;
    void show_file(const std::filesystem::path& file) override;
    std::optional<std::filesystem::path> downloads_folder() const override;

private:
    // Not owned: the window must outlive this object.
    MainWindow& window_;
};

} // namespace tavrel
