#pragma once

#include <QObject>
#include <memory>

#include "game/core/ports/file_dialogs.h"

class QQmlEngine;
class QQuickWindow;

namespace tavrel {

/// The system's file dialog, or one drawn in the window where the system has none.
class Dialogs : public QObject, public FileDialogs {
    Q_OBJECT
public:
    Dialogs(QQmlEngine& engine, QQuickWindow& window) : engine_(engine), window_(window) {}

    Connection ask(const FileQuestion& question, Answer answer) override;

private Q_SLOTS:
    void accept();
    void reject() { finish(std::nullopt); }

private:
    bool open(const FileQuestion& question);
    void finish(const std::optional<std::filesystem::path>& path);
    void close();

    QQmlEngine& engine_;
    QQuickWindow& window_;
    std::unique_ptr<QObject> dialog_;
    Answer answer_;
    int question_ = 0; // counts them, so that an old connection closes no new dialog
};

} // namespace tavrel
