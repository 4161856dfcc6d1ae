#pragma once

#include <functional>

#include "game/core/mods/mod_settings.h"
#include "game/core/signal.h"
#include "game/mods/host/mod_desk.h"
#include "game/mods/packages/mod_manifest.h"
#include "game/mods/packages/mod_options.h"

namespace tavrel {

/// The settings that mods have registered, with what holds of each.
class ModSettingRows : public ModSettings {
public:
    using FindManifest = std::function<SharedManifest(const std::string& mod)>;

    ModSettingRows(ModDesk& desk, VellModOptions& stored, FindManifest find_manifest)
        : desk_(desk), stored_(stored), manifest_of_(std::move(find_manifest)) {}

    /// "key", "label", "kind" ("ladder", "number", "button") and what belongs to the kind.
    Result add(const std::string& mod, const Record& fields);
    void drop_mod(const std::string& mod) { rows_.drop_mod(mod); }

    /// What holds: a value of the ladder, a number, or null for a button and an unknown key.
    Value option(const std::string& mod, const std::string& key) const;
    int option_index(const std::string& mod, const std::string& key) const; ///< of a ladder, else 0

    std::vector<std::string> option_mod_ids() const override;
    std::vector<Setting> options(const std::string& mod) const override;
    std::vector<Entry> option_menu(const std::vector<std::string>& path) const override;
    Result set_option_index(const std::string& mod, const std::string& key, int index) override;
    Result set_option(const std::string& mod, const std::string& key, const Value& value) override;
    Result adjust_option(const std::string& mod, const std::string& key, int direction) override;
    Result press_option(const std::string& mod, const std::string& key) override;

    /// A value is null for a button that was pressed.
    Signal<std::string, std::string, Value> option_changed;

private:
    struct Row {
        Setting shown; ///< `index` and `number` are the defaults
        List values;
    };
    const Row* find(const std::string& mod, const std::string& key) const;
    int index_of(const std::string& mod, const Row& row) const;
    int number_of(const std::string& mod, const Row& row) const;
    Result store(const std::string& mod, const Row& row, const Value& value);

    ModDesk& desk_;
    VellModOptions& stored_;
    const FindManifest manifest_of_;
    ModRegistry<Row> rows_; ///< by "mod/key"
};

} // namespace tavrel
