#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "game/battle/animation/gen2_anim_player.h"
#include "game/render/world/world_scene.h"

namespace tavrel {

struct WorldStage;

/// The glitter of a shiny creature on the map: that of battles, around one creature at a time. In
/// the first generation it is only heard.
class ShinySparkle {
public:
    static constexpr int REST_FRAMES = 600; ///< before the same creature glitters again

    /// Nothing happens if it rests.
    void begin(const WorldStage& stage, const std::string& id);

    /// True while it runs.
    bool advance_frame(const WorldStage& stage);
    void end() { player_.reset(); }

    bool surrounds(const std::string& id) const { return player_ && id == id_; }
    WorldScene::Pulse picture(Point pixel, const Palette& colors) const;

private:
    std::optional<BattleAnimTables> tables_;
    std::unique_ptr<Gen2BattleAnimPlayer> player_;
    std::string id_;
    int frame_ = 0;
    std::map<std::string, int> begun_; ///< in which frame
};

} // namespace tavrel
