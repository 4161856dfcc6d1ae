#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <QString>

#include "game/launcher/import/launcher_status.h"

namespace tavrel {

/// The one message of a launcher screen: what just happened, or what is under way. A new message
/// takes the place of the last.
class ToastModel : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(QString kind READ kind NOTIFY changed)
    Q_PROPERTY(QString heading READ heading NOTIFY changed)
    Q_PROPERTY(QString detail READ detail NOTIFY changed)
    Q_PROPERTY(bool shown READ shown NOTIFY shownChanged)
    Q_PROPERTY(bool progressShown READ progress_shown NOTIFY progressChanged)
    Q_PROPERTY(qreal progress READ progress NOTIFY progressChanged)

public:
    static constexpr double LINGER = 3.6; ///< seconds

    /// `kind`: "info" and "success" leave by themselves; "error" and "busy" stay. An empty heading
    /// takes the message away.
    Q_INVOKABLE void show_message(const QString& kind, const QString& heading,
                                  const QString& detail = {});

    void show(const LauncherStatus& status);

    /// A bar from 0 to 100 under the message.
    Q_INVOKABLE void set_progress(bool shown, double percent = 0);

    Q_INVOKABLE void hide_message();

    /// Once in every tick of the display, with its seconds.
    void advance(double seconds);

    QString kind() const { return kind_; }
    QString heading() const { return heading_; }
    QString detail() const { return detail_; }
    bool shown() const { return shown_; }
    bool progress_shown() const { return progress_shown_; }
    double progress() const { return progress_; }

Q_SIGNALS:
    void changed();
    void shownChanged();
    void progressChanged();

private:
    QString kind_ = "info", heading_, detail_;
    bool shown_ = false, progress_shown_ = false;
    double progress_ = 0;
    double left_ = 0; ///< seconds until it leaves; 0: it stays
};

} // namespace tavrel
