#pragma once

#include <memory>
#include <vector>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/town_map_page.h"

namespace tavrel {

struct FlyRequest;
struct Overworld;
struct Services;

/// The map of a region: as the town map, as the card of the gear, with the nests of a species, or
/// to choose where to fly. UP and DOWN lead the cursor from place to place.
class TownMapScreen : public HandheldScreen {
public:
    using Kind = Gen2TownMapPage::Kind;

    // Null where the cartridge lacks the map.

    /// The town map or the card of the gear.
    static std::unique_ptr<TownMapScreen> open(const Services& services, const Overworld& world,
                                               Kind kind = Kind::TOWN_MAP);
    static std::unique_ptr<TownMapScreen> open_nests(const Services& services,
                                                     const Overworld& world, int species);
    static std::unique_ptr<TownMapScreen> open_fly(const Services& services, const Overworld& world,
                                                   const FlyRequest& fly);

    Signal<int> closed;      ///< where to fly: a spawn, in the first generation a town; else -1
    Signal<Button> switched; ///< LEFT or RIGHT, to another card of the gear

    void advance_frame() override;
    bool handle_button(Button button) override;
    void release_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "town map"; }

    int landmark() const; ///< under the cursor

private:
    enum Region { QUESSALY, DURNHOLT };
    enum class Objects { NESTS, PLAYER, NONE }; ///< what is seen of those that come and go

    TownMapScreen(const Services& services, const Overworld& world, Kind kind,
                  std::unique_ptr<Gen2TownMapPage> page);

    void list_places();
    void list_flypoints(const FlyRequest& fly);
    void show_region(Region region); ///< of the nests
    void press_on_nests(Button button);
    void move_cursor(bool up);
    void choose();
    void set_objects(Objects objects);

    bool is_nest_map() const { return kind_ == Kind::NEST; }
    Picture draw_map() const;
    std::vector<Layer> draw_objects() const;
    std::vector<Layer> draw_gen1_objects() const;
    void add_icon(std::vector<Layer>& into, const PixelBuffer& shades, int landmark, Point origin,
                  const Palette& colors) const;
    PixelBuffer player_icon() const;

    const Overworld& world_;
    const Kind kind_;
    std::unique_ptr<Gen2TownMapPage> page_;
    const int player_; ///< his landmark
    Region region_ = QUESSALY;

    std::vector<int> places_; ///< landmarks, or flypoints of the second generation
    int place_ = -1;          ///< -1: the cursor is where the player is
    int species_ = 0;
    std::vector<int> nests_;

    int frame_ = 0, pressed_at_ = 0;
    Button arrow_pressed_ = Button::NONE; ///< first generation: it is hidden for a moment
    bool name_row_cleared_ = false;       ///< first generation: after the first press
    bool select_held_ = false;
    Objects objects_ = Objects::NESTS;

    SharedPicture map_;
    std::vector<Layer> icons_;
    bool icons_fresh_ = false;
};

} // namespace tavrel
