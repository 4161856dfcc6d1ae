#pragma once

#include <QObject>
#include <QUrl>
#include <memory>

#include "game/core/ports/file_dialogs.h"

class QQmlEngine;
class QQuickWindow;

namespace tavrel {

/// The system's file dialog.
class Dialogs : public QObject, public FileDialogs {
    Q_OBJECT
public:
    Dialogs(QQmlEngine& engine, QQuickWindow& window);

    Connection ask(const FileQuestion& question, Answer answer) override;
    std::optional<bool> available() const override { return exist_; }

private Q_SLOTS:
    void accept();
    void reject() { finish(std::nullopt); }

private:
    bool open(const FileQuestion& question);
    bool is_drawn_in_window() const;
    void finish(const std::optional<std::filesystem::path>& path);
    void close();

    QQmlEngine& engine_;
    QQuickWindow& window_;
    QUrl folder_; // of the last choice
    std::unique_ptr<QObject> dialog_;
    std::optional<bool> exist_;
    Answer answer_;
    int question_ = 0; // counts them, so that an old connection closes no new dialog
};

} // namespace tavrel
