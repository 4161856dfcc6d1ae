#include "platform/dialogs.h"

#include <QFileInfo>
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

Dialogs::Dialogs(QQmlEngine& engine, QQuickWindow& window)
    : engine_(engine),
      window_(window),
      folder_(QUrl::fromLocalFile(QStandardPaths::writableLocation(QStandardPaths::HomeLocation))) {
}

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

std::unique_ptr<QObject> Dialogs::make(const char* type, const QVariantMap& properties) {
    QQmlComponent component(&engine_);
    component.setData(QByteArray("import QtQuick.Dialogs\n") + type + " {}", QUrl());
    QVariantMap all = properties;
    all["parentWindow"] = QVariant::fromValue(static_cast<QWindow*>(&window_));
    std::unique_ptr<QObject> dialog(component.createWithInitialProperties(all));
    if (!dialog) {
        qWarning("%s", qPrintable(component.errorString()));
    }
    return dialog;
}

bool Dialogs::open(const FileQuestion& question) {
    saving_ = question.save;
    QStringList filters;
    for (const FileFilter& filter : question.filters) {
        filters << filter_text(filter);
    }
    dialog_ = make("FileDialog", {{"title", QString::fromStdString(question.title)},
                                  {"nameFilters", filters},
                                  {"currentFolder", folder_},
                                  {"fileMode", saving_ ? 2 : 0}, // SaveFile, OpenFile
                                  {"acceptLabel", saving_ ? "Save" : "Open"}});
    if (!dialog_) {
        return false;
    }
    if (saving_ && !question.suggested_name.empty()) {
        QUrl file = folder_;
        file.setPath(folder_.path() + "/" + QString::fromStdString(question.suggested_name));
        dialog_->setProperty("selectedFile", file);
    }
    connect(dialog_.get(), SIGNAL(accepted()), this, SLOT(accept()));
    connect(dialog_.get(), SIGNAL(rejected()), this, SLOT(reject()));
    return QMetaObject::invokeMethod(dialog_.get(), "open");
}

void Dialogs::accept() {
    const QUrl file = dialog_->property("selectedFile").toUrl();
    folder_ = file.adjusted(QUrl::RemoveFilename | QUrl::StripTrailingSlash);
    if (saving_ && !system_dialog() && QFileInfo::exists(file.toLocalFile())) {
        confirm(file);
    } else {
        accept_file();
    }
}

/// The system's dialogs ask before a file is replaced; the one drawn in the window does not.
void Dialogs::confirm(const QUrl& file) {
    confirmation_ =
        make("MessageDialog", {{"title", "Replace this file?"},
                               {"text", "\"" + file.fileName() + "\" exists already. Replace it?"},
                               {"buttons", 0x400 | 0x400000}}); // Ok, Cancel
    if (!confirmation_) {
        reject();
        return;
    }
    connect(confirmation_.get(), SIGNAL(accepted()), this, SLOT(accept_file()));
    connect(confirmation_.get(), SIGNAL(rejected()), this, SLOT(choose_again()));
    QMetaObject::invokeMethod(confirmation_.get(), "open");
}

void Dialogs::choose_again() {
    QMetaObject::invokeMethod(dialog_.get(), "open");
}

bool Dialogs::system_dialog() const {
    const QList<QObject*> parts = window_.findChildren<QObject*>();
    return std::none_of(parts.begin(), parts.end(), [](const QObject* part) {
        return part->inherits("QQuickFileDialogImplAttached");
    });
}

void Dialogs::accept_file() {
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

/// A dialog may be the one who is speaking: it goes when it has ended.
void Dialogs::close() {
    for (std::unique_ptr<QObject>* dialog : {&confirmation_, &dialog_}) {
        if (*dialog) {
            (*dialog)->disconnect(this);
            QMetaObject::invokeMethod(dialog->get(), "close");
            dialog->release()->deleteLater();
        }
    }
}

} // namespace tavrel
