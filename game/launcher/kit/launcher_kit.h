#pragma once

#include <QObject>
#include <QQmlEngine>
#include <filesystem>
#include <memory>

#include "game/core/files/folders.h"
#include "game/core/log.h"
#include "game/options/options_store.h"
#include "services/input_runtime.h"

namespace tavrel {

class BatteryModel;
class Gen2LauncherAudio;
class Gen2LauncherTheme;
class LauncherInput;
class LauncherDisplay;
class Platform;

/// What all pages of the launcher share: look, sounds, input and the display they lie on. Pages
/// find them as `Theme`, `Sounds`, `Input`, `Display` and `Battery` after `import tavrel.launcher`.
///
/// It must stand before the first page is made, and outlive the last.
class LauncherKit : public QObject {
    Q_OBJECT
public:
    struct Parts {
        Platform& platform;
        Gen2InputRuntime& input;
        Gen2OptionsStore& settings;
        const Folders& folders;
        Log& log;
    };
    explicit LauncherKit(const Parts& parts);
    ~LauncherKit() override;

    Gen2LauncherTheme& theme() { return *theme_; }
    LauncherInput& input() { return *input_; }
    Gen2LauncherAudio& sounds() { return *sounds_; }
    LauncherDisplay& display() { return *display_; }
    BatteryModel& battery() { return *battery_; }

    /// Opens the fonts of most texts, which takes time once: for the while in which a page is read.
    static void open_fonts();

    /// Takes the theme from the settings: after a change of it.
    void apply_options();

    /// Once in every tick of the display, with its seconds: for what moves on the pages.
    Signal<double> ticked;

    /// A shell that is about to be replaced by another has covered its picture; the next one starts
    /// covered.
    bool hand_over = false;

    /// What the file browser showed last, on any page.
    std::filesystem::path browsed;

    static LauncherKit& of(const QQmlEngine& engine);

    /// Hands a part to QML, which must not delete it.
    template <typename T>
    static T* lend(T& part) {
        QJSEngine::setObjectOwnership(&part, QJSEngine::CppOwnership);
        return &part;
    }

private:
    Platform& platform_;
    const Gen2Options& options_;
    std::unique_ptr<Gen2LauncherTheme> theme_;
    std::unique_ptr<Gen2LauncherAudio> sounds_;
    std::unique_ptr<LauncherDisplay> display_;
    std::unique_ptr<BatteryModel> battery_;
    std::unique_ptr<LauncherInput> input_;
    Connection ticking_;
};

} // namespace tavrel
