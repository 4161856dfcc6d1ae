/*
 * Looks up a creature by name in the species table and turns it into the form a save holds, then
 * puts one into a new game that is stored in slot 1.
 */
#include "journey/friend.h"

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/save/new_game.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_store.h"
#include "test_game/test_services.h"

namespace tavrel {

std::optional<Gen2SaveMon> young(const GameData& data, const Gen2Rules& rules,
                                 std::string_view species, int level) {
    for (int number = 1; number <= data.creatures().species_count(); ++number) {
        // Both names are lowered first, so a story may write them in either case.
        if (lower_case(data.creatures().species(number).name) == lower_case(species)) {
            const auto mon = BattleMon::create(data, rules, number, level,
                                               data.creatures().moves_at_level(number, level));
            // A creature that cannot be made ends like an unknown name: with nothing.
            return mon ? std::optional(SaveBattleAdapter::from_battle_mon(*mon)) : std::nullopt;
        }
    }
    return std::nullopt;
}

Result add_friend(Gen2SaveStore& store, TestServices& services, const GameData& data,
                  std::string_view species) {
    constexpr int SLOT = 1;
    auto save = create_new_game(data, SLOT, "MIRA", services.random);
    auto mon = young(data, *services.options.rules, species);
    if (!save || !mon) {
        return Result::refusal("there is no such friend");
    }
    // Name and id come from the save just made, so the creature names the player in whose party it
    // lies as its trainer.
    mon->original_trainer = save->player_name;
    mon->ot_id = save->player_id;
    save->party.push_back(std::move(*mon));
    return store.save(*save, data);
}

} // namespace tavrel
