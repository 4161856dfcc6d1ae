#pragma once

#include "game/core/ports/desktop.h"

namespace tavrel {

/// A desktop with a mouse and nothing else, which remembers what it was to show and to copy.
struct FakeDesktop : Desktop {
    MachineFacts machine() const override { return {}; }
    DisplayFacts display() const override { return {}; }
    bool has_mouse() const override { return mouse; }
    std::string clipboard() const override { return {}; }
    void set_clipboard(const std::string& text) override { copied = text; }
    bool open_address(const std::string& wanted) override {
        address = wanted;
        return true;
    }
    bool open_folder(const std::filesystem::path& folder) override {
        opened = folder;
        return true;
    }
    std::optional<std::filesystem::path> downloads_folder() const override { return {}; }

    bool mouse = true;
    std::filesystem::path opened;
    std::string address, copied;
};

} // namespace tavrel
