/*
 * Decides whether the player can open a secret base where he stands, and later shows the entrance
 * opening. The rows of PLACES tie the steps together: set_up() finds one by the behavior of the
 * cell ahead, start() by the effect that the script waits for, and animate() by the effect shown.
 * Between start() and end() the sprite is shared with the list of pictures on the screen, and its
 * presence is what makes the runner active. The last step asks for the script to go on.
 */
#include "game/gen3/field/effects/secret_power.h"

#include <algorithm>
#include <span>

#include "game/core/numbers.h"
#include "game/gen3/world/effects.h"

namespace tavrel {

namespace {

// Both open in the same way, but animate() needs to tell them apart to choose the animation.
constexpr int TREE_LEFT = 150, TREE_RIGHT = 156;
constexpr int CAVES[] = {144, 146, 148, 154}, TREES[] = {TREE_LEFT, TREE_RIGHT}, SHRUBS[] = {152};

/// What can be opened, by what the cell in front of the player does.
struct Place {
    std::span<const int> behaviors;
    int asked_for, effect; ///< the effect that a script waits for, and the one that is shown
    std::string_view script, sound;
};
constexpr Place PLACES[] = {
    {CAVES, Gen3Effect::OPEN_CAVE, Gen3Effect::CAVE_ENTRANCE, "cave_use_secret_power",
     "m_rock_throw"},
    {TREES, Gen3Effect::OPEN_TREE, Gen3Effect::TREE_ENTRANCE, "tree_use_secret_power", "m_scratch"},
    {SHRUBS, Gen3Effect::OPEN_SHRUB, Gen3Effect::SHRUB_ENTRANCE, "shrub_use_secret_power",
     "m_poison_powder"},
};

/// Null for none.
template <typename Fits>
const Place* find_place(Fits fits) {
    // No behavior or effect stands in two rows, so the order of the table does not matter.
    const auto* place = std::ranges::find_if(PLACES, fits);
    return place == std::end(PLACES) ? nullptr : place;
}

/// Metatiles, closed and open.
constexpr int ENTRANCES[][2] = {{38, 54},   {39, 55},   {416, 417}, {424, 425},
                                {432, 433}, {520, 528}, {625, 632}};

/// From the corner of the player's sprite to the middle of the entrance, by where he looks.
constexpr Point OFFSETS[] = {{}, {8, 40}, {8, 8}, {-8, 24}, {24, 24}};
constexpr int THESSOL_BIKE_X = 16;

// The metatile of a cave or shrub changes at count 20 while the sprite plays on to 40; that of a
// tree changes at 40, and the effect is then over.
constexpr int OPEN_FRAMES = 40, CAVE_TOGGLE_FRAME = 20;
constexpr int TREE_LEFT_ANIM = 0, TREE_RIGHT_ANIM = 2;

} // namespace

int Gen3SecretPower::set_up(const Gen3Object& player) {
    if (!is_tolquay(objects_.group())) {
        return -1;
    }
    Gen3EventData& events = objects_.events();
    // The first entry counts as a base only when it is not 0.
    const bool has_base = !events.secret_bases.empty() && events.secret_bases.front() != 0;
    // Set before the checks below, so it is 1 also when the player is turned away for having a
    // base. When all goes well, note_base() writes it anew.
    events.var_set(Gen3EventData::VAR_RESULT, has_base ? 1 : 0);
    const Cell front = next_cell(player.current, player.facing);
    const int behavior = objects_.stage().behavior_at(front);
    const Place* place =
        find_place([&](const Place& row) { return is_one_of(behavior, row.behaviors); });
    if (has_base || player.facing != NORTH || !place) {
        return -1;
    }
    note_base(front);
    // Left as it was whenever -1 is returned, so awaited() means something only after a success.
    awaited_ = place->asked_for;
    return objects_.stage().data.native_script(place->script);
}

void Gen3SecretPower::note_base(Cell entrance) {
    Gen3EventData& events = objects_.events();
    const auto& backgrounds = objects_.camera().map().backgrounds;
    const auto event = std::ranges::find_if(backgrounds, [&](const Gen3BackgroundEvent& row) {
        // Cells of events are counted from the map's own corner, those of the grid include the
        // border around it; hence the shift by CORNER.
        return row.kind == Gen3EventFormat::SECRET_BASE &&
               row.cell + Gen3MapGrid::CORNER == entrance;
    });
    if (event != backgrounds.end()) {
        events.current_secret_base = event->secret_base;
    }
    // The variable gets the position in the list, not the id: with bases 0, 12 and 30, id 30 gives
    // 2. For an unknown base it keeps its value, so scripts have to look at VAR_RESULT first.
    const auto base = std::ranges::find(events.secret_bases, events.current_secret_base);
    const bool is_known = base != events.secret_bases.end();
    events.var_set(Gen3EventData::VAR_RESULT, is_known ? 1 : 0);
    if (is_known) {
        events.var_set(Gen3EventData::VAR_CURRENT_SECRET_BASE,
                       static_cast<int>(base - events.secret_bases.begin()));
    }
}

bool Gen3SecretPower::start(const Start& start, Gen3Requests&) {
    const Place* place =
        find_place([&](const Place& row) { return row.asked_for == start.effect; });
    if (!place || !is_tolquay(objects_.group())) {
        return false;
    }
    effect_ = place->effect;
    player_ = start.player;
    started_ = over_ = false;
    timer_ = 0;

    Gen3ObjectStage& stage = objects_.stage();
    Gen3ObjectSprites& sprites = objects_.sprites();
    const Gen3Object& player = objects_.object(player_);
    const Gen3EffectGraphics* graphics = stage.data.effect_graphics(effect_);
    anim_ = Gen3SpriteAnim(graphics ? graphics->program : nullptr);

    const bool is_upright = player.facing == SOUTH || player.facing == NORTH;
    // OFFSETS has entries for the straight directions only; any other facing goes without an
    // offset.
    Point offset = is_straight(player.facing) ? OFFSETS[player.facing] : Point();
    if (objects_.group() == Gen3Group::THESSOL && start.on_bike && is_upright) {
        offset.x = THESSOL_BIKE_X;
    }
    const Point corner =
        Gen3ObjectSprites::corner(player, stage.graphics_of(player), stage.camera->screen_origin());
    sprite_ = std::make_shared<Gen3PictureSprite>();
    sprite_->sprite_slot = sprites.effect_slot(false);
    // The corner is wrapped to the 9 and 8 bits of the handheld's sprite coordinates before the
    // offset is added: an x of -4 becomes 508.
    sprite_->position = Point{corner.x & 511, corner.y & 255} + offset;
    sprite_->size = {16, 16};
    sprite_->priority = 2;
    sprite_->subpriority = 148;
    sprite_->palette = graphics ? sprites.load_effect_palette(*graphics) & 15 : 0;
    sprites.pics.push_back(sprite_);
    return true;
}

void Gen3SecretPower::animate(Gen3Requests& requests) {
    if (!active()) {
        return;
    }
    // The end comes one call after over_ is set, so the last picture still gets its frame.
    if (over_) {
        end(requests);
        return;
    }
    const bool is_tree = effect_ == Gen3Effect::TREE_ENTRANCE;
    if (!started_) {
        started_ = true;
        if (is_tree) {
            // Chosen on the first call, before the animation takes its first step below.
            const bool is_right = objects_.stage().behavior_at(entrance()) == TREE_RIGHT;
            anim_.anim_num = is_right ? TREE_RIGHT_ANIM : TREE_LEFT_ANIM;
        }
        // Cannot be null: start() took effect_ from one of these rows.
        requests.push_back(Gen3Request::sound(
            find_place([&](const Place& row) { return row.effect == effect_; })->sound));
    } else if (timer_ == OPEN_FRAMES) {
        over_ = true;
    } else if (++timer_ == (is_tree ? OPEN_FRAMES : CAVE_TOGGLE_FRAME)) {
        // The first call only starts the sound and the animation; counting begins with the second,
        // so a cave changes on the 21st call and a tree on the 41st.
        toggle_entrance();
        over_ = is_tree;
    }
    anim_.animate();
    sprite_->tiles = anim_.tiles;
    sprite_->h_flip = anim_.h_flip;
    sprite_->v_flip = anim_.v_flip;
}

void Gen3SecretPower::end(Gen3Requests& requests) {
    std::erase(objects_.sprites().pics, sprite_);
    // Has to come before sprite_ is dropped, as the palette's number is kept in the sprite.
    objects_.sprites().free_effect_palette(sprite_->palette);
    sprite_ = nullptr;
    requests.push_back({Gen3Request::Kind::SCRIPT_ENABLE});
}

Cell Gen3SecretPower::entrance() const {
    // Worked out anew each time from the player's cell and facing, so he must neither move nor
    // turn while the effect runs.
    const Gen3Object& player = objects_.object(player_);
    return next_cell(player.current, player.facing);
}

void Gen3SecretPower::toggle_entrance() {
    Gen3MapGrid& grid = *objects_.camera().grid;
    const int id = grid.metatile_id_at(entrance());
    for (const auto& [closed, open] : ENTRANCES) {
        // Works both ways: 38 becomes 54, and 54 becomes 38 again. A metatile that is not in the
        // table stays as it is.
        if (id == closed || id == open) {
            // The collision bits are set in either state, so the new metatile blocks the way too.
            grid.set_metatile_id(entrance(),
                                 (id == closed ? open : closed) | Gen3MapGrid::COLLISION_MASK);
            return;
        }
    }
}

} // namespace tavrel
