#pragma once

#include <QObject>
#include <QVariantList>

#include "game/core/signal.h"
#include "game/input/input_chain.h"
#include "game/input/input_labels.h"
#include "game/launcher/settings/control_list.h"
#include "game/options/options_store.h"

namespace tavrel {

class Gen2GameRuntime;
class Gen2InputRuntime;

/// The settings page. It edits the one record of settings in place, and writes it after every
/// single change.
class SettingsModel : public QObject {
    Q_OBJECT
    /// "id", "label", "glyph" and "entries"; these have a "kind", "text", "glyph", "choices", the
    /// number by which `values` and choose() know them, and some a "help" that explains them.
    Q_PROPERTY(QVariantList sections READ sections CONSTANT)
    Q_PROPERTY(QString section READ section WRITE select_section NOTIFY sectionChanged)
    Q_PROPERTY(QList<int> values READ values NOTIFY changed) ///< the choice of each entry
    Q_PROPERTY(QString status READ status NOTIFY changed)
    Q_PROPERTY(bool failed READ failed NOTIFY changed)             ///< the last write
    Q_PROPERTY(QVariantList controls READ controls NOTIFY changed) ///< "title", "bindings", "mod"
    Q_PROPERTY(bool modButtonsShown READ mod_buttons_shown WRITE show_mod_buttons NOTIFY changed)
    Q_PROPERTY(QString rulesSummary READ rules_summary NOTIFY changed)
    Q_PROPERTY(QString rulesBack READ rules_back NOTIFY changed)
    Q_PROPERTY(QVariantList quirks READ quirks NOTIFY changed) ///< "title", "detail", "on"

public:
    /// Everything handed in must live longer.
    struct Parts {
        const Folders& folders;
        Gen2OptionsStore& settings;
        Gen2GameRuntime* session = nullptr; ///< whose display follows the settings, if there is one
        Gen2InputRuntime& input;
        const ModHooks& mods;
        InputChain& chain;
        const InputHardware& hardware;
    };
    explicit SettingsModel(const Parts& parts);
    ~SettingsModel() override;

    /// Told after the change was stored: the theme is another, or the cartridges on offer.
    Signal<> appearance_changed, cartridges_changed;

    QString section() const { return section_; }
    void select_section(const QString& id); ///< an unknown one changes nothing

    Q_INVOKABLE void choose(int entry, int choice);
    Q_INVOKABLE void setQuirk(int quirk, bool reproduce);
    Q_INVOKABLE void clearQuirks();
    Q_INVOKABLE void resetControls();

    /// For a sheet that edits what presses one of `controls`. It goes with the sheet.
    Q_INVOKABLE QObject* editBindings(int control);

    /// For the sheet that arranges the on-screen buttons.
    Q_INVOKABLE QObject* arrangeButtons();

    QVariantList sections() const;
    QList<int> values() const;
    QString status() const { return status_; }
    bool failed() const { return failed_; }
    QVariantList controls() const;
    bool mod_buttons_shown() const { return options_.touch_layout.mod_buttons_shown; }
    void show_mod_buttons(bool on);
    QString rules_summary() const;
    QString rules_back() const;
    QVariantList quirks() const;

Q_SIGNALS:
    void sectionChanged();
    void changed();

private:
    void store();
    void store_controls();

    const Parts parts_;
    Gen2Options& options_;
    const InputLabels labels_;
    QString section_ = "look";
    QString status_ = "Changes are written as you make them.";
    bool failed_ = false;
    Connection scheme_;
};

} // namespace tavrel
