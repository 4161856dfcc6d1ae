#pragma once

#include <memory>
#include <vector>

#include "game/mods/lua/mod_object.h"
#include "game/mods/view/mod_canvas.h"
#include "game/render/host/handheld_screen.h"
#include "game/world/hosts/world_battle.h"

namespace tavrel {

struct WorldStage;

/// A battle that a mod shows and plays in the place of the battle's screen. The rules and what
/// comes of it stay the game's.
class TakenBattle : public HandheldScreen {
public:
    /// `taker` offers start(battle, summary), advance_frame(), handle_button(button), draw(canvas)
    /// and finished(), which answers nil until it has ended.
    TakenBattle(const std::shared_ptr<WorldStage>& stage, ModObject taker, PreparedBattle prepared,
                const Record& summary);

    std::string_view name() const override { return "mod_battle"; }
    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;

    static Record summary(const WorldStage& stage, const PreparedBattle& prepared);
    static const std::vector<std::string>& operations();

private:
    Value ask(const std::string& operation, const ModArguments& arguments = {});
    void end(const Record& answer);

    WorldStage& stage_;
    const ModObject taker_;
    const BattleWish wish_;
    const std::shared_ptr<Battle> battle_;
    const std::shared_ptr<ModCanvas> canvas_ = std::make_shared<ModCanvas>();
    std::vector<int> levels_; ///< of the player's party when it began
    int failures_ = 0;
    bool ended_ = false;
};

} // namespace tavrel
