/*
 * Links a battle with the mods that listen to it. told_to_mods() publishes an event and takes back
 * what they changed, tell_mods_of_catch() only announces, and BattleNotes describes the screen in
 * a snapshot, asks for notes and paints them over the picture. The count `events_told` in the core
 * joins the first and the last: told_to_mods() raises it, and draw() asks for notes again when it
 * has moved.
 */
#include "game/battle/screen/battle_mods.h"

#include "game/battle/moves/move_habits.h"
#include "game/battle/rules/battle_hooks.h"
#include "game/battle/screen/event_limits.h"
#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_events.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/types.h"
#include "game/render/battle/battle_boxes.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr auto BATTLE = ModEvents::Channel::BATTLE;
// Sent along in the snapshot, so that mods can compare the effectiveness of each move row with it.
constexpr int NEUTRAL = Gen2Layout::MATCHUP_EFFECTIVE;

} // namespace

// The event is counted even if nobody listens, because BattleNotes relies on the count. An event
// whose record comes back unchanged is returned as it was; otherwise a copy from before the
// changes goes to keep_within() together with the changed one.
BattleEvent told_to_mods(BattleCore& core, BattleEvent event) {
    ++core.events_told;
    ModEvents& mods = core.services.mods.events();
    if (!mods.is_heard(BATTLE)) {
        return event;
    }
    const Record told = event.to_record();
    const Record changed = mods.publish(BATTLE, told);
    if (changed != told) {
        const BattleEvent own = event;
        event.take_changes(changed);
        keep_within(core, own, event);
    }
    return event;
}

// Level and DVs are read from the battle's current enemy, so this has to run while the caught one
// still stands there. The species comes from the throw. What mods return is ignored.
void tell_mods_of_catch(const BattleCore& core, int ball, const BattleHost::Throw& thrown) {
    ModEvents& mods = core.services.mods.events();
    if (!mods.is_heard(BATTLE)) {
        return;
    }
    const BattleMon& caught = core.battle.enemy();
    const int dvs = caught.persistent_dvs();
    mods.publish(BATTLE, {{"type", "caught"},
                          {"species", thrown.species},
                          {"level", caught.level},
                          {"dvs", dvs},
                          {"shiny", Gen2Stats::is_shiny(dvs)},
                          {"ball", ball},
                          {"method", core.order.method},
                          {"map_group", core.order.map.group},
                          {"map_number", core.order.map.number},
                          {"battle_type", core.battle.battle_type},
                          {"destination", thrown.boxed ? "box" : "party"},
                          {"box_full", thrown.box_full},
                          {"tutorial", core.order.tutorial},
                          {"contest", thrown.contest}});
}

// Species and levels are taken from the stage, and stages, types and weather from `told`, not from
// the battle itself, which may be further on. The effectiveness of the moves is worked out from
// those told types as well.
Record BattleNotes::snapshot() const {
    const Battle& battle = core_.battle;
    const BattleView& view = core_.stage.view;
    const AnnotationState& state = core_.told;
    List rows;
    for (const BattleMenus::MoveRow& row : menus_.move_rows()) {
        const Move& move = core_.data.moves().move(row.move);
        rows.push_back(
            Record{{"slot", row.slot},
                   {"move", row.move},
                   {"name", row.name},
                   {"type", row.type},
                   {"pp", row.pp},
                   {"max_pp", row.max_pp},
                   {"disabled", row.disabled},
                   {"effectiveness", battle.hooks.effects.applied_effectiveness(
                                         core_.data.types().type_effectiveness(
                                             row.type, state.enemy_types, state.enemy_identified),
                                         move, core_.battle.move_habits.old_steps)}});
    }
    const Record stages = state.to_record();
    const Gen2MenuBox moves = Gen2BattleBoxes::moves();
    // A panel that the stage hides counts as not shown even if the view has it visible. With the
    // enemy's hidden, "hud_visible" is false while "player_hud_visible" may still be true.
    const bool enemy_shown = view.battlers[Side::ENEMY].panel_visible &&
                             core_.stage.hidden_panel != Side::ENEMY,
               player_shown = view.battlers[Side::PLAYER].panel_visible &&
                              core_.stage.hidden_panel != Side::PLAYER;
    return {{"ready", true},
            {"generation", core_.data.generation()},
            {"player_species", view.battlers[Side::PLAYER].species},
            {"enemy_species", view.battlers[Side::ENEMY].species},
            {"player_level", view.battlers[Side::PLAYER].panel.level},
            {"enemy_level", view.battlers[Side::ENEMY].panel.level},
            {"player_stages", value_of(stages, "player_stages")},
            {"enemy_stages", value_of(stages, "enemy_stages")},
            {"enemy_types", value_of(stages, "enemy_types")},
            {"enemy_identified", state.enemy_identified},
            {"enemy_seen_before", core_.enemy_seen_before},
            {"weather", value_of(stages, "weather")},
            {"weather_turns", state.weather_turns},
            {"hud_visible", enemy_shown && player_shown},
            {"enemy_hud_visible", enemy_shown},
            {"player_hud_visible", player_shown},
            {"menu_stage", menus_.stage_name()},
            {"menu_position", core_.cursors.menu + 1},
            {"move_cursor", core_.cursors.move},
            {"move_rows", rows},
            {"move_rows_at", List{moves.item_position(0).x, moves.item_position(0).y}},
            {"move_rows_step", List{moves.item_position(1).x - moves.item_position(0).x,
                                    moves.item_position(1).y - moves.item_position(0).y}},
            {"move_rows_right", moves.right - 1},
            {"neutral", NEUTRAL}};
}

void BattleNotes::draw(ScreenHost& host) {
    if (!core_.battle.hooks.annotates_battles()) {
        return;
    }
    Record now = snapshot();
    // The exchange stands first so that the count is brought up to date whichever half decides.
    // With 4 remembered and 5 told, mods are asked; in the next frame 5 equals 5, and only a
    // different snapshot makes them asked again.
    if (std::exchange(events_told_, core_.events_told) != core_.events_told || now != asked_) {
        std::vector<BattleNote> notes = core_.battle.hooks.battle_info_placements(now);
        asked_ = std::move(now);
        // The pictures are made anew only for different notes. Without a font there is no text
        // picture, but the field is still made.
        if (notes != notes_) {
            notes_ = std::move(notes);
            const auto font = Gen2Font::from_data(&core_.data);
            text_ =
                font ? share(Gen2PicImage::from_indices(Gen2BattleAnnotations::draw(*font, notes_),
                                                        {WHITE, WHITE, BLACK, BLACK}, true))
                     : nullptr;
            field_ = share(Gen2PicImage::from_indices(Gen2BattleAnnotations::draw_field(notes_),
                                                      {WHITE, WHITE, WHITE, WHITE}, true));
        }
    }
    // The field goes first, so that the text lies on top of it. Only the field gets the
    // interface's opacity.
    if (!notes_.empty()) {
        host.display({.picture = field_, .opacity = core_.interface_opacity});
        host.display({text_});
    }
}

} // namespace tavrel
