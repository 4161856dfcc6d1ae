#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/data/records/map_place.h"
#include "game/mods/host/rule_providers.h"
#include "game/render/world/world_scene.h"
#include "game/world/hosts/battle_wish.h"
#include "game/world/overworld/people/map_object.h"

namespace tavrel {

class ModWorld;
struct WorldStage;

/// People, creatures and things that mods put on the map. They stand and walk there by the game's
/// own rules, and ask for cries, texts, battles and gifts.
class ModActors {
public:
    static constexpr int MAX_QUEUED_STEPS = 8;

    ModActors(const ModRuleProviders& rules, ModWorld& world) : rules_(rules), world_(world) {}

    /// The map has changed: whoever walks there stops.
    void show_map();

    /// The game is left: what is under way there never ends.
    void leave();

    /// Once a frame.
    void advance_frame();

    /// Offers the player's A to them. Whether somebody took it.
    bool interact();

    void add_figures(WorldScene& scene) const;

    /// Who is seen, for renderers of mods.
    List rows() const;

    // What came of a request.

    void text_ended(const Result& result, bool accepted);
    void battle_ended(const Record& ended);

private:
    /// One row of an actor's sprites, as it was read.
    struct Sprite {
        std::string actor, id;
        WorldScene::Figure figure;
        bool solid = false;
        bool icon = false;
    };
    struct Step {
        Cell direction;
        std::string tag;
    };
    /// A row that walks. Its body stands in the place of what the actor says.
    struct Walk {
        std::string actor, id;
        Gen2WorldObject body;
        std::string tag;
        std::deque<Step> queue;
    };
    struct Request {
        std::string actor, kind, tag;
        std::size_t what = 0; ///< the digest of its row
        std::string text;
        BattleWish wish;
        int species = 0, level = 0;
    };
    /// A row of take_requests().
    struct Asked {
        std::size_t what = 0;        ///< its digest
        int frames = 0;              ///< in so many it has come, one after the other
        std::optional<Record> again; ///< the second one, as long as it may be a wish of its own
    };

    void read_sprites();
    std::optional<Sprite> read_sprite(const std::string& actor, const Record& row) const;
    Walk* walk_of(const Sprite& sprite);
    const Walk* walk_of(const Sprite& sprite) const;
    WorldScene::Figure figure_of(const Sprite& sprite) const;
    void hold_cells() const;

    void take_requests();
    void take_request(const std::string& actor, const Record& row);
    bool waits_for(const std::string& actor, std::size_t what) const;
    void ask_step(const std::string& actor, const Record& row);
    bool begin_step(Walk& walk, const Step& step);
    void advance_walks();
    void land(const std::string& actor, const std::string& id);
    void refuse(const Request& request, std::string_view reason) const;
    void spend_request();
    void answer(const std::string& actor, const Record& result) const;
    void advise(const std::string& actor, const std::string& text) const;

    const ModRuleProviders& rules_;
    ModWorld& world_;
    std::vector<Sprite> sprites_;
    std::vector<Walk> walks_;
    std::deque<Request> requests_;
    std::map<std::string, std::vector<Asked>> asked_; ///< by actor: in the last frame
    std::optional<Request> text_, battle_;            ///< under way
    int frames_ = 0;
};

} // namespace tavrel
