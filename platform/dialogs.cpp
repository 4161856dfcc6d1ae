/*
 * Asks the user for a file through a dialog made from QML, one question at a time. ask() opens it
 * and keeps the answer's callback; accept() passes the chosen path to finish(), which closes the
 * dialog and calls back once. A question that is still open when the next one comes is answered
 * with nothing first.
 */
#include "platform/dialogs.h"

#include <QPointer>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickWindow>
#include <QStandardPaths>
#include <QUrl>

#include "game/core/files/files.h"

namespace tavrel {

namespace {

// "Saves" with the extension "sav" becomes "Saves (*.sav *.SAV)"; without extensions the pattern
// is "*".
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

Dialogs::Dialogs(QQmlEngine& engine, QQuickWindow& window)
    : engine_(engine),
      window_(window),
      folder_(QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::HomeLocation))) {
}

Connection Dialogs::ask(const FileQuestion& question, Answer answer) {
    if (answer_) {
        finish(std::nullopt);
    }
    ++question_;
    // One failure is remembered: from then on open() isn't tried again, and each question returns
    // an empty connection without calling its answer.
    exist_ = exist_.value_or(true) && open(question);
    if (!*exist_) {
        close();
        return {};
    }
    answer_ = std::move(answer);
    return connect_work([dialogs = QPointer<Dialogs>(this), number = question_] {
        // The number keeps an old connection from closing the dialog of a later question. Here the
        // answer is dropped, not called.
        if (dialogs && dialogs->question_ == number) {
            dialogs->answer_ = nullptr;
            dialogs->close();
        }
    });
}

bool Dialogs::open(const FileQuestion& question) {
    QStringList filters;
    for (const FileFilter& filter : question.filters) {
        filters << filter_text(filter);
    }
    QQmlComponent component(&engine_);
    component.setData("import QtQuick.Dialogs\nFileDialog {}", QUrl());
    dialog_.reset(component.createWithInitialProperties(
        {{"parentWindow", QVariant::fromValue(static_cast<QWindow*>(&window_))},
         {"title", QString::fromStdString(question.title)},
         {"nameFilters", filters},
         {"currentFolder", folder_},
         {"fileMode", question.save ? 2 : 0}})); // SaveFile, OpenFile
    if (!dialog_) {
        qWarning("%s", qPrintable(component.errorString()));
        return false;
    }
    if (question.save && !question.suggested_name.empty()) {
        QUrl file = folder_;
        file.setPath(folder_.path() + "/" + QString::fromStdString(question.suggested_name));
        dialog_->setProperty("selectedFile", file);
    }
    // The dialog's type is known only to QML, so signals and slots are matched by name at run
    // time.
    connect(dialog_.get(), SIGNAL(accepted()), this, SLOT(accept()));
    connect(dialog_.get(), SIGNAL(rejected()), this, SLOT(reject()));
    return QMetaObject::invokeMethod(dialog_.get(), "open") && !is_drawn_in_window();
}

/// Where the system has no dialog, Qt puts a plain one of its own into the window.
bool Dialogs::is_drawn_in_window() const {
    const QList<QObject*> parts = window_.findChildren<QObject*>();
    return std::any_of(parts.begin(), parts.end(), [](const QObject* part) {
        return part->inherits("QQuickFileDialogImplAttached");
    });
}

void Dialogs::accept() {
    const QUrl file = dialog_->property("selectedFile").toUrl();
    // The next dialog starts in this folder. The slash at its end goes too, since open() puts one
    // before a suggested name.
    folder_ = file.adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash);
    finish(file.isLocalFile() ? std::optional(path_of(file.toLocalFile().toStdString()))
                              : std::nullopt);
}

void Dialogs::finish(const std::optional<std::filesystem::path>& path) {
    // The callback is taken out and the dialog closed before it is called, so it may ask the next
    // question without losing that one's answer or dialog.
    const Answer answer = std::exchange(answer_, nullptr);
    close();
    if (answer) {
        answer(path);
    }
}

/// A dialog may be the one who is speaking: it goes when it has ended.
void Dialogs::close() {
    if (dialog_) {
        // Cut off first, so that closing can't come back as an answer through accept() or
        // reject().
        dialog_->disconnect(this);
        QMetaObject::invokeMethod(dialog_.get(), "close");
        dialog_.release()->deleteLater();
    }
}

} // namespace tavrel
