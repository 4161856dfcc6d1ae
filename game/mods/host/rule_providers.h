#pragma once

#include <array>
#include <span>

#include "game/battle/rules/battle_hooks.h"
#include "game/mods/host/field_forms.h"
#include "game/mods/host/mod_desk.h"
#include "game/mods/lua/mod_object.h"

namespace tavrel {

/// Rules of the game that mods may have a say in. Each has an order of its own in which answers
/// are put together; without a provider the game's own rule stands.
enum class ModRule {
    WORLD_ACTOR,
    VISIBLE_ENCOUNTERS,
    FIELD_MOVE_SOURCE,
    REPEL_RENEWAL,
    SHINY_ROLLS,
    ROAM_CHANCE,
    WILD_SUBSTITUTE,
    BATTLE_TAKEOVER,
    CATCH_EXPERIENCE,
    RUN_BUTTON,
    EXPERIENCE_SCALE,
    EXPERIENCE_BYSTANDERS,
    BATTLE_INFO,
};
inline constexpr int MOD_RULE_COUNT = 13;

/// Those that mods have registered, and what they answer.
class ModRuleProviders : public BattleHooks {
public:
    using Providers = ModRegistry<ModObject>;

    explicit ModRuleProviders(ModDesk& desk) : desk_(desk) {}

    Result add(ModRule rule, const std::string& mod, const std::string& id,
               const ModObject& provider);
    void drop_mod(const std::string& mod);
    const Providers& of(ModRule rule) const { return providers_[static_cast<std::size_t>(rule)]; }

    /// Whether anybody answers: not those who have stopped for good.
    bool is_answered(ModRule rule) const;

    /// What one of them answers, null for nothing. The log tells of what cannot be meant.
    Value ask(const Providers::Entry& provider, const std::string& operation, FieldForm form,
              const ModArguments& arguments = {}) const;

    /// For the log: what a provider answers in vain.
    void advise(ModRule rule, const std::string& id, const std::string& text) const;

    /// A field that rows of providers have.
    struct Field {
        const char* name;
        FieldForm form;
    };
    /// The same for fields that hold something else than they should.
    void advise_on_fields(ModRule rule, const std::string& id, const Record& row,
                          std::span<const Field> fields) const;

    // The overworld's; see ModHooks.

    bool allows_item_field_move(int move) const;
    int repel_renewal_item(const Record& context) const;
    int shiny_roll_count(const Record& context) const;
    int roam_encounter_chance(const Record& context, int chance) const;
    Record substitute_wild(const Record& context) const;
    bool runs_while_held() const;

    // The battle's.

    double experience_bystander_share(const ExperienceContext& context) override;
    double experience_scale() override;
    bool awards_catch_experience() override;
    bool annotates_battles() const override;
    std::vector<BattleNote> battle_info_placements(const Record& seen) override;
    void report(int effect, const std::string& message) override;

private:
    bool any_agrees(ModRule rule, const std::string& operation,
                    const ModArguments& arguments = {}) const;

    ModDesk& desk_;
    std::array<Providers, MOD_RULE_COUNT> providers_;
};

} // namespace tavrel
