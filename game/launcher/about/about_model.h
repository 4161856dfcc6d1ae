#pragma once

#include <QObject>
#include <QVariantList>
#include <functional>

#include "game/core/ports/desktop.h"
#include "game/core/ports/http_client.h"
#include "game/launcher/import/launcher_status.h"
#include "game/options/options.h"
#include "game/rom/edition_facts.h"
#include "services/app_version.h"
#include "services/update_check.h"

namespace tavrel {

class Gen2Diagnostics;

/// The about page: which build this is and whether there is a newer one, where the project is
/// found, which dumps are accepted, and a report for whoever looks into a problem.
///
/// Its "tones" are names of the theme's colours.
class AboutModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString build READ build CONSTANT)
    // Empty addresses: what needs them is not offered.
    Q_PROPERTY(QString repository READ repository CONSTANT)
    Q_PROPERTY(QString issues READ issues CONSTANT)
    Q_PROPERTY(QString chat READ chat CONSTANT)
    Q_PROPERTY(QVariantList cartridges READ cartridges NOTIFY cartridgesChanged)
    Q_PROPERTY(QString update READ update NOTIFY updateChanged)
    Q_PROPERTY(QString updateTone READ update_tone NOTIFY updateChanged)
    Q_PROPERTY(QString report READ report NOTIFY reportChanged)
    Q_PROPERTY(QString reportTone READ report_tone NOTIFY reportChanged)

public:
    static constexpr double MAX_CHECK_SECONDS = 20;

    struct Parts {
        const Gen2Options& options;
        const EditionFacts& facts;
        Desktop& desktop;
        HttpClient& http;
        const Gen2Diagnostics* diagnostics = nullptr; ///< null where they do not run
        ProjectAddresses project = ProjectAddresses::of_build();
        std::function<bool()> busy;                             ///< nothing may start now
        std::function<void(const LauncherStatus& status)> tell; ///< to the user, on any page
    };
    explicit AboutModel(Parts parts);

    /// The cartridges on offer are others.
    void refresh() { Q_EMIT cartridgesChanged(); }

    Q_INVOKABLE void checkForUpdates();
    Q_INVOKABLE void open(const QString& address);
    Q_INVOKABLE void saveReport();
    Q_INVOKABLE void copyDetails();
    Q_INVOKABLE void forgetReport() { show_report({}, "muted"); }

    QString build() const;
    QString repository() const { return QString::fromStdString(parts_.project.repository); }
    QString issues() const { return QString::fromStdString(parts_.project.issues()); }
    QString chat() const { return QString::fromStdString(parts_.project.chat); }
    QVariantList cartridges() const;
    QString update() const { return update_; }
    QString update_tone() const { return update_tone_; }
    QString report() const { return report_; }
    QString report_tone() const { return report_tone_; }

Q_SIGNALS:
    void cartridgesChanged();
    void updateChanged();
    void reportChanged();

private:
    void show_update(const std::string& text, const char* tone);
    void show_report(const std::string& text, const char* tone);
    void finish_check(const HttpAnswer& answer);

    const Parts parts_;
    QString update_, update_tone_ = "muted";
    QString report_, report_tone_ = "muted";
    bool checking_ = false;
    Connection transfer_;
};

} // namespace tavrel
