/*
 * Gathers what the stats pages tell of a creature and runs those pages over a list of creatures.
 * Choosing a member rebuilds the page data, starts its picture or cry, and then turns to the page
 * that was open, so that paging through members keeps the page. Pages count from 1: the game's own
 * come first and those of mods follow. A cry or the sound of an egg sets a greeting, and button
 * presses are swallowed until it is over. The view lowers the music when it is made and releases
 * it when it is destroyed.
 */
#include "game/world/menus/party/stats_view.h"

#include <algorithm>

#include "game/core/mod_hooks.h"
#include "game/core/mods/mod_menus.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/sound_data.h"
#include "game/growth/battle_mon.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/render/battle/bars.h"
#include "game/render/picture/front_picture.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_screen.h"
#include "game/world/menus/party/party_menu_habits.h"
#include "game/world/menus/party/stats_of_mods.h"
#include "game/world/rules/creatures/caught_data.h"

namespace tavrel {
namespace {

/// How far it has come on its way to the next level.
void add_experience(StatsPageMon& page, const Gen2SaveMon& mon, int growth_rate,
                    const Gen2Rules& rules) {
    page.exp = mon.exp;
    page.next_level = std::min(mon.level + 1, Gen2Experience::MAX_LEVEL);
    // At the highest level there is nothing left to gain, so the bar is full and exp_to_next keeps
    // its initial value. Asking for the next level's total is skipped.
    if (mon.level >= Gen2Experience::MAX_LEVEL) {
        page.exp_pixels = EXP_BAR_PIXELS;
        return;
    }
    const int next = Gen2Experience::total_exp_at(growth_rate, page.next_level, rules);
    // Experience that already exceeds the next level's total gives 0 here, not a negative number.
    page.exp_to_next = std::max(next - mon.exp, 0);
    page.exp_pixels = exp_bar_pixels(growth_rate, mon.level, mon.exp, rules);
}

} // namespace

StatsPageMon stats_of(const GameData& data, const Gen2Rules& rules, const Gen2SaveMon& mon) {
    const Species& species = data.creatures().species(mon.species);
    StatsPageMon page;
    page.egg = mon.is_egg;
    page.species = mon.species;
    page.glyvane_form = glyvane_form(mon.species, mon.dvs);
    page.shiny = Gen2Stats::is_shiny(mon.dvs);
    page.dex_number = mon.species;
    page.species_name = species.name;
    page.nickname = display_name(mon, data);
    page.level = mon.level;
    page.gender = BattleMon::gender_glyph(BattleMon::gender_for(data, mon.species, mon.dvs));
    page.hp = mon.hp;
    page.max_hp = max_hp(mon, data);
    // HP is looked at before the status, so a fainted creature that still has a status reads FNT.
    page.status = mon.hp <= 0       ? "FNT"
                  : mon.status == 0 ? "OK"
                                    : std::string(Gen2Status::abbreviation(mon.status));
    page.vellrus = mon.vellrus;
    // The first type is taken as it is, a later one when it differs from the first. Types {5, 5}
    // thus give one name, and {5, 2} give two.
    for (const int type : species.types) {
        if (page.types.empty() || type != species.types[0]) {
            page.types.push_back(data.types().type(type).name);
        }
    }
    add_experience(page, mon, species.growth_rate, rules);
    if (mon.item > 0) {
        page.item_name = data.items().item(mon.item).name;
    }
    // Empty slots are skipped, so the page's moves stand without gaps and their index may differ
    // from the slot. PP and max PP are therefore read by slot.
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        const auto at = static_cast<std::size_t>(slot);
        if (mon.moves[at] > 0) {
            page.moves.push_back(
                {data.moves().move(mon.moves[at]).name, mon.pp[at], max_pp(mon, data, slot)});
        }
    }
    page.ot_id = mon.ot_id;
    page.ot_name = mon.original_trainer;
    // The location takes the low seven bits and the gender starts at bit 7: gender 1 and location
    // 5 give 128 + 5 = 133. A location of 128 or more would run into the gender.
    page.caught_data = mon.caught_gender << 7 | mon.caught_location;
    page.stats = stats_in_battle(mon, data);
    // The happiness field doubles as an egg's counter; show() passes the same field to move_egg().
    page.egg_steps = mon.happiness;
    return page;
}

// last_page_ is worked out from own_pages_, which must stay declared before it. With three own
// pages and two of mods it is 5. The list and the member are held by reference, so both must
// outlive the view.
StatsView::StatsView(MenuScreen& menu, const std::vector<Gen2SaveMon>& mons, int& member, Held held)
    : MenuPart(menu),
      sound_(menu.game().services.sound),
      mons_(mons),
      member_(member),
      held_(held),
      own_pages_(Gen2StatsScreenPage::own_pages(menu.data())),
      last_page_(own_pages_ + menu.game().services.mods.menus().stats_page_count()),
      only_goes_on_(PartyMenuHabits::of(menu.data()).stats_only_go_on),
      pages_(Gen2StatsScreenPage::from_data(menu.data())) {
    sound_.hold_low_volume(true);
    show(member);
}

StatsView::~StatsView() {
    sound_.hold_low_volume(false);
}

// Writes the choice through to the caller's variable. The old greeting and animation are cleared
// before the new ones start; cleared afterwards, the new greeting would be lost and buttons would
// count during the cry. turn_to() comes last because a mod's placements belong to one creature and
// need the new mon_.
void StatsView::show(int member) {
    member_ = member;
    const Gen2SaveMon& mon = mons_[static_cast<std::size_t>(member)];
    mon_ = stats_of(menu().data(), menu().host().rules, mon);
    greeting_.reset();
    animation_ = {};
    mon.is_egg ? move_egg(mon.happiness) : move(mon);
    turn_to(page_);
}

// Mod pages count from 0 behind the own ones: with three own pages, page 4 asks for mod page 0. On
// an own page the placements stay empty.
void StatsView::turn_to(int page) {
    page_ = page;
    of_mod_.clear();
    if (page > own_pages_) {
        of_mod_ = placements_of_mod(menu().game().services.mods.menus(), page - own_pages_ - 1,
                                    mons_[static_cast<std::size_t>(member_)], mon_);
    }
}

/// Whoever is well moves, and cries on the way. Without moving pictures everybody cries.
void StatsView::move(const Gen2SaveMon& mon) {
    const PictureData& pictures = menu().data().pictures();
    const int form = mon_.glyvane_form;
    const auto moves = pictures.pic_animation(mon.species, form);
    // With an animation the cry waits for its cue in advance_frame(). A creature that is fainted,
    // asleep or frozen gets no animation here and so stays silent as well.
    if (!moves) {
        cry();
    } else if (mon.hp > 0 && !Gen2Status::is_asleep(mon.status) &&
               !Gen2Status::has(mon.status, Gen2Status::FREEZE)) {
        // The strip and the animation must come from the same species and form, as layers() looks
        // up the animation's boxes in this strip.
        strip_ = Gen2PicImage::frontpic_strip(
            menu().data(), pictures.creature_pic(mon.species, form),
            pictures.species_pic_animation(mon.species, form), form == 0);
        animation_ = Gen2PicAnimation(*moves, Gen2PicAnimation::Kind::MON_MENU, form == 0);
    }
}

// The fewer cycles are left, the livelier the egg: 0 to 5 give the first animation and a sound, 6
// to 10 the second without a sound, and from 11 on it keeps still.
void StatsView::move_egg(int cycles) {
    constexpr int SOON = 6, CLOSE = 11;
    if (cycles >= CLOSE) {
        return;
    }
    const PictureData& pictures = menu().data().pictures();
    if (const auto moves = pictures.egg_pic_animation()) {
        using Kind = Gen2PicAnimation::Kind;
        strip_ = Gen2PicImage::frontpic_strip(menu().data(), pictures.egg_pic(),
                                              pictures.egg_pic_animation_cell(), true);
        animation_ = Gen2PicAnimation(*moves, cycles < SOON ? Kind::EGG1 : Kind::EGG2, true);
    }
    if (cycles < SOON) {
        menu().play(Gen2Sfx::SFX_2_BOOPS, true); // over the press that opened the page
        greeting_.emplace();
    }
}

// A creature that the save knows as the walking companion gets its own clip; without a save the
// ordinary cry is played. Either way the greeting is set anew, which makes press() wait for the
// sound.
void StatsView::cry() {
    constexpr int COMPANION_CLIP = 16;
    const SoundData& sounds = menu().data().sounds();
    const Gen2SaveData* save = menu().game().save;
    if (save && SaveBattleAdapter::is_walking_companion(menu().data(), *save,
                                                        mons_[static_cast<std::size_t>(member_)])) {
        sound_.play_zumbrel_clip(sounds.gen1_zumbrel_cry(COMPANION_CLIP));
    } else {
        sound_.play(sounds.cry(mon_.species));
    }
    greeting_.emplace();
}

// The greeting is dropped once its sound is over. While an animation runs, the menu is redrawn on
// each frame, and a cue from it sets off the cry.
void StatsView::advance_frame() {
    if (greeting_ && !menu().game().services.sound.still_waiting(*greeting_)) {
        greeting_.reset();
    }
    if (!animation_.finished()) {
        if (animation_.advance() != Gen2PicAnimation::Cue::NONE) {
            cry();
        }
        menu().redraw();
    }
}

bool StatsView::press(Button button) {
    if (greeting_ && menu().game().services.sound.still_waiting(*greeting_)) {
        return true;
    }
    greeting_.reset();
    const Point step = VellButton::vector(button);
    const int other = member_ + step.y;
    const bool on = button == Button::A || (only_goes_on_ && button == Button::B);
    // B leaves unless it goes on like A. Going on from the last page leaves too, and an egg has no
    // further pages, so there the first press closes.
    if ((button == Button::B && !on) || (on && (page_ == last_page_ || mon_.egg))) {
        menu().close(*this);
    } else if (on) {
        turn_to(page_ + 1);
    } else if (only_goes_on_) {
        return true;
    } else if (step.x != 0 && !mon_.egg) {
        // Wraps around at both ends. With three pages, left from page 1 gives (0 - 1 + 3) % 3 + 1
        // = 3, and right from page 3 gives (2 + 1 + 3) % 3 + 1 = 1. Adding last_page_ keeps the
        // remainder from going negative.
        turn_to((page_ - 1 + step.x + last_page_) % last_page_ + 1);
    } else if (step.y != 0 && other >= 0 && other < std::ssize(mons_)) {
        // Members do not wrap: up on the first and down on the last change nothing.
        show(other);
    }
    return true;
}

std::vector<Layer> StatsView::layers(const MenuOver& /*over*/) const {
    if (!pages_) {
        return {};
    }
    // The picture gets a pointer to this buffer, so it needs a name and has to live until
    // picture() has returned. It is empty once the animation is over.
    const PixelBuffer moving = animation_.finished()
                                   ? PixelBuffer()
                                   : Gen2PicImage::animation_box_indices(animation_.box(), strip_);
    return {{share(pages_->picture({.mon = mon_,
                                    .page = page_,
                                    .pages = last_page_,
                                    .placements = of_mod_,
                                    .animation = &moving}))}};
}

} // namespace tavrel
