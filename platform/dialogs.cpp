#include "platform/dialogs.h"

#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QStandardPaths>
#include <QUrl>

#include "game/core/files.h"

namespace tavrel {

namespace {

QString filter_text(const FileFilter& filter) {
    QStringList patterns;
    for (const std::string& extension : filter.extensions) {
        const QString pattern = "*." + QString::fromStdString(extension);
        patterns << pattern << pattern.toUpper(); // where names are told apart by case
    }
    return QString::fromStdString(filter.description) + " (" +
           (patterns.isEmpty() ? "*" : patterns.join(' ')) + ")";
}

} // namespace

Connection Dialogs::ask(const FileQuestion& question, Answer answer) {
    if (answer_) {
        finish(std::nullopt);
    }
    answer_ = std::move(answer);
    const int number = ++question_;
    if (!open(question)) {
        QMetaObject::invokeMethod(
            this,
            [this, number] {
                if (number == question_ && answer_) {
                    finish(std::nullopt);
                }
            },
            Qt::QueuedConnection);
    }
    return connect_work([dialogs = QPointer<Dialogs>(this), number] {
        if (dialogs && dialogs->question_ == number) {
            dialogs->answer_ = nullptr;
            dialogs->close();
        }
    });
}

bool Dialogs::open(const FileQuestion& question) {
    QQmlComponent component(&engine_);
    component.setData("import QtQuick.Dialogs\nFileDialog {}", QUrl());
    QStringList filters;
    for (const FileFilter& filter : question.filters) {
        filters << filter_text(filter);
    }
    dialog_.reset(component.createWithInitialProperties({
        {"title", QString::fromStdString(question.title)},
        {"parentWindow", QVariant::fromValue(static_cast<QWindow*>(&window_))},
        {"nameFilters", filters},
        {"fileMode", question.save ? 2 : 0}, // SaveFile, OpenFile
    }));
    if (!dialog_) {
        qWarning("%s", qPrintable(component.errorString()));
        return false;
    }
    if (question.save && !question.suggested_name.empty()) {
        const QString folder = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
        dialog_->setProperty(
            "selectedFile",
            QUrl::fromLocalFile(folder + "/" + QString::fromStdString(question.suggested_name)));
    }
    connect(dialog_.get(), SIGNAL(accepted()), this, SLOT(accept()));
    connect(dialog_.get(), SIGNAL(rejected()), this, SLOT(reject()));
    return QMetaObject::invokeMethod(dialog_.get(), "open");
}

void Dialogs::accept() {
    const QUrl file = dialog_->property("selectedFile").toUrl();
    finish(file.isLocalFile() ? std::optional(path_of(file.toLocalFile().toStdString()))
                              : std::nullopt);
}

void Dialogs::finish(const std::optional<std::filesystem::path>& path) {
    const Answer answer = std::exchange(answer_, nullptr);
    close();
    if (answer) {
        answer(path);
    }
}

/// The dialog may be the one who is speaking: it goes when it has ended.
void Dialogs::close() {
    if (dialog_) {
        dialog_->disconnect(this);
        QMetaObject::invokeMethod(dialog_.get(), "close");
        dialog_.release()->deleteLater();
    }
}

} // namespace tavrel
