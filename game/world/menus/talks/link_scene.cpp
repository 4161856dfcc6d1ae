/*
 * Shows the cable club's full-page screens and moves from one to the next by timed holds. Each
 * page is drawn into one picture, which layers() returns until the next page replaces it; the
 * callbacks given to hold() carry the sequence on to a trade, the versus page, the result or the
 * end of the menu. The two generations share the drawing and differ in their sequences, and
 * open_link_scene() picks between them.
 */
#include "game/world/menus/talks/link_scene.h"

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/render/menu/menu_page.h"
#include "game/render/picture/pic_image.h"
#include "game/render/world/battle_transition.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/overworld/overworld.h"
#include "game/world/script/battle_request.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

Gen2LinkPage::Fighter fighter(const std::string& name, const std::vector<Gen2SaveMon>& party) {
    Gen2LinkPage::Fighter fighter{name, {}};
    for (const Gen2SaveMon& mon : party) {
        fighter.balls.push_back(Gen2LinkPage::ball_of(mon));
    }
    // A short party is filled up to a full row of balls: with a MAX_PARTY of 6, two creatures give
    // two balls and four BALL_EMPTY.
    fighter.balls.resize(Gen2SaveData::MAX_PARTY, Gen2LinkPage::BALL_EMPTY);
    return fighter;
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
    if (button == Button::A || button == Button::B) {
        menu().leave();
    }
    return true;
}

void LinkScene::show_versus(const std::vector<Gen2SaveMon>& own,
                            const std::vector<Gen2SaveMon>& enemies, std::string_view result) {
    // Either side may be missing: no save leaves the player's name empty, and no peer the
    // partner's. The parties come from the caller, since after a battle they may differ from those
    // stored.
    const Gen2SaveData* save = menu().game().save;
    const auto& partner = menu().world().state->link_transport.peer;
    show(page_->versus(fighter(save ? std::string(save->player_name) : "", own),
                       fighter(partner ? partner->name : std::string(), enemies), result));
}

// Without a save or a peer that side's party is empty, and its row is BALL_EMPTY throughout.
void LinkScene::show_versus() {
    const Gen2SaveData* save = menu().game().save;
    const auto& partner = menu().world().state->link_transport.peer;
    show_versus(save ? save->party : std::vector<Gen2SaveMon>(),
                partner ? partner->party : std::vector<Gen2SaveMon>());
}

void LinkScene::show_record() {
    const Gen2SaveData* save = menu().game().save;
    show(page_->record(save ? save->link_record : LinkRecord(), save ? save->player_name : "",
                       save != nullptr));
}

// The first generation

namespace {

using namespace Gen1Layout;

class Gen1LinkScene : public LinkScene {
public:
    using LinkScene::LinkScene;

    void trade(LinkTrade::ShowTrade show) override {
        // The trade part keeps a reference to this scene's page, so the scene has to stay open for
        // as long as the trade does.
        connect([this, show = std::move(show)] { open_gen1_trade(menu(), page(), show); });
    }

    void announce_battle() override {
        connect([this] {
            show(page().trade({.blank = true}));
            menu().hold(CABLE_CLUB_CLOSE_FRAMES, [this] {
                show_versus();
                menu().hold(VERSUS_FRAMES, [this] {
                    // From here advance_frame() takes over: it does nothing until the transition
                    // exists.
                    transition_.emplace(Gen2BattleTransition::first_generation({}));
                });
            });
        });
    }

    void announce_result(const std::vector<Gen2SaveMon>& own,
                         const std::vector<Gen2SaveMon>& enemies, BattleOutcome outcome) override {
        show_versus(own, enemies,
                    page().cartridge_text(outcome == BattleOutcome::WON    ? "win"
                                          : outcome == BattleOutcome::LOST ? "lose"
                                                                           : "draw"));
        menu().hold(VERSUS_RESULT_FRAMES, [this] { menu().leave(); });
    }

    // Once the transition runs, presses are swallowed, as A or B would otherwise leave the menu in
    // the middle of it.
    bool press(Button button) override { return transition_ || LinkScene::press(button); }

    /// The page gives way to the battle as a map does.
    void advance_frame() override {
        if (!transition_) {
            return;
        }
        // Step, draw, then test: the last state of the wipe is shown before the menu is left.
        transition_->advance_frame();
        const ByteView square = menu().data().pictures().tile_indices("battle_transition");
        BattleWipe wipe = transition_->wipe();
        // wipe is a local copy made anew in each frame, so the tile has to be put in again.
        wipe.tile.assign(square.begin(), square.end());
        show(Gen2LinkPage::transition(wipe));
        if (transition_->finished()) {
            menu().leave();
        }
    }

private:
    void connect(std::function<void()> connected) {
        show(page().please_wait(false));
        menu().hold(CABLE_CLUB_EXCHANGE_FRAMES, std::move(connected));
    }

    std::optional<Gen2BattleTransition> transition_;
};

// The second

class Gen2LinkScene : public LinkScene {
public:
    using LinkScene::LinkScene;

    void trade(LinkTrade::ShowTrade show) override {
        connect([this, show = std::move(show)] { open_gen2_trade(menu(), page(), show); });
    }

    void announce_battle() override {
        connect([this] {
            show_versus();
            menu().hold(VERSUS_FRAMES, [this] { menu().leave(); });
        });
    }

    void announce_result(const std::vector<Gen2SaveMon>& own,
                         const std::vector<Gen2SaveMon>& enemies, BattleOutcome outcome) override {
        show_versus(own, enemies);
        // The parties are captured by value: the parameters are references to the caller's lists,
        // which may be gone when the hold ends.
        menu().hold(VERSUS_FRAMES, [this, own, enemies, outcome] {
            show_versus(own, enemies,
                        outcome == BattleOutcome::WON    ? Gen2LinkPage::YOU_WIN
                        : outcome == BattleOutcome::LOST ? Gen2LinkPage::YOU_LOSE
                                                         : Gen2LinkPage::DRAW);
            // The record has no hold of its own; A or B ends it through press().
            menu().hold(VERSUS_RESULT_FRAMES, [this] { show_record(); });
        });
    }

private:
    /// Waits for the partner. The screen ends if nobody is there.
    void connect(std::function<void()> connected) {
        constexpr int CONNECT_FRAMES = 160, BOX_FRAMES = 5, SILENCE = 0;
        show(page().please_wait(false));
        menu().hold(CONNECT_FRAMES, [this, connected = std::move(connected)] {
            // Looked at once, after the full 160 frames. With a partner there, the callback runs 5
            // frames later, 165 after the start.
            if (!menu().world().state->link_transport.connected()) {
                menu().leave();
                return;
            }
            menu().game().services.sound.play(menu().data().sounds().music(SILENCE));
            show(page().please_wait());
            menu().hold(BOX_FRAMES, connected);
        });
    }
};

} // namespace

LinkScene& open_link_scene(MenuScreen& menu, std::unique_ptr<Gen2LinkPage> page) {
    // Whatever is not the first generation gets the second's scene.
    if (menu.data().generation() == RomRegistry::GEN1) {
        return menu.open<Gen1LinkScene>(std::move(page));
    }
    return menu.open<Gen2LinkScene>(std::move(page));
}

} // namespace tavrel
