#include "game/world/screen/world_screen.h"

#include <utility>

#include "game/input/input_gate.h"
#include "game/world/screen/map_view.h"
#include "game/world/screen/player_buttons.h"
#include "game/world/screen/player_menus.h"
#include "game/world/screen/world_frame.h"
#include "services/game_runtime.h"

namespace tavrel {

Gen2WorldScreen::Gen2WorldScreen(std::unique_ptr<WorldStage> stage)
    : HandheldScreen(stage->services.options), stage_(std::move(stage)) {
    enter_world(*stage_);
    stage_->services.input.set_repeat_gate(this, {},
                                           stage_->world.gen1
                                               ? InputGate::GEN1_REPEAT_DELAY_FRAMES
                                               : InputGate::REPEAT_DELAY_FRAMES);
    if (Gen2GameRuntime* session = stage_->services.session) {
        session->set_second_screen_world(&stage_->data, stage_->api.get(), stage_->save());
    }
}

Gen2WorldScreen::~Gen2WorldScreen() {
    stage_->services.input.clear_repeat_gate(this);
    if (Gen2GameRuntime* session = stage_->services.session) {
        session->set_second_screen_world(nullptr, nullptr, nullptr);
    }
}

void Gen2WorldScreen::advance_frame() {
    host().advance_frame();
    advance_world_frame(*stage_);
}

bool Gen2WorldScreen::handle_button(Button button) {
    return press_button(*stage_, button);
}

void Gen2WorldScreen::release_button(Button button) {
    tavrel::release_button(*stage_, button);
}

bool Gen2WorldScreen::claim_soft_reset() {
    return ask_before_reset(*stage_);
}

void Gen2WorldScreen::show(Gen2Screen& host) {
    show_world(*stage_, host);
    stage_->overlays.show(host);
}

} // namespace tavrel
