#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/data/records/map_place.h"
#include "game/mods/host/event_channels.h"

namespace tavrel {

struct WorldStage;

/// The game that is played, as mods meet it: what they read of it, and what they ask it to do.
///
/// Requests wait until nothing else goes on there. Those of one save are never carried out in
/// another.
class ModWorld {
public:
    static constexpr int MAX_NOTICES = 8;
    static constexpr int MAX_REQUESTS = 1000;       ///< of each other kind that wait
    static constexpr std::size_t MAX_TEXT = 10'000; ///< bytes of a request's text or tag

    ModWorld(ModDesk& desk, ModChannels& channels) : desk_(desk), channels_(channels) {}

    void enter(WorldStage& stage);
    void leave();

    /// Once a frame.
    void advance();

    /// Null while nothing is played.
    const std::shared_ptr<WorldStage>& stage() const { return stage_; }

    /// Nothing lies over the map, nobody speaks, and no script runs.
    bool idle() const;

    // What mods ask for.

    void request_hidden_item(Cell cell);
    void request_item_gift(const std::string& mod, int item, int quantity);
    Result request_notice(const std::string& mod, const Record& notice);
    Result request_roamer(const std::string& mod, int slot, int species, int level);
    Result request_mirelk_gift(const std::string& mod, int species, int level,
                               const std::string& tag);
    void request_bc_ball(const std::string& mod);

    /// When another save is played.
    void forget_requests();

    /// Gives the player a creature at once. What came of it, as the world's channel heard it.
    Record give_mirelk(int species, int level, const std::string& tag, const std::string& mod);

    /// Somebody has to listen, or nobody looks.
    Signal<Record> progress_changed;

private:
    struct Gift {
        std::string mod;
        int item, quantity;
    };
    struct Notice {
        std::string title, line;
        int effect; ///< heard with it; -1 for none
        Record icon;
    };
    struct WorldRequest {
        enum class Kind { ROAMER, MIRELK_GIFT, BC_BALL };
        Kind kind;
        std::string mod;
        int slot = 0, species = 0, level = 0;
        std::string tag{};
    };

    Result add_request(WorldRequest request);
    void refresh_progress();
    void spend_hidden_items();
    void spend_gifts();
    void spend_world_requests();
    void spend_notice();

    ModDesk& desk_;
    ModChannels& channels_;
    std::shared_ptr<WorldStage> stage_;
    Record last_progress_;
    std::deque<Cell> hidden_items_;
    std::deque<Gift> gifts_;
    std::deque<Notice> notices_;
    std::vector<WorldRequest> requests_;
};

} // namespace tavrel
