/*
 * Offers the settings table, the controls and the quirks to the page and carries its changes back.
 * The page gets the fixed part from sections() and the current choices from values(); both number
 * the entries the same way, and choose() takes that number. A change is made in the options first,
 * then store() applies and saves it and emits changed(), and whatever else the setting needs comes
 * after.
 */
#include "game/launcher/settings/settings_model.h"

#include "game/launcher/look/qt_text.h"
#include "game/launcher/settings/binding_model.h"
#include "game/launcher/settings/rules_snapshot.h"
#include "game/launcher/settings/setting_rows.h"
#include "game/launcher/settings/touch_layout_model.h"
#include "services/game_runtime.h"
#include "services/input_runtime.h"

namespace tavrel {

namespace {

// Looked up by the number of the kind, so the order here must be that of SettingEntry::Kind.
constexpr std::pair<SettingEntry::Kind, const char*> KINDS[] = {
    {SettingEntry::Kind::HELP, "help"},     {SettingEntry::Kind::CHOICE, "choice"},
    {SettingEntry::Kind::SWITCH, "switch"}, {SettingEntry::Kind::LEVEL, "level"},
    {SettingEntry::Kind::PART, "part"},
};

/// All entries of the page in one row; their places in it are their numbers.
const std::vector<const SettingEntry*>& entries() {
    // The pointers stay valid because setting_sections() hands out one constant table that lives
    // as long as the program.
    static const std::vector<const SettingEntry*> ENTRIES = [] {
        std::vector<const SettingEntry*> entries;
        for (const SettingSection& section : setting_sections()) {
            for (const SettingEntry& entry : section.entries) {
                entries.push_back(&entry);
            }
        }
        return entries;
    }();
    return ENTRIES;
}

QVariantMap shown(const SettingEntry& entry, int number) {
    QStringList choices;
    for (const std::string& choice : entry.choices) {
        choices.push_back(qt(choice));
    }
    return {{"number", number},
            {"kind", KINDS[static_cast<int>(entry.kind)].second},
            {"text", qt(entry.text)},
            {"glyph", qt(entry.glyph)},
            {"choices", choices}};
}

} // namespace

// A change of the input scheme emits changed() too, so that the page reads its texts and values
// again.
SettingsModel::SettingsModel(const Parts& parts)
    : parts_(parts),
      options_(parts.settings.current()),
      labels_(parts.hardware, parts.folders),
      scheme_(parts.input.scheme_changed.connect([this] { Q_EMIT changed(); })) {}

SettingsModel::~SettingsModel() = default;

void SettingsModel::select_section(const QString& id) {
    for (const SettingSection& section : setting_sections()) {
        // An unknown id is ignored, and the section already open sends no signal.
        if (qt(section.id) == id && section_ != id) {
            section_ = id;
            Q_EMIT sectionChanged();
        }
    }
}

QVariantList SettingsModel::sections() const {
    QVariantList sections;
    int number = 0;
    for (const SettingSection& section : setting_sections()) {
        QVariantList entries;
        const SettingEntry* row = nullptr; // the one before
        for (const SettingEntry& entry : section.entries) {
            // A help right after an entry with a value becomes that entry's "help" and gets no
            // row. In Appearance "Theme" is 0 and "Controller letters" 1, and the help after them
            // is folded into 1.
            if (row && entry.kind == SettingEntry::Kind::HELP) {
                QVariantMap explained = entries.takeLast().toMap();
                explained["help"] = qt(entry.text);
                entries.push_back(explained);
            } else {
                entries.push_back(shown(entry, number));
            }
            // After a help or a part this is null, so a second help in a row stands alone.
            row = entry.get ? &entry : nullptr;
            // Folded helps are counted as well, or the numbers would no longer match entries():
            // the help in Appearance uses up 2, and "Music volume" is 3.
            ++number;
        }
        sections.push_back(QVariantMap{{"id", qt(section.id)},
                                       {"label", qt(section.label)},
                                       {"glyph", qt(section.glyph)},
                                       {"entries", entries}});
    }
    return sections;
}

QList<int> SettingsModel::values() const {
    QList<int> values;
    for (const SettingEntry* const entry : entries()) {
        // Entries without a value still take a place, so that the place remains the entry's
        // number.
        values.push_back(entry->get ? entry->get(options_) : 0);
    }
    return values;
}

void SettingsModel::choose(int number, int choice) {
    if (number < 0 || number >= std::ssize(entries())) {
        return;
    }
    const SettingEntry& entry = *entries()[static_cast<std::size_t>(number)];
    // This is the only check before the setters, which use the choice as an index. Helps and parts
    // have no setter and end here.
    if (!entry.set || choice < 0 || choice >= std::ssize(entry.choices)) {
        return;
    }
    entry.set(options_, choice);
    store();
    switch (entry.effect) {
        case SettingEntry::Effect::NONE:
            break;
        case SettingEntry::Effect::INPUT:
            parts_.input.apply_options();
            break;
        case SettingEntry::Effect::THEME:
            appearance_changed();
            break;
        case SettingEntry::Effect::CARTRIDGES:
            cartridges_changed();
            break;
    }
}

// The running session, if there is one, gets the display options before the file is written, so a
// failed save still leaves them applied. The failure is told through status_ alone.
void SettingsModel::store() {
    if (parts_.session) {
        parts_.session->apply_display_options();
    }
    failed_ = !parts_.settings.save();
    status_ = failed_ ? "The options file could not be written." : "Saved.";
    Q_EMIT changed();
}

void SettingsModel::store_controls() {
    store();
    parts_.input.apply_options();
}

// Controls.

QVariantList SettingsModel::controls() const {
    QVariantList rows;
    for (const Control& control : list_controls(parts_.mods)) {
        rows.push_back(QVariantMap{
            {"title", qt(control.title)},
            {"bindings", qt(describe_bindings(labels_, bindings_of(options_, control)))},
            {"mod", control.button == Button::NONE}});
    }
    return rows;
}

// The number is a row of controls(), which works because both call list_controls(). The model is
// made without a parent, so its receiver has to see to its end. It refers to options_ and labels_
// and calls back into this object, so it must not outlive it.
QObject* SettingsModel::editBindings(int control) {
    const std::vector<Control> all = list_controls(parts_.mods);
    if (control < 0 || control >= std::ssize(all)) {
        return nullptr;
    }
    return new BindingModel(parts_.chain, options_, labels_, all[static_cast<std::size_t>(control)],
                            all, [this] { store_controls(); });
}

QObject* SettingsModel::arrangeButtons() {
    return new TouchLayoutModel(parts_.input.touch(), options_, [this] {
        parts_.input.apply_options();
        store();
    });
}

void SettingsModel::show_mod_buttons(bool on) {
    options_.touch_layout.mod_buttons_shown = on;
    store_controls();
}

// store_controls() must follow, because reset_controls() changes only the options and neither
// saves them nor tells the input.
void SettingsModel::resetControls() {
    reset_controls(options_);
    store_controls();
}

// Quirks.

QString SettingsModel::rules_summary() const {
    return qt(rules_snapshot(*options_.rules).summary);
}

QString SettingsModel::rules_back() const {
    return qt(rules_snapshot(*options_.rules).back);
}

QVariantList SettingsModel::quirks() const {
    QVariantList quirks;
    for (const Gen2Rules::Flag& flag : Gen2Rules::FLAGS) {
        quirks.push_back(QVariantMap{{"title", qt(flag.title)},
                                     {"detail", qt(flag.detail)},
                                     {"on", options_.rules->reproduces(flag.quirk)}});
    }
    return quirks;
}

// The number is the value of the Quirk itself and isn't looked up in FLAGS, hence the range check
// before the cast.
void SettingsModel::setQuirk(int quirk, bool reproduce) {
    if (quirk >= 0 && quirk < Gen2Rules::FLAG_COUNT) {
        options_.rules->set_flag(static_cast<Quirk>(quirk), reproduce);
        store();
    }
}

// Drops the quirks set apart, which leaves the chosen mode that rules_back() names.
void SettingsModel::clearQuirks() {
    options_.rules->clear_flags();
    store();
}

} // namespace tavrel
