/*
 * Shows a map on which the player steps through the places he has visited and picks one to fly to.
 * The request's visited numbers become a list of places, which the screen owns and walks with a
 * cursor, drawing the map anew at every move. Its one signal carries the choice out, and the
 * listener closes the slot before it starts the flight. The stage is held by reference and has to
 * outlive the screen.
 */
#include "game/world/screen/fly_map.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "game/core/gen2_sfx.h"
#include "game/core/signal.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/service_data.h"
#include "game/options/options.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/sign_page.h"
#include "game/render/page/town_map_page.h"
#include "game/world/overworld/escapes.h"
#include "game/world/overworld/field_moves.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/party_summary.h"
#include "game/world/screen/map_view.h"
#include "game/world/screen/used_field_moves.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

/// A place to land, with its mark on the map.
struct Destination {
    int spawn = 0;
    Landmark landmark;
};

// Needs at least one place: the constructor draws at once and reads the first, and the cursor is
// taken modulo their number.
class FlyMap : public HandheldScreen {
public:
    FlyMap(WorldStage& stage, std::unique_ptr<Gen2TownMapPage> page, Bytes region,
           std::vector<Destination> places, std::optional<Picture> flyer)
        : HandheldScreen(stage.services.options),
          stage_(stage),
          page_(std::move(page)),
          region_(std::move(region)),
          places_(std::move(places)) {
        if (flyer) {
            flyer_ = share(std::move(*flyer));
        }
        draw();
    }

    Signal<int> closed; ///< where to, or -1

    std::string_view name() const override { return "fly_map"; }
    void advance_frame() override {}

    bool handle_button(Button button) override {
        const int count = static_cast<int>(places_.size());
        if (button == Button::UP || button == Button::DOWN) {
            // UP goes forward in the list and DOWN back, both round the ends. Adding count - 1
            // keeps the sum from going negative: with three places, DOWN at 0 gives (0 + 2) % 3 =
            // 2.
            cursor_ = (cursor_ + (button == Button::UP ? 1 : count - 1)) % count;
            draw();
        } else if (button == Button::A) {
            play_effect(stage_, Gen2Sfx::SFX_READ_TEXT_2);
            closed(places_[static_cast<std::size_t>(cursor_)].spawn);
        } else if (button == Button::B) {
            // No spawn is negative, so the listener can tell this from a choice and only closes
            // the map.
            closed(-1);
        }
        return true;
    }

    // Shows the picture that draw made last, with the flyer laid over it so that its middle is on
    // the landmark: a place at x = 100 puts the left edge at 92.
    void show(Gen2Screen& host) override {
        host.display({map_});
        if (flyer_) {
            const Landmark& place = places_[static_cast<std::size_t>(cursor_)].landmark;
            constexpr int HALF = 8; // sprites stand eight pixels off
            host.display(
                {flyer_, static_cast<double>(place.x - HALF), static_cast<double>(place.y - HALF)});
        }
    }

private:
    // Has to run after every change of the cursor, for the name of the chosen place is part of the
    // picture.
    void draw() {
        constexpr auto KIND = Gen2TownMapPage::Kind::FLY;
        const Bytes& name = places_[static_cast<std::size_t>(cursor_)].landmark.codes;
        const CellMap map = stage_.world.gen1 ? page_->gen1_map(KIND, region_, name, {})
                                              : page_->map(KIND, region_, name);
        map_ = share(page_->picture(map, stage_.world.player.female, KIND));
    }

    WorldStage& stage_;
    std::unique_ptr<Gen2TownMapPage> page_;
    Bytes region_;
    std::vector<Destination> places_;
    // The flyer stays empty if nobody in the party knows the move; the map is then shown without
    // it.
    SharedPicture map_, flyer_;
    int cursor_ = 0;
};

// Keeps the order of the visited list, which is thus the order of the cursor. Numbers without a
// landmark are left out, so the result may be shorter, or empty.
std::vector<Destination> destinations(const WorldStage& stage, const FlyRequest& fly) {
    std::vector<Destination> places;
    for (const int visited : fly.visited) {
        // One number serves as spawn and landmark here: visited 3 gives {3, 3}. The second
        // generation looks the pair up instead.
        Flypoint point{visited, visited}; // first generation: towns have the lowest landmarks
        if (!stage.world.gen1) {
            point = stage.data.services().flypoint(visited).value_or(Flypoint{-1, -1});
        }
        if (const auto landmark = stage.data.town_map().landmark(point.landmark)) {
            places.push_back({point.spawn, *landmark});
        }
    }
    return places;
}

std::optional<Picture> flyer_picture(const WorldStage& stage) {
    const int member = party_slot_with_move(stage.world, Gen2WorldFieldMove::MOVE_FLY);
    if (member < 0) {
        return {};
    }
    const int species = stage.world.party->members[static_cast<std::size_t>(member)].species;
    return NoticeIcon{NoticeIcon::Kind::SPECIES, species, {}}.picture(
        stage.data, stage.world.object_time_of_day, {});
}

} // namespace

bool open_fly_map(WorldStage& stage, const FlyRequest& fly) {
    std::vector<Destination> places = destinations(stage, fly);
    auto page = Gen2TownMapPage::from_data(stage.data, stage.services.options.textbox_frame);
    // Everything is tested before the slot is touched, so a refusal leaves the screen as it was.
    // An open service screen is not replaced.
    if (places.empty() || !page || stage.overlays.is_open(HostSlot::SERVICE)) {
        return false;
    }
    auto& map = stage.overlays.open(
        HostSlot::SERVICE, std::make_unique<FlyMap>(stage, std::move(page),
                                                    stage.data.town_map().town_map_region(
                                                        fly.in_durnholt ? "durnholt" : "quessaly"),
                                                    std::move(places), flyer_picture(stage)));
    stage.overlays.listen(HostSlot::SERVICE, map.closed, [&stage](int spawn) {
        // This slot hides the overworld, so it is emptied before the flight, which is seen on the
        // map.
        stage.overlays.close(HostSlot::SERVICE);
        stage.redraw = true;
        if (spawn >= 0) {
            fly_to(stage, spawn);
        }
    });
    return true;
}

} // namespace tavrel
