#pragma once

#include <string>
#include <vector>

#include "game/data/graphics/fades.h"
#include "game/render/page/films/hall_of_fame_page.h"
#include "game/save/hall_of_fame.h"

namespace tavrel {

class GameData;
class Gen2SaveData;
class Gen2WorldState;

/// A page of the hall of fame and what happens with it.
struct FameStep {
    FamePage page;
    std::string text{}; ///< is printed below; nothing goes on before it has been read
    int hold = 0;       ///< frames that it stays then; 0: until a button is pressed
    int fade_order = Gen2WorldPalette::FADE_IDENTITY; ///< first generation: on the way out
    bool slides = false;                              ///< the picture comes in

    // What is heard as it comes
    bool music = false, music_fades = false;
    bool cries = false;
    int clip = -1;         ///< the companion's own voice in the place of its cry
    int rating_sound = -1; ///< once the text has been printed

    bool fades() const { return fade_order != Gen2WorldPalette::FADE_IDENTITY; }
    bool prints() const { return !text.empty() && !fades(); }
};

/// The party becomes a team of fame, and the oldest team may have to go.
void enter_hall_of_fame(Gen2SaveData& save, const GameData& data);

/// What a new champion sees: each creature of the party, then the player's own page with what the
/// professor thinks of the creature index.
std::vector<FameStep> fame_show(const GameData& data, const Gen2SaveData& save,
                                const Gen2WorldState& state);

/// The team that the machine on a PC shows at this place: the second generation begins with the
/// newest, the first with the oldest. Null when there is none.
const HallOfFameTeam* shown_team(const GameData& data, const HallOfFame& teams, int place);
std::vector<FameStep> team_pages(const GameData& data, const HallOfFameTeam& team);

} // namespace tavrel
