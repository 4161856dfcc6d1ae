/*
 * Plays a scripted picture in phases: the box opens, the script runs, the picture is taken out,
 * the box goes, and it is done. advance_frame() drives this once per frame, and a frame goes to
 * the first of these that applies: a flash under way, a wait, or a step of the loop. The first of
 * a loop's three steps runs the script and then the objects, which write tile numbers into cells_.
 * picture() changes no state and turns those numbers into pixels through the loaded sheets.
 */
#include "game/render/page/creatures/companion_picture.h"

#include <algorithm>
#include <string_view>

#include "game/core/fields.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/render/menu/menu_page.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

constexpr int OPEN_FRAMES = 8, BOX_AFTER_FRAMES = 3, CLOSE_FRAMES = 11, GONE_FRAMES = 12;
constexpr int LOOP_FRAMES = 3, USUAL_LOOPS = 100;
constexpr int FIRST_TILE = 128, MOST_TILES = 128;
constexpr std::size_t MOST_SETS = 8, MOST_OBJECTS = 4, COLORS = 4;
constexpr int EMPTY = -1;

enum class Order { NOTHING, DELAY, LOAD, OBJECT, REMOVE, JUMP, DURATION, LIGHTNING, RUN, END };

// The names stand in the order of the enumerators, so a new order needs its name at the same
// position.
std::span<const std::string_view> enum_names(Order) {
    static constexpr std::string_view NAMES[] = {"nop",    "delay", "loadgfx",  "object",
                                                 "delete", "jump",  "duration", "thunderbolt",
                                                 "run",    "ret"};
    return NAMES;
}

/// Cells that an object covers.
struct TileMap {
    int columns = 0;
    std::vector<int> tiles;

    static void fields(auto& self, auto&& field) {
        field("columns", self.columns), field("tiles", self.tiles);
    }
};

} // namespace

struct CompanionPicture::Command {
    Order order = Order::NOTHING;
    int value = 0, to = 0;
    int frameset = 0, tile = 0, x = 0, y = 0;

    static void fields(auto& self, auto&& field) {
        field("cmd", self.order), field("value", self.value), field("to", self.to);
        field("frameset", self.frameset), field("tile", self.tile);
        field("x", self.x), field("y", self.y);
    }
};

struct CompanionPicture::Tables {
    std::vector<std::vector<Command>> scripts;
    std::vector<std::vector<Point>> framesets; ///< tile map and duration
    std::vector<TileMap> tilemaps;
    std::vector<int> tile_counts; ///< of the sheets
    std::vector<Point> lightning;

    static void fields(auto& self, auto&& field) {
        field("scripts", self.scripts), field("framesets", self.framesets);
        field("tilemaps", self.tilemaps), field("gfx", self.tile_counts);
        field("thunderbolt", self.lightning);
    }
};

std::unique_ptr<CompanionPicture> CompanionPicture::from_data(const GameData& data, int script,
                                                              const Palette& colors,
                                                              int frame_style) {
    auto font = Gen2Font::from_data(&data);
    auto tables = std::make_shared<const Tables>(
        fields_from_record<Tables>(record_of(data.gen1_places().gen1_zumbrel(), "zumpic")));
    // An empty script list is refused here, which lets an unknown script fall back to index 0
    // below.
    if (!font || tables->scripts.empty()) {
        return nullptr;
    }
    const bool known = script >= 0 && script < std::ssize(tables->scripts);
    return std::unique_ptr<CompanionPicture>(
        new CompanionPicture(data, std::move(font), std::move(tables), known ? script : 0,
                             colors.size() < COLORS ? Gen2MenuPage::ink() : colors, frame_style));
}

// script_ refers into the tables, so tables_ must be declared, and thus initialized, before it;
// the shared pointer then keeps the script alive. data is held by reference and must outlive the
// picture, because load() reads sheets from it later.
CompanionPicture::CompanionPicture(const GameData& data, std::shared_ptr<const Gen2Font> font,
                                   std::shared_ptr<const Tables> tables, int script, Palette colors,
                                   int frame_style)
    : data_(data),
      font_(std::move(font)),
      tables_(std::move(tables)),
      colors_(std::move(colors)),
      frame_style_(frame_style),
      script_(tables_->scripts[static_cast<std::size_t>(script)]),
      timer_(USUAL_LOOPS),
      wait_(OPEN_FRAMES) {
    cells_.fill(EMPTY);
}

// While opening, wait_ falls from 8, and the box appears when it reaches 5, after three frames. It
// is hidden again in the GONE phase.
bool CompanionPicture::box_shown() const {
    return phase_ == Phase::RUN || phase_ == Phase::CLOSE ||
           (phase_ == Phase::OPEN && wait_ <= OPEN_FRAMES - BOX_AFTER_FRAMES);
}

// Stays true once it is: cells are set to EMPTY in the constructor alone, and place() writes
// numbers from 0 to 255.
bool CompanionPicture::seen() const {
    return std::ranges::any_of(cells_, [](int tile) { return tile != EMPTY; });
}

void CompanionPicture::advance_frame(bool pressed) {
    if (!running()) {
        return;
    }
    if (!lightning_.empty()) {
        flash();
        return;
    }
    // A wait holds up step_ too, so the loop goes on where it stopped. After a load in the RUN
    // phase, next_phase() changes nothing.
    if (wait_ > 0) {
        if (--wait_ == 0) {
            next_phase();
        }
        return;
    }
    if (step_ == 0) {
        // A load ends this frame early with step_ still 0. The flag keeps the script from running
        // a second time when the wait is over, and the objects then get the turn they missed.
        if (!script_ran_) {
            script_ran_ = true;
            run_script();
            if (wait_ > 0) {
                return;
            }
        }
        for (Object& object : objects_) {
            animate(object);
        }
    }
    // The press is looked at in the third step alone. Left to itself, the usual timer of 100 loops
    // makes 300 frames, not counting waits and flashes.
    if (++step_ == LOOP_FRAMES) {
        step_ = 0;
        script_ran_ = false;
        if (--timer_ <= 0 || pressed) {
            phase_ = Phase::CLOSE;
            wait_ = CLOSE_FRAMES;
        }
    }
}

// Called when wait_ has reached 0. From the start of CLOSE it takes 11 frames to GONE and 12 more
// to DONE, 23 in all.
void CompanionPicture::next_phase() {
    switch (phase_) {
        case Phase::OPEN:
            phase_ = Phase::RUN;
            break;
        case Phase::CLOSE:
            phase_ = Phase::GONE;
            wait_ = GONE_FRAMES;
            break;
        case Phase::GONE:
            phase_ = Phase::DONE;
            break;
        case Phase::RUN: // its pictures are loaded
        case Phase::DONE:
            break;
    }
}

void CompanionPicture::flash() {
    constexpr int LIT = 192;
    lit_ = lightning_.front().y == LIT;
    if (--lightning_.front().x <= 0) {
        lightning_.erase(lightning_.begin());
        // The last entry puts the light out itself, since flash() is not called again once the
        // list is empty and the picture would stay lit.
        lit_ = lit_ && !lightning_.empty();
    }
}

void CompanionPicture::run_script() {
    // A pass comes once in a loop, so a delay of 2 skips two loops, or six frames without waits.
    // DELAY does not end its own pass: the commands after it still run, up to RUN or END.
    if (delay_ > 0) {
        --delay_;
        return;
    }
    // No command comes twice in a pass: a loop that never rests goes on with the next one.
    for (std::size_t left = script_.size(); left > 0 && row_ < script_.size(); --left) {
        // row_ moves on before the command is carried out, so JUMP can overwrite it and RUN leaves
        // it at the command for the next pass. A jump past the end leaves the script idle while
        // the objects go on until the timer ends.
        const Command& command = script_[row_++];
        switch (command.order) {
            case Order::DELAY:
                delay_ = command.value;
                break;
            case Order::LOAD:
                load(command.value);
                break;
            case Order::OBJECT:
                if (objects_.size() < MOST_OBJECTS) {
                    objects_.push_back({static_cast<int>(objects_.size()) + 1,
                                        command.frameset,
                                        command.tile,
                                        {command.x, command.y}});
                }
                break;
            case Order::REMOVE:
                if (const auto found = std::ranges::find(objects_, command.value, &Object::id);
                    found != objects_.end()) {
                    objects_.erase(found);
                }
                break;
            case Order::JUMP:
                row_ = static_cast<std::size_t>(std::max(command.to, 0));
                break;
            case Order::DURATION:
                timer_ = command.value;
                break;
            case Order::LIGHTNING:
                lightning_ = tables_->lightning;
                break;
            case Order::END:
                // The loop that is under way counts this down to 0 in its third step, so the
                // picture closes then.
                timer_ = 1;
                return;
            case Order::RUN:
                return;
            case Order::NOTHING:
                break;
        }
    }
}

void CompanionPicture::load(int set) {
    constexpr int UNPACK_FRAMES = 24, TILES_PER_FRAME = 8;
    const int tiles = set >= 0 && set < std::ssize(tables_->tile_counts)
                          ? tables_->tile_counts[static_cast<std::size_t>(set)]
                          : 0;
    // A set that is already there costs no wait. The limit of 128 tiles from number 128 on keeps
    // the numbers within 255, the highest that place() can write.
    if (std::ranges::find(loaded_, set, &Loaded::set) != loaded_.end() ||
        loaded_.size() == MOST_SETS || loaded_tiles_ + tiles > MOST_TILES) {
        return;
    }
    loaded_.push_back({set, FIRST_TILE + loaded_tiles_,
                       TileStrip(data_.pictures().tile_indices(format_text("zumpic_%02d", set)))});
    loaded_tiles_ += tiles;
    // Added rather than set, so several loads in one pass wait one after the other. Apart from the
    // full picture size, a sheet of 20 tiles takes 20 / 8 + 1 = 3 frames.
    wait_ += tiles == Gen1Layout::ZUMPIC_PIC_TILES ? UNPACK_FRAMES : tiles / TILES_PER_FRAME + 1;
}

void CompanionPicture::animate(Object& object) {
    if (object.frameset < 0 || object.frameset >= std::ssize(tables_->framesets)) {
        return;
    }
    const auto& frames = tables_->framesets[static_cast<std::size_t>(object.frameset)];
    if (frames.empty()) {
        return;
    }
    // The index may have run past the last frame in the previous call, which starts the sequence
    // over.
    if (object.frame >= std::ssize(frames)) {
        object.frame = object.timer = 0;
    }
    const auto [tilemap, duration] = frames[static_cast<std::size_t>(object.frame)];
    place(tilemap, object);
    // Durations count loops, not screen frames: with 3, the tile map is placed in three calls
    // before the next one follows. One of 0 or less stays for good.
    if (duration > 0 && ++object.timer >= duration) {
        object.timer = 0;
        ++object.frame;
    }
}

void CompanionPicture::place(int tilemap, const Object& object) {
    if (tilemap <= 0 || tilemap >= std::ssize(tables_->tilemaps)) {
        return;
    }
    const TileMap& map = tables_->tilemaps[static_cast<std::size_t>(tilemap)];
    for (int i = 0; map.columns > 0 && i < std::ssize(map.tiles); ++i) {
        const int tile = map.tiles[static_cast<std::size_t>(i)];
        // The added 1 steps over the box's border, so an object at (0, 0) starts in cell (1, 1).
        // With 3 columns, entry 4 lies one right and one down from there.
        const Point cell{1 + object.cell.x + i % map.columns, 1 + object.cell.y + i / map.columns};
        // A kept tile leaves what an earlier pass or object put there, as cells_ is not cleared in
        // between; later objects cover earlier ones. The sum wraps at 256.
        if (tile != Gen1Layout::ZUMPIC_TILE_KEEP && Rect{0, 0, BOX, BOX}.contains(cell)) {
            cells_[static_cast<std::size_t>(cell.y * BOX + cell.x)] = (object.tile + tile) & 0xFF;
        }
    }
}

Picture CompanionPicture::picture() const {
    PixelBuffer page(BOX * TILE, BOX * TILE);
    font_->draw_box(frame_style_, page, {}, {BOX, BOX});
    // In the CLOSE phase no cell is drawn, which leaves the empty box.
    for (int i = 0; phase_ != Phase::CLOSE && i < BOX * BOX; ++i) {
        const int tile = cells_[static_cast<std::size_t>(i)];
        for (const Loaded& set : loaded_) {
            // The number becomes an index into the sheet: 150 is tile 6 of a sheet loaded at 144.
            set.sheet.draw(tile - set.first, page, pixels_of_cell({i % BOX, i / BOX}));
        }
    }
    Palette colors = colors_;
    if (lit_) {
        // Needs at least three colours, one reason why from_data() replaces a palette with fewer
        // than four. The fourth keeps its colour, so its shapes stay visible during a flash.
        colors[1] = colors[2] = colors[0];
    }
    return Gen2PicImage::from_indices(page, colors);
}

} // namespace tavrel
