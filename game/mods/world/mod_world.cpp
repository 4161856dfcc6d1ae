/*
 * Takes requests of mods at any time and carries them out when the map is at rest. The request
 * methods check what they can without a world and put the rest in queues. Once a frame, advance()
 * empties them in a fixed order: hidden items, gifts, world requests and then a notice. Between
 * enter() and leave() it works on a stage that belongs to somebody else. It also tells listeners
 * when the player's progress has changed.
 */
#include "game/mods/world/mod_world.h"

#include <algorithm>
#include <utility>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/import/text/gen2_text.h"
#include "game/mods/world/mod_progress.h"
#include "game/render/page/services/sign_page.h"
#include "game/world/hosts/party_requests.h"
#include "game/world/overworld/encounters/encounters.h"
#include "game/world/overworld/ground/hidden_items.h"
#include "game/world/screen/map/gates.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

constexpr int MAX_LEVEL = Gen2Experience::MAX_LEVEL;

struct NoticeSound {
    const char* name;
    int effect;
};
// -1 stands for silence: spend_notice() plays only effects from 0 on.
constexpr NoticeSound NOTICE_SOUNDS[] = {
    {"item", 1}, {"key_item", 145}, {"get_badge", 156}, {"transaction", 34}, {"none", -1},
};

// Measures the encoded text and not the bytes of the string, because the limit is a number of
// cells on the sign. A line break would need a second row, so it is refused.
bool fits_notice(const std::string& line) {
    return line.find('\n') == std::string::npos &&
           Gen2Text::encoded_length(line) <= Gen2SignPage::NOTICE_CELLS;
}

} // namespace

void ModWorld::enter(WorldStage& stage) {
    // The empty deleter means that this pointer does not own the stage. The stage has to outlive
    // it, until leave() lets go.
    stage_ = std::shared_ptr<WorldStage>(&stage, [](WorldStage*) {});
}

void ModWorld::leave() {
    stage_.reset();
    // With nothing remembered, the next game's progress is told at its first refresh, if it is not
    // empty. Queued requests stay until forget_requests().
    last_progress_.clear();
}

// False without a stage, so the spending methods that ask it first leave their queues alone.
bool ModWorld::idle() const {
    return stage_ && map_at_rest(*stage_);
}

// Needs a stage, so it may run only between enter() and leave(). Each spending method asks idle()
// anew, because the one before may have put something on the screen.
void ModWorld::advance() {
    if (stage_->pass.now) {
        refresh_progress();
    }
    spend_hidden_items();
    spend_gifts();
    spend_world_requests();
    spend_notice();
}

void ModWorld::refresh_progress() {
    if (!progress_changed.has_listeners()) {
        return;
    }
    Record now = Gen2ModProgress::of(&stage_->world, stage_->save());
    if (now != last_progress_) {
        // Remembered before the listeners run, so a refresh from within one would compare with the
        // new values.
        last_progress_ = now;
        progress_changed(std::move(now));
    }
}

void ModWorld::request_hidden_item(Cell cell) {
    // Without a stage nobody can tell whether the item was taken, so the cell is queued and
    // settled later. A full queue or a cell already waiting ignores the request.
    const auto taken = [&](const HiddenItemPlace& item) { return item.cell == cell && item.taken; };
    if (hidden_items_.size() < MAX_REQUESTS &&
        std::ranges::find(hidden_items_, cell) == hidden_items_.end() &&
        !(stage_ && std::ranges::any_of(hidden_items(stage_->world), taken))) {
        hidden_items_.push_back(cell);
    }
}

void ModWorld::request_item_gift(const std::string& mod, int item, int quantity) {
    if (item > 0 && quantity > 0 && gifts_.size() < MAX_REQUESTS) {
        gifts_.push_back({mod, item, quantity});
    }
}

Result ModWorld::request_notice(const std::string& mod, const Record& notice) {
    const std::string title = trimmed(text_of(notice, "title")),
                      line = trimmed(text_of(notice, "line")),
                      sound = text_of(notice, "sound", "item");
    // One of the two texts may be empty, but not both. The checks stop at the first failure, and
    // the desk hears of it under the mod's name.
    if (title.empty() && line.empty()) {
        return desk_.refuse(mod, Result::failure("empty_notice", mod));
    }
    for (const std::string& text : {title, line}) {
        if (!fits_notice(text)) {
            return desk_.refuse(mod, Result::failure("notice_line_too_long", mod + ": " + text));
        }
    }
    const auto* const known = std::ranges::find_if(
        NOTICE_SOUNDS, [&](const NoticeSound& row) { return sound == row.name; });
    if (known == std::end(NOTICE_SOUNDS)) {
        return desk_.refuse(mod, Result::failure("unknown_notice_sound", mod + ": " + sound));
    }
    if (has(notice, "icon") && !value_of(notice, "icon").is_object()) {
        return desk_.refuse(mod, Result::failure("invalid_notice_icon", mod));
    }
    if (notices_.size() >= MAX_NOTICES) {
        return desk_.refuse(mod, Result::failure("notice_queue_full", mod));
    }
    notices_.push_back({title, line, known->effect, record_of(notice, "icon")});
    return {};
}

Result ModWorld::add_request(WorldRequest request) {
    // One limit for roamers, gifts and balls together, since they share this queue.
    if (requests_.size() >= MAX_REQUESTS) {
        return Result::failure("request_queue_full", request.mod);
    }
    requests_.push_back(std::move(request));
    return {};
}

Result ModWorld::request_roamer(const std::string& mod, int slot, int species, int level) {
    // Only ranges are checked here. The world may still refuse when the request is carried out,
    // and the desk is then told.
    if (slot < 0 || slot >= ROAM_SLOTS || species <= 0 || level < 1 || level > MAX_LEVEL) {
        return Result::failure("invalid_roamer", mod);
    }
    return add_request({WorldRequest::Kind::ROAMER, mod, slot, species, level});
}

Result ModWorld::request_mirelk_gift(const std::string& mod, int species, int level,
                                     const std::string& tag) {
    if (species <= 0 || level < 1 || level > MAX_LEVEL || tag.size() > MAX_TEXT) {
        return Result::failure("invalid_mirelk_gift");
    }
    return add_request({WorldRequest::Kind::MIRELK_GIFT, mod, 0, species, level, tag});
}

void ModWorld::request_bc_ball(const std::string& mod) {
    add_request({WorldRequest::Kind::BC_BALL, mod});
}

void ModWorld::forget_requests() {
    hidden_items_.clear();
    gifts_.clear();
    notices_.clear();
    requests_.clear();
}

void ModWorld::spend_hidden_items() {
    // Asks idle() in each round. If showing a result keeps the map busy, the remaining cells wait
    // for a later frame; one without a result is dropped and the next is tried.
    while (!hidden_items_.empty() && idle()) {
        const Cell cell = hidden_items_.front();
        hidden_items_.pop_front();
        if (const ScriptResults results = take_hidden_item(stage_->world, cell); !results.empty()) {
            hide_place_sign(*stage_);
            show_script_results(*stage_, results);
        }
    }
}

void ModWorld::spend_gifts() {
    while (!gifts_.empty() && idle()) {
        const Gift gift = gifts_.front();
        gifts_.pop_front();
        const ScriptResults results = give_item_gift(stage_->world, gift.item, gift.quantity);
        // No result means that this game does not know the item, so the mod is advised and the
        // next gift follows at once.
        if (results.empty()) {
            desk_.advise(gift.mod, "a gift: " + stage_->data.id() + " has no item " +
                                       std::to_string(gift.item));
        } else {
            hide_place_sign(*stage_);
            show_script_results(*stage_, results);
        }
    }
}

void ModWorld::spend_world_requests() {
    if (requests_.empty() || !idle()) {
        return;
    }
    // The queue is emptied before the loop, so a request that a listener makes meanwhile waits for
    // the next call and cannot disturb the iteration. Unlike gifts, all of these are handled in
    // one go.
    for (const WorldRequest& request : std::exchange(requests_, {})) {
        std::string refusal, detail;
        switch (request.kind) {
            case WorldRequest::Kind::MIRELK_GIFT:
                // Sets no refusal, because give_mirelk() publishes success and failure itself.
                give_mirelk(request.species, request.level, request.tag, request.mod);
                break;
            case WorldRequest::Kind::BC_BALL:
                refusal = offer_bc_ball(stage_->world);
                detail = "bc_ball";
                break;
            case WorldRequest::Kind::ROAMER:
                refusal = place_roamer(stage_->world, request.slot, request.species, request.level,
                                       stage_->encounter_random);
                detail = std::to_string(request.slot);
                break;
        }
        if (!refusal.empty()) {
            desk_.refuse(request.mod, Result::failure(refusal, detail));
        }
    }
}

Record ModWorld::give_mirelk(int species, int level, const std::string& tag,
                             const std::string& mod) {
    Record told;
    // A species without a name is one that this game does not have. That could not be checked when
    // the request was made, without the game's data.
    if (stage_->data.creatures().species(species).name.empty() || level < 1 || level > MAX_LEVEL) {
        told = Result::failure("invalid_mirelk_gift").to_record();
    } else {
        const PartyAnswer given = tavrel::give_mirelk(host_of(*stage_), species, level);
        told = given.to_record();
        if (given) {
            // A box number below 0 means the party. With 3, the answer says "box" as destination
            // and 3 as box.
            const int box = given.change.place.box;
            told["newly_caught"] = given.newly_caught;
            told["destination"] = box < 0 ? "party" : "box";
            if (box >= 0) {
                told["box"] = box;
            }
        }
        refresh_party(*stage_);
    }
    // Added to failures too, so that a mod can match any answer to its request by tag and id.
    told["type"] = "mirelk_gift";
    told["species"] = species;
    told["level"] = level;
    told["tag"] = tag;
    told["id"] = mod;
    channels_.publish(ModEvents::Channel::WORLD, told);
    return told;
}

void ModWorld::spend_notice() {
    // At most one notice is shown per call, and not while a sign is still up.
    if (notices_.empty() || stage_->windows.sign_passes > 0 || !idle()) {
        return;
    }
    const Notice notice = std::move(notices_.front());
    notices_.pop_front();
    // The sound belongs to the sign, so it is played only if the notice was really shown.
    if (show_notice(*stage_, notice.title, notice.line, notice.icon) && notice.effect >= 0) {
        play_effect(*stage_, notice.effect);
    }
}

} // namespace tavrel
