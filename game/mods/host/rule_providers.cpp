/*
 * Keeps one registry of script objects for each rule and turns their answers into the single
 * result that the game asks for. add() admits an object only once it offers the operations its
 * rule needs, so the questions can rely on those names. How answers combine differs by rule: one
 * yes is enough, the first usable answer wins, the highest wins, or they are added or multiplied.
 * Loops that call scripts run over a copy of the entries, so a script that registers or drops
 * providers cannot upset the loop. Complaints go to the desk under the mod's name.
 */
#include "game/mods/host/rule_providers.h"

#include <cmath>
#include <map>
#include <optional>

#include "game/core/text.h"
#include "game/render/battle/battle_annotations.h"
#include "game/world/overworld/overworld_mods.h"

namespace tavrel {

namespace {

/// What a provider must offer, by rule.
const std::vector<std::string> OPERATIONS[] = {
    {"set_world", "advance_frame", "sprites"},
    {"set_context", "advance_frame", "encounters", "battle_finished"},
    {"allows_field_move"},
    {"repel_to_use"},
    {"shiny_rolls"},
    {"roam_encounter_chance"},
    {"substitute_wild"},
    {"takes_battle", "create_battle"},
    {"awards_catch_experience"},
    {"runs_while_held"},
    {"experience_scale"},
    {"experience_bystander_share"},
    {"annotate_battle"},
};
// This checks only the number of rows. Their order has to follow ModRule as well, since the rule's
// number is the index: SHINY_ROLLS is 4 and so finds {"shiny_rolls"}.
static_assert(std::size(OPERATIONS) == MOD_RULE_COUNT);

constexpr int MAX_SHINY_ROLLS = OverworldMods::MAX_SHINY_ROLLS, MAX_ROAM_CHANCE = 256;
constexpr double MIN_SCALE = 0.1, MAX_SCALE = 10.0;

} // namespace

// Nothing is stored until every check has passed, so a refused object leaves the registry as it
// was.
Result ModRuleProviders::add(ModRule rule, const std::string& mod, const std::string& id,
                             const ModObject& provider) {
    Providers& providers = providers_[static_cast<std::size_t>(rule)];
    const std::string noun = rule == ModRule::WORLD_ACTOR ? "actor" : "provider";
    // One mod alone may hold this rule, because experience_bystander_share() asks the first entry
    // and has no way to combine several shares. This comes before the other checks, so a second
    // mod learns who holds the claim even if its own object is unfit.
    if (rule == ModRule::EXPERIENCE_BYSTANDERS && !providers.entries.empty() &&
        providers.entries.front().mod != mod) {
        return Result::failure("duplicate_experience_bystanders",
                               mod + ": claimed by " + providers.entries.front().mod);
    }
    if (id.empty() || !provider) {
        return Result::failure("invalid_" + noun);
    }
    // An object that can draw is refused even if it offers all that the rule needs.
    if (provider.offers("draw")) {
        return Result::failure(noun + "_is_a_display_object", id);
    }
    // All missing names go into one message: a BATTLE_TAKEOVER object that has only "takes_battle"
    // is refused with "id: create_battle".
    const auto missing = provider.missing(OPERATIONS[static_cast<std::size_t>(rule)]);
    if (!missing.empty()) {
        return Result::failure(noun + "_missing_methods", id + ": " + join_texts(missing, ", "));
    }
    // Ids are unique within a rule, across all mods, which lets advise() find the mod by the id.
    // Two different rules may use the same id.
    if (providers.find(id)) {
        return Result::failure("duplicate_" + noun, id);
    }
    providers.add(mod, id, provider);
    return {};
}

// An entry can stay registered while its object no longer converts to true, so this may be false
// although the list is not empty.
bool ModRuleProviders::is_answered(ModRule rule) const {
    return std::ranges::any_of(of(rule).entries,
                               [](const auto& entry) { return static_cast<bool>(entry.what); });
}

// The log goes by mod, hence the search. An id that is not registered is passed over in silence.
void ModRuleProviders::advise(ModRule rule, const std::string& id, const std::string& text) const {
    const auto& entries = of(rule).entries;
    const auto provider = std::ranges::find(entries, id, &Providers::Entry::id);
    if (provider != entries.end()) {
        desk_.advise(provider->mod, id + ": " + text);
    }
}

// Reports only: the row is left as it is, and whoever reads it still has to cope with the wrong
// value. Null fields draw no complaint.
void ModRuleProviders::advise_on_fields(ModRule rule, const std::string& id, const Record& row,
                                        std::span<const Field> fields) const {
    for (const Field& field : fields) {
        const Value& value = value_of(row, field.name);
        if (!value.is_null() && !has_form(value, field.form)) {
            advise(
                rule, id,
                '"' + std::string(field.name) + "\" has to be " + std::string(name_of(field.form)));
        }
    }
}

Value ModRuleProviders::ask(const Providers::Entry& provider, const std::string& operation,
                            FieldForm form, const ModArguments& arguments) const {
    Value answer = provider.what.ask(operation, arguments);
    // A plain false counts as no answer, just as null does, so a script may return it where a
    // table or number is wanted without filling the log.
    const bool nothing = answer.is_null() || !as_flag(answer, true);
    if (!nothing && !has_form(answer, form)) {
        desk_.advise(provider.mod, provider.id + ": " + operation + "() has to answer " +
                                       std::string(name_of(form)));
    }
    // An answer of the wrong form is still returned after the complaint. Callers convert it
    // themselves and choose what it then counts as.
    return answer;
}

// Stops at the first yes: of three providers that would say no, yes, yes, the third is not called.
// Without providers the answer is false.
bool ModRuleProviders::any_agrees(ModRule rule, const std::string& operation,
                                  const ModArguments& arguments) const {
    return std::ranges::any_of(std::vector(of(rule).entries), [&](const auto& entry) {
        return as_flag(ask(entry, operation, FieldForm::FLAG, arguments));
    });
}

// Effects are kept apart from the registries and have to be forgotten too, or report() could still
// name a mod that is gone.
void ModRuleProviders::drop_mod(const std::string& mod) {
    for (Providers& providers : providers_) {
        providers.drop_mod(mod);
    }
    effects.forget(mod);
}

bool ModRuleProviders::allows_item_field_move(int move) const {
    return any_agrees(ModRule::FIELD_MOVE_SOURCE, "allows_field_move", {move});
}

// Asks in order of registration and takes the first item that can really be used. The records are
// keyed by the number as text: an answer of 7 needs "7" in "repels" and more than 0 under "7" in
// "inventory". Otherwise the next provider gets its turn, and 0 means that none had a usable item.
int ModRuleProviders::repel_renewal_item(const Record& context) const {
    for (const auto& entry : std::vector(of(ModRule::REPEL_RENEWAL).entries)) {
        const int item = as_small_int(ask(entry, "repel_to_use", FieldForm::NUMBER, {context}));
        const std::string key = std::to_string(item);
        if (item > 0 && has(record_of(context, "repels"), key) &&
            int_of(record_of(context, "inventory"), key) > 0) {
            return item;
        }
    }
    return 0;
}

// Starts from one roll, and each provider adds what it answers beyond one: 3 and 5 make 1 + 2 + 4
// = 7, if the limit allows. Answers below 1 add nothing, so no mod can take rolls from another.
// The limit holds for each answer and again for the sum.
int ModRuleProviders::shiny_roll_count(const Record& context) const {
    std::int64_t rolls = 1;
    for (const auto& entry : std::vector(of(ModRule::SHINY_ROLLS).entries)) {
        rolls += std::clamp<std::int64_t>(
                     as_int(ask(entry, "shiny_rolls", FieldForm::NUMBER, {context})), 1,
                     MAX_SHINY_ROLLS) -
                 1;
    }
    return static_cast<int>(std::min<std::int64_t>(rolls, MAX_SHINY_ROLLS));
}

// The highest number answered replaces the game's chance, even if it is lower: with a chance of
// 64, answers of 10 and 30 give 30. A negative answer counts as 0 and one of 300 as 256. The
// game's own chance is returned without that cap.
int ModRuleProviders::roam_encounter_chance(const Record& context, int chance) const {
    std::optional<int> best;
    for (const auto& entry : std::vector(of(ModRule::ROAM_CHANCE).entries)) {
        const Value answer = ask(entry, "roam_encounter_chance", FieldForm::NUMBER, {context});
        // Without this test a null answer would set `best` to at least 0 and so displace the
        // game's own chance.
        if (answer.is_number()) {
            best = std::max(best.value_or(0), as_small_int(answer));
        }
    }
    return best ? std::min(*best, MAX_ROAM_CHANCE) : chance;
}

// The first answer with a "species" is taken and later providers are not asked. An empty record
// means that nobody substitutes.
Record ModRuleProviders::substitute_wild(const Record& context) const {
    for (const auto& entry : std::vector(of(ModRule::WILD_SUBSTITUTE).entries)) {
        Record mon = as_record(ask(entry, "substitute_wild", FieldForm::TABLE, {context}));
        if (has(mon, "species")) {
            // Set after the script has answered, so whatever it wrote under these two keys is
            // replaced by the true source.
            mon["id"] = entry.id;
            mon["mod"] = entry.mod;
            return mon;
        }
    }
    return {};
}

bool ModRuleProviders::runs_while_held() const {
    return any_agrees(ModRule::RUN_BUTTON, "runs_while_held");
}

double ModRuleProviders::experience_bystander_share(const ExperienceContext& context) {
    const Providers& providers = of(ModRule::EXPERIENCE_BYSTANDERS);
    if (providers.entries.empty()) {
        return 0.0;
    }
    const auto positions = [](const std::vector<int>& list) {
        return List(list.begin(), list.end());
    };
    return as_real(ask(providers.entries.front(), "experience_bystander_share", FieldForm::NUMBER,
                       {Record{{"participants", positions(context.participants)},
                               {"exp_share_holders", positions(context.exp_share_holders)},
                               {"living", positions(context.living)},
                               {"is_trainer_battle", context.is_trainer_battle}}}));
}

double ModRuleProviders::experience_scale() {
    double scale = 1.0;
    for (const auto& entry : std::vector(of(ModRule::EXPERIENCE_SCALE).entries)) {
        const double factor = as_real(ask(entry, "experience_scale", FieldForm::NUMBER), 1.0);
        // Negative, infinite and NaN factors are skipped instead of spoiling the product of the
        // others.
        if (std::isfinite(factor) && factor >= 0) {
            // Without the cap, huge factors could reach infinity; infinity times 0 is NaN, which
            // the clamp below would let through.
            scale = std::min(scale * factor, 1e9); // a later 0 must still count
        }
    }
    // Clamped once, after all factors: 20 and 0.25 give 5, whereas clamping each step would give
    // 2.5. A factor of 0 ends as 0.1.
    return std::clamp(scale, MIN_SCALE, MAX_SCALE);
}

bool ModRuleProviders::awards_catch_experience() {
    return any_agrees(ModRule::CATCH_EXPERIENCE, "awards_catch_experience");
}

// Goes by registration alone, unlike is_answered().
bool ModRuleProviders::annotates_battles() const {
    return !of(ModRule::BATTLE_INFO).entries.empty();
}

/// A cell belongs to whoever writes there first.
std::vector<BattleNote> ModRuleProviders::battle_info_placements(const Record& seen) {
    std::vector<BattleNote> notes;
    // Maps a cell, as x and y, to the id of the provider that holds it.
    std::map<std::pair<int, int>, std::string> owners;
    for (const auto& entry : std::vector(of(ModRule::BATTLE_INFO).entries)) {
        for (const Value& placement : entry.what.ask_list("annotate_battle", {seen})) {
            if (!placement.is_object()) {
                continue;
            }
            const auto checked = Gen2BattleAnnotations::validated(placement.get_object());
            const Value& at = value_of(placement.get_object(), "at");
            // Made from the raw placement, since the messages need it even when validation has
            // failed.
            const std::string cell = at.is_null() ? "no cell" : boost::json::serialize(at);
            if (!checked) {
                desk_.refuse(entry.mod,
                             Result::failure("battle_info_placement_refused",
                                             entry.id + ": " + checked.reason + " at " + cell));
                continue;
            }
            const BattleNote& note = checked.note;
            // A note covers `width` cells to the right in one row: at (5, 2) with width 3 it needs
            // (5, 2), (6, 2) and (7, 2). If another provider holds any of them, the whole note is
            // refused. A provider's own cells count as free.
            std::string owner;
            for (int i = 0; i < note.width && owner.empty(); ++i) {
                const auto taken = owners.find({note.cell.x + i, note.cell.y});
                owner = taken == owners.end() || taken->second == entry.id ? "" : taken->second;
            }
            if (!owner.empty()) {
                desk_.refuse(entry.mod, Result::failure("battle_info_cells_taken",
                                                        entry.id + ": " + owner + " owns " + cell));
                continue;
            }
            // Claimed only now that all cells are known to be free, so a refused note blocks
            // nobody.
            for (int i = 0; i < note.width; ++i) {
                owners[{note.cell.x + i, note.cell.y}] = entry.id;
            }
            notes.push_back(note);
        }
    }
    return notes;
}

void ModRuleProviders::report(int effect, const std::string& message) {
    desk_.refuse(effects.owner_of(effect), Result::failure("move_effect_failed", message));
}

} // namespace tavrel
