#pragma once

#include <QObject>
#include <QUrl>
#include <QVariantMap>
#include <memory>

#include "game/core/ports/file_dialogs.h"

class QQmlEngine;
class QQuickWindow;

namespace tavrel {

/// The system's file dialog, or one drawn in the window where the system has none.
class Dialogs : public QObject, public FileDialogs {
    Q_OBJECT
public:
    Dialogs(QQmlEngine& engine, QQuickWindow& window);

    Connection ask(const FileQuestion& question, Answer answer) override;

private Q_SLOTS:
    void accept();
    void accept_file();
    void choose_again();
    void reject() { finish(std::nullopt); }

private:
    std::unique_ptr<QObject> make(const char* type, const QVariantMap& properties);
    bool open(const FileQuestion& question);
    void confirm(const QUrl& file);
    bool system_dialog() const;
    void finish(const std::optional<std::filesystem::path>& path);
    void close();

    QQmlEngine& engine_;
    QQuickWindow& window_;
    QUrl folder_; // of the last choice
    std::unique_ptr<QObject> dialog_, confirmation_;
    bool saving_ = false;
    Answer answer_;
    int question_ = 0; // counts them, so that an old connection closes no new dialog
};

} // namespace tavrel
