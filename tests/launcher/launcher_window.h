#pragma once

#include <QPointF>
#include <QQuickItem>
#include <functional>
#include <memory>

#include "game/core/clock.h"
#include "game/core/files/folders.h"
#include "game/core/log.h"
#include "game/core/mod_hooks.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/options/options_store.h"
#include "platform/platform.h"
#include "services/input_runtime.h"

namespace tavrel {

/// The program's real window and input, drawn in memory, for tests that press real keys and
/// pointers. There is one for the whole test program: open() starts anew on it, with the keyboard
/// in use.
class LauncherWindow {
public:
    static LauncherWindow& open(int width = 960, int height = 720);

    /// Shows a page written here, after "import tavrel.launcher" and its like.
    QQuickItem* show(const char* qml, const QVariantMap& properties = {});

    /// Lets so many pictures pass; settle() lets movements end too.
    void run(int pictures = 4);
    void settle();

    // By the names that Qt gives keys: Qt::Key_Down.
    void press(int key);
    void hold(int key, int repeats); ///< then lets it go
    void type(const std::string& letters);

    // Points lie in the window. An item is pressed in its middle.
    void move(QPointF point);
    void click(const QQuickItem& item, Qt::MouseButton button = Qt::LeftButton);
    void mouse(QEvent::Type type, QPointF point, Qt::MouseButton button = Qt::LeftButton);
    void wheel(QPointF point, int notches);
    void touch(QEventPoint::State state, QPointF point, int finger = 0);
    void tap(const QQuickItem& item);
    void cancel_touch(); ///< the system takes it over
    static QPointF middle_of(const QQuickItem& item);

    /// The first visible item below the page whose text, label, title, heading or objectName is
    /// this; null if there is none.
    QQuickItem* find(const QString& text) const;

    /// The text, label, title or tip of what has the focus; "" if nothing has.
    std::string focused() const;

    TemporaryFolder folder;
    Folders folders{folder.path()};
    Log log;
    std::vector<std::string> complaints; ///< what was logged as a warning or an error
    Gen2OptionsStore settings{folders};
    ModHooks mods;
    Platform platform{log};
    Gen2InputRuntime input{platform.input(), platform.input_hardware(), settings, mods, log};
    LauncherKit kit{{.platform = platform,
                     .input = input,
                     .settings = settings,
                     .folders = folders,
                     .log = log}};

private:
    std::unique_ptr<QQuickItem> page_;
    Connection ticking_;
};

} // namespace tavrel
