/*
 * Builds the parts that the launcher's pages share and keeps them for as long as the kit lives.
 * The kit hangs itself on the QML engine as a property, through which of() finds it again, for
 * example when the engine asks for the `Input` singleton. Each tick of the platform goes to the
 * display, the input and the sounds before the kit's own signal tells it to others. On the way out
 * the engine's ties are cut before the parts are destroyed.
 */
#include "game/launcher/kit/launcher_kit.h"

#include <QFont>
#include <QFontMetricsF>
#include <QGuiApplication>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/look/display.h"
#include "game/launcher/look/launcher_audio.h"
#include "game/launcher/look/pictures.h"
#include "game/launcher/look/theme.h"
#include "game/launcher/shell/battery.h"
#include "platform/main_window.h"
#include "platform/platform.h"

// Made by the build for the types that pages name; nothing else would link it in.
extern void qml_register_types_tavrel_launcher();

namespace tavrel {

namespace {
constexpr const char* PROPERTY = "launcherKit";
}

LauncherKit::LauncherKit(const Parts& parts)
    : platform_(parts.platform),
      options_(parts.settings.current()),
      theme_(std::make_unique<Gen2LauncherTheme>(QString::fromStdString(options_.ui_theme))),
      sounds_(std::make_unique<Gen2LauncherAudio>(options_, parts.log,
                                                  [this] { return platform_.open_sound(); })),
      display_(std::make_unique<LauncherDisplay>(platform_)),
      battery_(std::make_unique<BatteryModel>("/sys/class/power_supply")),
      input_(std::make_unique<LauncherInput>(
          platform_.window(), platform_.input(), parts.input, options_,
          InputLabels(platform_.input_hardware(), parts.folders))) {
    // A static local, so the types are registered once in a process, however many kits are made.
    [[maybe_unused]] static const auto registered = (qml_register_types_tavrel_launcher(), true);
    QFont font = QGuiApplication::font();
    font.setFamilies({"Inter", font.family()});
    QGuiApplication::setFont(font);
    QQmlEngine& engine = platform_.pages();
    // Stored as a plain QObject pointer, since of() reads that very type from the variant.
    engine.setProperty(PROPERTY, QVariant::fromValue(static_cast<QObject*>(this)));
    add_launcher_pictures(engine, parts.log);
    ticking_ = platform_.ticked.connect([this](double seconds) {
        display_->measure();
        input_->tick(seconds);
        sounds_->tick();
        ticked(seconds);
    });
}

LauncherKit::~LauncherKit() {
    // This body runs before the members are destroyed, so pages can no longer reach the parts
    // through the engine once these go.
    QQmlEngine& engine = platform_.pages();
    engine.setProperty(PROPERTY, QVariant());
    engine.clearSingletons();
}

// Asking for the metrics makes Qt load a font now rather than at the first text. Two sizes in two
// weights make four, besides the default.
void LauncherKit::open_fonts() {
    QFont font = QGuiApplication::font();
    QFontMetricsF(font).height(); // Qt asks for it, whatever a text looks like
    for (const int size : {Gen2LauncherTheme::FONT_BODY, Gen2LauncherTheme::FONT_SMALL}) {
        for (const QFont::Weight weight : {QFont::Medium, QFont::DemiBold}) {
            font.setPixelSize(size);
            font.setWeight(weight);
            QFontMetricsF(font).height();
        }
    }
}

void LauncherKit::apply_options() {
    theme_->set_mode(QString::fromStdString(options_.ui_theme));
}

// Works only between the kit's constructor and destructor, which set and clear the property. The
// assertion is checked in debug builds only.
LauncherKit& LauncherKit::of(const QQmlEngine& engine) {
    auto* const kit = qobject_cast<LauncherKit*>(engine.property(PROPERTY).value<QObject*>());
    Q_ASSERT_X(kit, "LauncherKit", "pages need a kit");
    return *kit;
}

} // namespace tavrel
