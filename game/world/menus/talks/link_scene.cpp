#include "game/world/menus/talks/link_scene.h"

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/overworld.h"
#include "game/world/script/battle_request.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

constexpr int CONNECT_FRAMES = 160, BOX_FRAMES = 5;
constexpr int SILENCE = 0;

Gen2LinkPage::Fighter fighter(const std::string& name, const std::vector<Gen2SaveMon>& party) {
    Gen2LinkPage::Fighter fighter{name, {}};
    for (const Gen2SaveMon& mon : party) {
        fighter.balls.push_back(Gen2LinkPage::ball_of(mon));
    }
    fighter.balls.resize(Gen2SaveData::MAX_PARTY, Gen2LinkPage::BALL_EMPTY);
    return fighter;
}

struct Verdict {
    std::string_view name, text; ///< in the cartridge's words, and in the second generation's
};
Verdict verdict_of(BattleOutcome outcome) {
    switch (outcome) {
        case BattleOutcome::WON:
            return {"win", Gen2LinkPage::YOU_WIN};
        case BattleOutcome::LOST:
            return {"lose", Gen2LinkPage::YOU_LOSE};
        default:
            return {"draw", Gen2LinkPage::DRAW};
    }
}

} // namespace

void LinkScene::show(const PixelBuffer& page) {
    picture_ = share(Gen2PicImage::from_indices(page, Gen2MenuPage::ink()));
    menu().redraw();
}

std::vector<Layer> LinkScene::layers(const MenuOver& /*over*/) const {
    return {{picture_}};
}

bool LinkScene::press(Button button) {
    if (!transition_ && (button == Button::A || button == Button::B)) {
        menu().leave();
    }
    return true;
}

void LinkScene::connect(std::function<void()> connected) {
    show(page_->please_wait(false));
    if (menu().gen1()) {
        menu().hold(Gen1Layout::CABLE_CLUB_EXCHANGE_FRAMES, std::move(connected));
        return;
    }
    menu().hold(CONNECT_FRAMES, [this, connected = std::move(connected)] {
        if (!menu().world().state->link_transport.connected()) {
            menu().leave();
            return;
        }
        menu().game().services.sound.play(menu().data().sounds().music(SILENCE));
        show(page_->please_wait());
        menu().hold(BOX_FRAMES, connected);
    });
}

void LinkScene::trade(LinkTrade::ShowTrade show) {
    connect([this, show = std::move(show)] { menu().open<LinkTrade>(*page_, show); });
}

void LinkScene::show_versus(const std::vector<Gen2SaveMon>& enemies, std::string_view result) {
    const Gen2SaveData* save = menu().game().save;
    const auto& partner = menu().world().state->link_transport.peer;
    show(page_->versus(save ? fighter(save->player_name, save->party) : fighter({}, {}),
                       fighter(partner ? partner->name : std::string(), enemies), result));
}

void LinkScene::announce_battle() {
    connect([this] {
        const auto versus = [this] {
            const auto& partner = menu().world().state->link_transport.peer;
            show_versus(partner ? partner->party : std::vector<Gen2SaveMon>());
            menu().hold(Gen1Layout::VERSUS_FRAMES, [this] {
                if (menu().gen1()) {
                    transition_.emplace(Gen2BattleTransition::gen1({}));
                } else {
                    menu().leave();
                }
            });
        };
        if (!menu().gen1()) {
            versus();
            return;
        }
        show(page_->trade({.blank = true}));
        menu().hold(Gen1Layout::CABLE_CLUB_CLOSE_FRAMES, versus);
    });
}

/// In the first generation the page gives way to the battle as a map does.
void LinkScene::advance_frame() {
    if (!transition_) {
        return;
    }
    transition_->advance_frame();
    const ByteView square = menu().data().pictures().tile_indices("battle_transition");
    BattleWipe wipe = transition_->wipe();
    wipe.tile.assign(square.begin(), square.end());
    show(Gen2LinkPage::transition(wipe));
    if (transition_->finished()) {
        menu().leave();
    }
}

void LinkScene::announce_result(const std::vector<Gen2SaveMon>& enemies, BattleOutcome outcome) {
    const Verdict verdict = verdict_of(outcome);
    if (menu().gen1()) {
        show_versus(enemies, page_->cartridge_text(verdict.name));
        menu().hold(Gen1Layout::VERSUS_RESULT_FRAMES, [this] { menu().leave(); });
        return;
    }
    show_versus(enemies);
    menu().hold(Gen1Layout::VERSUS_FRAMES, [this, enemies, text = verdict.text] {
        show_versus(enemies, text);
        menu().hold(Gen1Layout::VERSUS_RESULT_FRAMES, [this] { show_record(); });
    });
}

void LinkScene::show_record() {
    const Gen2SaveData* save = menu().game().save;
    show(page_->record(save ? save->link_record : LinkRecord(), save ? save->player_name : "",
                       save != nullptr));
}

} // namespace tavrel
