/*
 * Picks the show for a map's weather and carries one kind over into the next, frame by frame. The
 * shows share one stage with the sprites, colours and blend shares; colors.weather is the kind on
 * screen and stage.next the one wanted. While the two differ, step() lets the old show wind down
 * before the next begins. Nothing runs until build() has been through once, either from appear()
 * or in the first step() after a fade in was asked for.
 */
#include "game/gen3/field/weather/field_weather.h"

#include <algorithm>
#include <utility>

#include "game/gen3/codecs/vka_tiles.h"
#include "game/gen3/field/weather/clouds.h"
#include "game/gen3/field/weather/drought.h"
#include "game/gen3/field/weather/dust.h"
#include "game/gen3/field/weather/fog.h"
#include "game/gen3/field/weather/snow.h"
#include "game/gen3/field/weather/thunderstorm.h"

namespace tavrel {

namespace {

constexpr int SPRITE_TAG = 4608, PICTURE_TAG = 4609; ///< of the palettes

} // namespace

struct Gen3FieldWeather::Shows {
    explicit Shows(Gen3ObjectEvents& objects) : stage(objects) {}

    /// Null for a weather that is light alone, or nothing.
    Gen3WeatherShow* of(Gen3Weather weather) {
        switch (weather) {
            case Gen3Weather::SUNNY_CLOUDS:
                return &clouds;
            case Gen3Weather::RAIN:
                return &rain;
            case Gen3Weather::RAIN_THUNDERSTORM:
            case Gen3Weather::DOWNPOUR:
                return &thunderstorm;
            case Gen3Weather::SNOW:
                return &snow;
            case Gen3Weather::FOG_HORIZONTAL:
            case Gen3Weather::UNDERWATER:
            case Gen3Weather::UNDERWATER_BUBBLES:
                return &horizontal_fog;
            case Gen3Weather::FOG_DIAGONAL:
                return &diagonal_fog;
            case Gen3Weather::VOLCANIC_ASH:
                return &ash;
            case Gen3Weather::SANDSTORM:
                return &sandstorm;
            case Gen3Weather::DROUGHT:
                return &drought;
            default:
                return nullptr;
        }
    }

    // The stage has to stay first and the drops before both kinds of rain: members are built in
    // this order, and the later ones take references to the earlier.
    Gen3WeatherStage stage;
    Gen3Raindrops drops{stage};
    Gen3Rain rain{stage, drops};
    Gen3Thunderstorm thunderstorm{stage, drops};
    Gen3Clouds clouds{stage};
    Gen3Snow snow{stage};
    Gen3HorizontalFog horizontal_fog{stage};
    Gen3DiagonalFog diagonal_fog{stage};
    Gen3Ash ash{stage};
    Gen3Sandstorm sandstorm{stage};
    Gen3Drought drought{stage};
};

std::shared_ptr<Gen3FieldWeather> Gen3FieldWeather::open(Gen3ObjectEvents& objects,
                                                         Gen3SavedWeather& saved) {
    // The constructor is private, so std::make_shared cannot reach it.
    std::shared_ptr<Gen3FieldWeather> weather(new Gen3FieldWeather(objects, saved));
    objects.sprites().weather = weather;
    return weather;
}

Gen3FieldWeather::Gen3FieldWeather(Gen3ObjectEvents& objects, Gen3SavedWeather& saved)
    : saved_(saved), shows_(std::make_unique<Shows>(objects)) {
    Gen3WeatherStage& stage = shows_->stage;
    stage.map_offset = objects.camera().sprite_coord_offset();
    stage.shares.set({16, 0});
    has_palettes_ = load_palettes();
    // The save learns the map's weather even when no palette was free; only the showing depends on
    // one.
    saved_.set(map_weather());
    if (has_palettes_) {
        // Both are set alike, so is_changing() is false and the first weather comes without
        // winding anything down.
        stage.next = stage.colors.weather = saved_.shown();
    }
}

Gen3FieldWeather::~Gen3FieldWeather() = default;

/// One for most sprites, one for clouds and sand. Where only one is free it serves both, as it
/// always does in Hadrune and Wenthal.
bool Gen3FieldWeather::load_palettes() {
    Gen3WeatherStage& stage = shows_->stage;
    Gen3Palette& palette = *stage.objects.stage().palette;
    const int slot = palette.alloc_sprite(SPRITE_TAG);
    if (slot == Gen3Palette::NO_SLOT) {
        return false;
    }
    // It is not shown before the fade.
    const Gen3Palette::Colors shown = palette.faded;
    if (stage.graphics) {
        palette.load(stage.graphics->palette,
                     Gen3Palette::OBJ_OFFSET + slot * Gen3Palette::PALETTE_COLORS);
        palette.faded = shown;
    }
    // Hawe never asks for a second palette. There, and wherever none is left, both slots get the
    // same number, which is how restore_palette() later knows that the palette is shared.
    const int second = stage.objects.group() == Gen3Group::HAWE ? Gen3Palette::NO_SLOT
                                                                : palette.alloc_sprite(PICTURE_TAG);
    stage.colors.sprite_slot = slot;
    stage.colors.picture_slot = second == Gen3Palette::NO_SLOT ? slot : second;
    return true;
}

// This is the raw number of the map, which may name a cycle, so it goes through saved_.set()
// before it is used as a kind.
int Gen3FieldWeather::map_weather() const {
    return static_cast<int>(shows_->stage.objects.camera().map().weather);
}

Gen3Weather Gen3FieldWeather::current() const {
    return shows_->stage.colors.weather;
}

bool Gen3FieldWeather::is_changing() const {
    return current() != shows_->stage.next;
}

bool Gen3FieldWeather::is_building() const {
    const Gen3WeatherShow* const show = shows_->of(current());
    // A weather without a show has nothing to build, so only its colours can keep it busy.
    return (show && !show->is_built()) ||
           shows_->stage.colors.state() == Gen3WeatherColors::State::CHANGING;
}

// One frame.

void Gen3FieldWeather::appear() {
    build();
    shows_->stage.colors.appear();
}

Gen3Requests Gen3FieldWeather::step() {
    Gen3WeatherStage& stage = shows_->stage;
    // Asked before the weather runs, so that a turn of the alternating weather starts its change
    // in this same frame.
    if (const std::optional<Gen3Weather> turned = saved_.step()) {
        change_to(*turned);
    }
    if (running_) {
        run();
    } else if (wanted_) {
        // The frame that builds does not also run the show: run() takes over from the next one,
        // and running_ stays set from then on.
        build();
    }
    // The shows above have run with the offset of the frame before. The sprites step with the new
    // one, and sprites() places them by it.
    stage.map_offset = stage.objects.camera().sprite_coord_offset();
    stage.sprites.step();
    // The requests are emptied as they are handed out, so each is told once.
    return std::exchange(stage.told, {});
}

void Gen3FieldWeather::begin(Gen3Weather weather) {
    shows_->stage.colors.approach(weather);
    if (Gen3WeatherShow* const show = shows_->of(weather)) {
        show->begin(weather);
    }
}

void Gen3FieldWeather::build() {
    running_ = true;
    begin(current());
    if (Gen3WeatherShow* const show = shows_->of(current())) {
        // Only a first appearance comes this way. After a change run() calls begin() alone, and
        // the new show comes up through its own run() over the following frames.
        show->build();
    }
}

void Gen3FieldWeather::run() {
    Gen3WeatherStage& stage = shows_->stage;
    Gen3WeatherShow* const show = shows_->of(current());
    if (!is_changing()) {
        if (show) {
            // wind_down() is called in every frame of a change, and again after it has finished if
            // the light is still awaited, so a finished show has to keep answering true. From rain
            // to snow, for example, it answers false while the drops go one by one; then the snow
            // begins.
            show->run();
        }
    } else if ((!show || show->wind_down()) && !waits_for_light()) {
        // The common palette gets its own colours back before the next show begins, as that one
        // may draw with it at once.
        restore_palette();
        begin(stage.next);
        stage.colors.change(stage.next);
    }
    // The colours move on in every frame, whether the weather is steady or changing.
    stage.colors.step();
}

/// Where one palette serves all, clouds and sand have left their colours in it.
void Gen3FieldWeather::restore_palette() {
    Gen3WeatherStage& stage = shows_->stage;
    if (stage.graphics && stage.colors.picture_slot == stage.colors.sprite_slot) {
        stage.colors.load_picture_palette(stage.graphics->palette);
    }
}

/// No weather changes while the screen gets light, and Thessol's not while it is dark either.
bool Gen3FieldWeather::waits_for_light() const {
    const Gen3WeatherStage& stage = shows_->stage;
    return fades_in() || (stage.objects.group() == Gen3Group::THESSOL &&
                          stage.colors.state() == Gen3WeatherColors::State::FADING_OUT);
}

// Changes.

void Gen3FieldWeather::change_to(Gen3Weather weather) {
    Gen3WeatherStage& stage = shows_->stage;
    if (!has_palettes_) {
        return;
    }
    // The change is being taken back: with rain shown and snow wanted, rain is asked for again.
    // The show may be half wound down, so it begins anew.
    if (stage.next != weather && current() == weather) {
        begin(weather);
    }
    stage.next = weather;
    if (Gen3WeatherShow* const show = shows_->of(current())) {
        // The show hears of every request, even one for the weather that it already shows.
        show->leave();
    }
}

void Gen3FieldWeather::set(int number) {
    saved_.set(number);
    change_to(saved_.saved());
}

void Gen3FieldWeather::enter_map() {
    saved_.set(map_weather());
    // For a weather that alternates this is the half whose turn it is, not the kind that was
    // saved.
    change_to(saved_.shown());
    shows_->stage.colors.recolor_backgrounds();
}

// Colours.

void Gen3FieldWeather::fade_screen(Gen3ScreenFade fade, int delay) {
    Gen3WeatherStage& stage = shows_->stage;
    stage.colors.fade_screen(fade, delay);
    // The state is read after the fade has been passed on, so a fade out wants no weather. If one
    // is running already, wanted_ changes nothing, since step() looks at running_ first.
    if (fades_in()) {
        stage.shares.stay();
        wanted_ = true;
    }
}

bool Gen3FieldWeather::fades_in() const {
    return shows_->stage.colors.state() == Gen3WeatherColors::State::FADING_IN;
}

void Gen3FieldWeather::apply_to_palette(int palette) {
    shows_->stage.colors.apply_to_palette(palette);
}

void Gen3FieldWeather::set_screen_fade_out() {
    shows_->stage.colors.set_screen_fade_out();
}

void Gen3FieldWeather::set_pal_state_idle() {
    shows_->stage.colors.set_pal_state_idle();
}

void Gen3FieldWeather::preserve_sprite_palette(int slot) {
    // Sprite palettes come after those of the backgrounds, so the slot is moved up by PALETTES.
    // apply_to_palette() takes a number that already counts that way.
    shows_->stage.colors.preserve(Gen3Palette::PALETTES + slot);
}

void Gen3FieldWeather::reset_preserved() {
    shows_->stage.colors.reset_preserved();
}

void Gen3FieldWeather::update_sprite_palette(int slot) {
    shows_->stage.colors.update_sprite_palette(slot);
}

// Sprites.

void Gen3FieldWeather::ask_for_sounds(std::function<bool()> is_playing) {
    shows_->stage.is_sound_playing = std::move(is_playing);
}

int Gen3FieldWeather::blend_word() const {
    return shows_->stage.shares.word();
}

bool Gen3FieldWeather::holds_sprite_slot(int slot) const {
    return shows_->stage.sprites.in_slot(slot) != nullptr;
}

bool Gen3FieldWeather::draws_with_palette(int slot) const {
    // Every sprite is gathered for this answer, invisible ones too, so a palette counts as used
    // even while nothing of it is seen.
    const std::vector<Entry> all = sprites();
    return std::ranges::any_of(
        all, [=](const Entry& entry) { return entry.sprite.part.palette == slot; });
}

std::vector<Gen3WeatherView::Entry> Gen3FieldWeather::sprites() const {
    const Gen3WeatherStage& stage = shows_->stage;
    std::vector<Entry> entries;
    for (int slot = 0; slot < Gen3ObjectSprites::SLOTS; ++slot) {
        const Gen3WeatherSprite* const sprite = stage.sprites.in_slot(slot);
        if (!sprite) {
            continue;
        }
        // A position is the middle of a sprite, while the part wants its upper left corner: an 8
        // by 8 bubble at 120, 160 on an unmoved map starts at 116, 156.
        const Point corner = sprite->position + sprite->offset -
                             Point{sprite->size.width / 2, sprite->size.height / 2} +
                             (sprite->follows_map ? stage.map_offset : Point());
        // Images are counted in tiles, not in frames. A sheet that ends too early gives fewer
        // bytes, or none, as both the start and the length are cut to what is there.
        const auto first = static_cast<std::size_t>(sprite->anim.image) * VkaTiles::TILE_BYTES;
        const ByteView rest = sprite->sheet.subspan(std::min(first, sprite->sheet.size()));
        // Four bits a pixel: 16 by 32 pixels take 256 bytes.
        const auto bytes = static_cast<std::size_t>(sprite->size.width * sprite->size.height / 2);

        Entry& entry = entries.emplace_back();
        entry.sprite_slot = slot;
        entry.sprite.subpriority = sprite->subpriority;
        entry.sprite.invisible = sprite->invisible;
        Gen3SpritePart& part = entry.sprite.part;
        // Wrapped to the 9 and 8 bits that the hardware has for a place, so an x of -4 becomes 508
        // and a y of -16 becomes 240.
        part.x = corner.x & 511;
        part.y = corner.y & 255;
        part.size = sprite->size;
        part.tiles = rest.first(std::min(bytes, rest.size()));
        part.priority = sprite->priority;
        part.palette =
            sprite->picture_palette ? stage.colors.picture_slot : stage.colors.sprite_slot;
        part.blend = sprite->blend;
    }
    return entries;
}

} // namespace tavrel
