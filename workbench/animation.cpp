/*
 * Films one battle animation outside a battle. The command looks up the move, creates the player
 * that fits the cartridge's tables, and sets up a view with two battlers. For each frame the
 * player advances, take_over() copies its screen state into that view, and the picture draws the
 * view into a host whose flattened frame goes to the film. The battlers and their panels stay as
 * they were set up.
 */
#include "game/battle/animation/gen1_anim_player.h"
#include "game/battle/animation/gen2_anim_player.h"
#include "game/battle/screen/show/battle_picture.h"
#include "game/core/result.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/move_data.h"
#include "workbench/command.h"
#include "workbench/film.h"

namespace tavrel::workbench {

namespace {

BattleView facing_each_other(const GameData& data, int player, int enemy) {
    BattleView view;
    // The first pair names its type, so that the second can be given in bare braces.
    for (const auto& [side, species] : {std::pair(Side::PLAYER, player), {Side::ENEMY, enemy}}) {
        BattleView::Battler& battler = view.battlers[side];
        battler.species = species;
        battler.panel = {data.creatures().species(species).name, 12, "", "♀", 30, 34, false};
        battler.panel_visible = true;
    }
    view.exp_pixels = 40;
    return view;
}

// Everything the animation may have changed has to be copied again for each frame, since the view
// holds values of its own.
void take_over(BattleView& view, const BattleAnimPlayer& player) {
    const Gen2BattleAnimBackground& screen = player.scene.background;
    view.map = screen.map;
    view.scroll_x = screen.scrolled_lines(Gen2BattleAnimBackground::SCX);
    view.scroll_y = screen.scrolled_lines(Gen2BattleAnimBackground::SCY);
    view.bg_palette_maps = screen.bg_palette_maps;
    view.ob_palette_maps = screen.ob_palette_maps;
    view.sprites = player.sprites();
    view.tiles = player.tiles();
}

// Names are compared without regard to case, and the first match wins. Other text is read as a
// number, which may lie beyond move_count(): that is how the battle's own animations are reached.
int move_called(const GameData& data, std::string_view name) {
    for (int move = 1; move <= data.moves().move_count(); ++move) {
        if (lower_case(data.moves().move(move).name) == lower_case(name)) {
            return move;
        }
    }
    return static_cast<int>(number_of_text(name, 0));
}

Record animation(const Call& call) {
    Games games(call);
    const std::shared_ptr<GameData> data = games.any();
    const auto option = [&call](std::string_view name, int usual) {
        return call.number(name, usual, 1000);
    };
    const int move = move_called(*data, call.arguments[0]), parameter = option("--param", 0);
    const bool enemy_turn = option("--enemy", 0) != 0;
    const auto first = Gen1BattleAnimTables::of(*data);
    const auto second = BattleAnimTables::of(*data);
    std::unique_ptr<BattleAnimPlayer> player;
    if (first) {
        // These tables count from 0 and the others from 1, so move 1 is passed here as 0 and below
        // as 1.
        player = Gen1BattleAnimPlayer::create(*first, {move - 1, enemy_turn, parameter});
    } else if (second) {
        player = Gen2BattleAnimPlayer::create(*second, {move, enemy_turn, parameter});
    }
    if (!player) {
        return Result::refusal("There is no such animation.").to_record();
    }
    // Has to wait for the check above, as there may be no player, and has to come before the first
    // advance_frame().
    player->scene.background.map = BattleTileMap::with_battlers(first.has_value());
    Gen2BattlePicture picture(*data);
    BattleView view = facing_each_other(*data, option("--species", 1), option("--foe", 4));
    Film film(call, 4);
    while (player->advance_frame() && !film.full()) {
        film.frame([&] {
            take_over(view, *player);
            ScreenHost host;
            host.begin({ScreenHost::WIDTH, ScreenHost::HEIGHT}, false);
            picture.show(view, host);
            return flatten(host.frame());
        });
    }
    return film.write(call.arguments[1]);
}

const Registered ANIMATION{
    {"animation", "MOVE OUT.png",
     "Films the animation of a move, or one of the battle's own by its number.",
     filming({{"--game GAME", "on that cartridge"},
              {"--species 25", "who makes the move"},
              {"--foe 4", "who stands opposite"},
              {"--enemy 1", "the foe makes it"},
              {"--param 1", "which of its forms, where it has some"}}),
     animation}};

} // namespace

} // namespace tavrel::workbench
