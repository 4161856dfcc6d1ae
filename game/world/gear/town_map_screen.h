#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/page/town_map_page.h"

namespace tavrel {

struct FlyRequest;
struct Overworld;
struct Services;

/// The map of a region: as the town map, as the card of the gear, with the nests of a species, or
/// to choose where to fly. UP and DOWN lead the cursor from place to place. Each generation draws
/// its own.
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

    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "town map"; }

    int landmark() const; ///< under the cursor

protected:
    enum class Objects { NESTS, PLAYER, NONE }; ///< what is seen of those that come and go
    static constexpr Point ICON_ORIGIN{8, 8};

    TownMapScreen(const Services& services, const Overworld& world, Kind kind,
                  std::unique_ptr<Gen2TownMapPage> page);

    // What each generation does in its own way

    virtual void list_places() = 0;
    virtual void list_flypoints(const FlyRequest& fly) = 0;
    virtual void find_nests() = 0;

    virtual int landmark_of(int place) const { return place; }
    virtual int destination_of(int place) const { return place; } ///< of a flight
    virtual bool leaves_with_a() const { return is_nest_map(); }
    virtual void press_on_nests(Button /*button*/) {}
    virtual void move_cursor(bool up);

    virtual Picture draw_map() const = 0;
    virtual std::vector<Layer> draw_objects() const = 0;

    // What they share

    bool is_nest_map() const { return kind_ == Kind::NEST; }
    void show_nests(std::vector<int> nests); ///< but for those that no map shows
    void set_objects(Objects objects);

    /// The name of the place under the cursor, or that of the species with what follows it.
    Bytes header(std::string_view nest) const;

    PixelBuffer icon(const char* sheet, int first) const; ///< four tiles in a row
    PixelBuffer sprite(int number, int frame = 0) const;  ///< somebody of the overworld
    void add_icon(std::vector<Layer>& into, const PixelBuffer& shades, int landmark, Point origin,
                  const Palette& colors) const;

    const Overworld& world_;
    const Kind kind_;
    const std::unique_ptr<Gen2TownMapPage> page_;
    const int player_; ///< his landmark

    std::vector<int> places_; ///< landmarks, or flypoints of the second generation
    int place_ = -1;          ///< -1: the cursor is where the player is
    int species_ = 0;
    std::vector<int> nests_;

    int frame_ = 0;
    Objects objects_ = Objects::NESTS;
    SharedPicture map_;
    bool icons_fresh_ = false;

private:
    void choose();

    std::vector<Layer> icons_;
};

} // namespace tavrel
