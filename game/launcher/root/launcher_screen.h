#pragma once

#include "game/launcher/about/about_model.h"
#include "game/launcher/files/file_picker.h"
#include "game/launcher/mods/mods_model.h"
#include "game/launcher/root/launcher_root.h"
#include "game/launcher/settings/settings_model.h"
#include "game/render/screen.h"
#include "platform/page.h"

namespace tavrel {

/// What the program opens on, and where every game leads back to: the launcher in the window.
class LauncherScreen : public Screen {
public:
    /// Everything handed in must live longer.
    LauncherScreen(const LauncherWork& work, Gen2InputRuntime& input, const ModHooks& mods,
                   Platform& platform, LauncherKit& kit);

    void advance_frame() override {}
    bool claim_soft_reset() override { return true; } // there is no game to reset
    bool claim_closing(const std::function<void()>& close) override;
    std::string_view name() const override { return "launcher"; }
    ScreenFrame frame(Size area) override { return root_.shell().frame(area); }

    Gen2LauncherRoot& root() { return root_; }
    SettingsModel& settings() { return settings_; }

private:
    LauncherKit& kit_;
    Gen2LauncherFilePicker files_;
    Gen2LauncherRoot root_;
    SettingsModel settings_;
    AboutModel about_;
    ModsModel mods_;
    Page page_;
    Connection ticking_, back_;
};

} // namespace tavrel
