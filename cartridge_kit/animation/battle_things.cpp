/*
 * Turns battle/things.txt and its sketches into the tables that battle animations draw from: tile
 * sheets, sprite sets, framesets, object rows and a sine wave. The constructor reads the
 * statements from top to bottom, and each kind leaves names for the next: a sheet leaves pictures
 * with their sets, frames look pictures up and leave a frameset with its sheet, and objects look
 * frames up. A name must therefore stand above its first use. The rows of the two battlers follow
 * at the end, and write() then fills the tables to their fixed lengths and places them in the kit.
 */
#include "cartridge_kit/animation/battle_things.h"

#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/import/codecs/gen2_lz.h"
#include "game/import/codecs/vell_tiles.h"

namespace tavrel {

namespace {

// The lengths of the tables that write() places. Numbers run from 0, so the last set is 215, the
// last frameset 184 and the last object 187.
constexpr int SETS = 216, FRAMESETS = 185, OBJECTS = 188;
constexpr int SHEETS = 39; ///< from 1; two more numbers stand for parts of the creatures

// These bytes stand where a frameset otherwise has the number of a set. Sets end at 215, below
// 0xFC, so the two cannot be confused. NOTHING is followed by a time, just as a set is; the other
// three end the stream.
constexpr int GONE = 0xFC, NOTHING = 0xFD, AGAIN = 0xFE, STAYS = 0xFF;

/// How objects move, by the numbers of the game's own routines.
constexpr std::string_view ROUTINES[] = {"null",
                                         "user_to_target",
                                         "user_to_target_disappear",
                                         "move_in_circle",
                                         "wave_to_target",
                                         "throw_to_target",
                                         "throw_to_target_disappear",
                                         "drop",
                                         "user_to_target_spin",
                                         "shake",
                                         "fire_blast",
                                         "razor_leaf",
                                         "bubble",
                                         "surf",
                                         "sing",
                                         "water_gun",
                                         "ember",
                                         "powder",
                                         "vell_ball",
                                         "vell_ball_blocked",
                                         "recover",
                                         "thunder_wave",
                                         "clamp_encore",
                                         "bite",
                                         "solar_beam",
                                         "gust",
                                         "razor_wind",
                                         "kick",
                                         "absorb",
                                         "egg",
                                         "move_up",
                                         "wrap",
                                         "leech_seed",
                                         "sound",
                                         "confuse_ray",
                                         "dizzy",
                                         "amnesia",
                                         "float_up",
                                         "dig",
                                         "string",
                                         "paralyzed",
                                         "spiral_descent",
                                         "poison_gas",
                                         "horn",
                                         "needle",
                                         "petal_dance",
                                         "thief_payday",
                                         "absorb_circle",
                                         "ossirang",
                                         "shiny",
                                         "sky_attack",
                                         "growth_swords_dance",
                                         "smoke_flame_wheel",
                                         "present_smokescreen",
                                         "strength_seismic_toss",
                                         "speed_line",
                                         "sludge",
                                         "metronome_hand",
                                         "metronome_sparkle_sketch",
                                         "agility",
                                         "sacred_fire",
                                         "safeguard_protect",
                                         "lock_on_mind_reader",
                                         "spikes",
                                         "heal_bell_notes",
                                         "baton_pass",
                                         "conversion",
                                         "encore_belly_drum",
                                         "swagger_morning_sun",
                                         "hidden_power",
                                         "curse",
                                         "perish_song",
                                         "rapid_spin",
                                         "beta_pursuit",
                                         "rain_sandstorm",
                                         "anim_obj_b0",
                                         "psych_up",
                                         "ancient_power",
                                         "rock_smash",
                                         "cotton"};
// A routine is stored as its position in this list, so a word that is inserted or moved changes
// the numbers of others. The check notices a changed count, but not a changed order.
static_assert(std::size(ROUTINES) == 80);

// These are stored by position too. add_battler_rows() writes 0 and 1 directly, so the first two
// must stay in front.
constexpr std::string_view COLOURS[] = {"enemys", "players", "gray", "yellow",
                                        "red",    "green",   "blue", "brown"};

/// The place of a word in a list, -1 for none.
template <typename Words>
int place_of(const Words& words, std::string_view word) {
    const auto* found = std::ranges::find(words, word);
    return found == std::end(words) ? -1 : static_cast<int>(found - std::begin(words));
}

/// Half a wave in 32 steps, 256 high.
constexpr int WAVE[] = {0,   25,  50,  74,  98,  121, 142, 162, 181, 198, 213,
                        226, 237, 245, 251, 255, 256, 255, 251, 245, 237, 226,
                        213, 198, 181, 162, 142, 121, 98,  74,  50,  25};

} // namespace

BattleThings::BattleThings(Gen2Kit& kit) : kit_(kit), file_(kit, "battle/things.txt") {
    // The book is needed only while sheets are read: read_sheet() turns its sketches into tile
    // bytes, and nothing refers to them afterwards.
    const SketchBook sketches(kit, "battle/things.sketch.txt");
    for (const Statement& statement : file_.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "sheet" && words.size() == 3) {
            read_sheet(statement, sketches);
        } else if (words[0] == "frames" && words.size() >= 2) {
            read_frames(statement);
        } else if (words[0] == "objects") {
            for (const Statement& object : statements_of(statement.below)) {
                read_object(object);
            }
        } else {
            file_.complain(statement, "here begins a sheet, frames or objects");
        }
    }
    // This waits until the whole file is read, because its framesets take the first free numbers;
    // earlier, they could occupy one that a later line asks for. It also makes sure that objects_
    // is not empty and that set 0 exists, on which write() relies.
    add_battler_rows();
}

// Draws the sketch of each line, appends its tiles to the sheet and makes one set of it. With TILE
// at 8, "flame 16" and then "wave 32x16" on an empty sheet give flame the tiles 0 to 3 and wave
// the tiles 4 to 11. The set of wave has 4 columns and 2 rows and begins at -16, -8, so the
// picture is centred on its point.
void BattleThings::read_sheet(const Statement& sheet, const SketchBook& sketches) {
    const std::vector<std::string_view> words = words_of(sheet);
    const int number = file_.number(sheet, words[2]);
    if (number < 1 || number > SHEETS) {
        file_.complain(sheet, "sheets have numbers up to 39");
        return;
    }
    kit_.names.add("gfx", std::string(words[1]), number);
    Bytes& tiles = sheets_[static_cast<std::size_t>(number)];
    for (const Statement& line : statements_of(sheet.below)) {
        const std::vector<std::string_view> said = words_of(line);
        const Sketch* sketch = sketches.find(said[0]);
        // Without an x, substr takes the whole word and the picture is square. A size that is no
        // number becomes -1 and fails the comparison with TILE.
        const std::size_t by = said.back().find('x');
        const int width = number_word(said.back().substr(0, by));
        const int height = by == said.back().npos ? width : number_word(said.back().substr(by + 1));
        if (!sketch || said.size() != 2 || width < TILE || height < TILE || width % TILE != 0 ||
            height % TILE != 0 || std::max(width, height) > Mask::SIDE) {
            file_.complain(line, "a line is a sketch and its size: flame 16 or wave 32x16");
            continue;
        }
        PixelBuffer picture(width, height);
        // The sketch is drawn at the longer side and cut to the upper left part: for 32x16 it is
        // drawn at 32, and only the upper 16 rows are kept.
        picture.blit(sketch->front(std::max(width, height)), {0, 0, width, height}, 0, 0);
        // Counted before the new tiles go in, so this is the place of the picture's first tile
        // within its sheet.
        const int first = static_cast<int>(tiles.size()) / VellTiles::TILE_BYTES;
        const Bytes more = VellTiles::encode_tiles(picture);
        tiles.insert(tiles.end(), more.begin(), more.end());
        // Pictures go by the name of their sketch, whatever the sheet. Drawing a sketch again
        // points the name at the newer set, while frames that were read before keep the set number
        // they have already copied.
        pictures_[std::string(said[0])] = {
            number, first, add_set(first, width / TILE, height / TILE, -width / 2, -height / 2)};
    }
}

// Adds one entry to the table of sets and its sprites to a separate block, joined by a label, and
// returns the number of the set. A sprite is its y, its x, a tile and 0. Tiles count from 0 in
// each set, since the entry carries first_tile. With 4 columns and 2 rows, the sprite in column 2
// of row 1 shows tile 1 * 4 + 2 = 6 row by row, but 2 * 2 + 1 = 5 column by column.
int BattleThings::add_set(int first_tile, int columns, int rows, int left, int top,
                          bool by_columns) {
    const std::string label = "anims.set." + std::to_string(set_count_);
    sets_.add({first_tile, columns * rows});
    sets_.add_near(label);
    sprites_.mark(label);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            const int tile = by_columns ? column * rows + row : row * columns + column;
            sprites_.add({top + row * TILE, left + column * TILE, tile, 0});
        }
    }
    return set_count_++;
}

// Stores a stream under the number that is asked for, or for -1 under the first free one from 132
// on. If a line asks for a number that is taken, the older stream stays; the number is still
// returned, so that the caller can record its frames.
int BattleThings::add_frameset(const Statement* told, Bytes stream, int number) {
    // The body runs at most once: a free number skips it, and the search inside ends on a free
    // one.
    while (number < 0 || framesets_.contains(number)) {
        if (number >= 0 && told) {
            file_.complain(*told, format_text("the number %d is taken", number));
            return number;
        }
        // The game's own routines know the low numbers.
        constexpr int FIRST_FREE = 132;
        number = FIRST_FREE;
        while (framesets_.contains(number)) {
            ++number;
        }
    }
    if (number >= FRAMESETS) {
        kit_.complain("battle/things.txt has too many frames.");
    }
    framesets_[number] = std::move(stream);
    return number;
}

// Builds pairs of a set number and a time byte, closed by one ending byte. If flame is set 5,
// "flame 4 mirrored again" becomes 5, 67, 0xFE: the time is stored less one, as 3, and mirrored
// adds 64. The words of all lines are joined first, so a pair may run over a line break.
void BattleThings::read_frames(const Statement& frames) {
    const std::vector<std::string_view> head = words_of(frames);
    std::vector<std::string_view> words;
    for (const SourceLine& line : frames.below) {
        const std::vector<std::string_view> more = words_of(line.text);
        words.insert(words.end(), more.begin(), more.end());
    }
    Bytes stream;
    int sheet = 0;
    for (std::size_t i = 0; i < words.size(); ++i) {
        constexpr std::pair<std::string_view, int> ENDS[] = {
            {"again", AGAIN}, {"stays", STAYS}, {"gone", GONE}};
        const auto* end =
            std::ranges::find(ENDS, words[i], &std::pair<std::string_view, int>::first);
        if (end != std::end(ENDS)) {
            stream.push_back(static_cast<std::uint8_t>(end->second));
            break;
        }
        const auto picture = pictures_.find(words[i]);
        const int time = i + 1 < words.size() ? number_word(words[i + 1]) : -1;
        // Times from 1 to 64 are stored as 0 to 63, which leaves the two upper bits of the byte to
        // the flips.
        constexpr int LONGEST = 64, MIRRORED = 64, UPSIDE_DOWN = 128;
        if ((picture == pictures_.end() && words[i] != "nothing") || time < 1 || time > LONGEST) {
            file_.complain(frames,
                           std::string(words[i]) + " is no picture with the time that it is shown");
            break;
        }
        int flips = 0;
        // The first step moves i on to the time, and each flip moves it one further. It stops on
        // the last word that was used, so the outer loop goes on with the next picture or ending.
        for (++i; i + 1 < words.size(); ++i) {
            if (words[i + 1] == "mirrored") {
                flips |= MIRRORED;
            } else if (words[i + 1] == "upside_down") {
                flips |= UPSIDE_DOWN;
            } else {
                break;
            }
        }
        stream.push_back(
            static_cast<std::uint8_t>(picture == pictures_.end() ? NOTHING : picture->second.set));
        stream.push_back(static_cast<std::uint8_t>((time - 1) | flips));
        if (picture != pictures_.end()) {
            // The row of an object has one byte for its sheet, so its frames cannot mix sheets.
            // Frames that show only "nothing" keep sheet 0.
            if (sheet != 0 && sheet != picture->second.sheet) {
                file_.complain(frames, "all pictures of an object come from one sheet");
            }
            sheet = picture->second.sheet;
        }
    }
    // The last byte alone proves no ending: a time of 64 with both flips is 63 + 64 + 128 = 255,
    // the same as STAYS. Pairs always make an even length, so an odd one shows that an ending byte
    // was added.
    if (stream.empty() || stream.back() < GONE || stream.size() % 2 == 0) {
        file_.complain(frames, "frames end with again, stays or gone");
    }
    const int number = add_frameset(&frames, std::move(stream),
                                    head.size() > 2 ? file_.number(frames, head[2]) : -1);
    frames_[std::string(head[1])] = {number, sheet};
}

// Makes a row of six bytes: flags, line, frameset, routine, colour and sheet. The sheet comes from
// the frames, so the object's own line does not name it.
void BattleThings::read_object(const Statement& object) {
    constexpr int MIRROR_PLACE = 1, MIRROR_PICTURE = 0x20, BEHIND = 0x80;
    // When the foe acts, a height is taken from the line on which both creatures are alike.
    constexpr int MIDDLE = 132;
    constexpr std::pair<std::string_view, int> LINES[] = {
        {"above", 92}, {"below", 174}, {"thrown", 112}, {"falls", 255}};
    std::vector<std::string_view> words = words_of(object);
    int number = words.size() > 1 ? number_word(words[1]) : -1;
    // The number is optional. Cutting it out leaves the frames, the movement and the colour at 1,
    // 2 and 3 in either case.
    if (number >= 0) {
        words.erase(words.begin() + 1);
    }
    // A line that is too short gets failing values here, so words that do not exist are not read
    // and one check below covers every case.
    const auto frames = words.size() < 4 ? frames_.end() : frames_.find(words[1]);
    const int routine = words.size() < 4 ? -1 : place_of(ROUTINES, words[2]);
    const int colour = words.size() < 4 ? -1 : place_of(COLOURS, words[3]);
    if (frames == frames_.end() || routine < 0 || colour < 0) {
        file_.complain(object, "an object has a name, frames, a movement and a colour");
        return;
    }
    // The flags begin as 0x21, and the words change them from left to right: upright leaves 0x01,
    // and behind makes 0xA1. Since everywhere clears them all, a behind in front of it is lost,
    // while one after it gives 0x80.
    int flags = MIRROR_PLACE | MIRROR_PICTURE, line = MIDDLE;
    for (std::size_t i = 4; i < words.size(); ++i) {
        const auto* height =
            std::ranges::find(LINES, words[i], &std::pair<std::string_view, int>::first);
        if (height != std::end(LINES)) {
            line = height->second;
        } else if (words[i] == "upright") {
            flags &= ~MIRROR_PICTURE;
        } else if (words[i] == "behind") {
            flags |= BEHIND;
        } else if (words[i] == "everywhere") {
            flags = 0;
        } else {
            file_.complain(object, "nobody knows " + std::string(words[i]));
        }
    }
    // Tries the numbers from 10 upwards against the objects read so far: with 10 and 11 in use,
    // the third round gives 12. An object with its own number skips the loop.
    for (int free = 10; number < 0; ++free) { // those before have numbers of their own
        number = objects_.contains(free) ? -1 : free;
    }
    const auto& [frameset, sheet] = frames->second;
    objects_[number] = {static_cast<std::uint8_t>(flags),    static_cast<std::uint8_t>(line),
                        static_cast<std::uint8_t>(frameset), static_cast<std::uint8_t>(routine),
                        static_cast<std::uint8_t>(colour),   static_cast<std::uint8_t>(sheet)};
    kit_.names.add("obj", std::string(words[0]), number);
}

/// The lowest rows of the enemy and the highest of the player's creature, which the game lifts out
/// of their pictures so that they can move.
void BattleThings::add_battler_rows() {
    constexpr int FEET = 40, HEAD = 41, ENEMY = 7, PLAYER = 6, FIRST = 184;
    constexpr std::uint8_t ENEMYS = 0, PLAYERS = 1;
    for (int rows = 1; rows <= 2; ++rows) {
        // The feet are 7 tiles wide and grow upwards, beginning at 0 for one row and at -TILE for
        // two; the heads are 6 wide and begin at 0 in both cases. Tiles run by columns, so with
        // two rows column 0 has the tiles 0 and 1, and column 1 has 2 and 3.
        const int feet = add_set(0, ENEMY, rows, -ENEMY * TILE / 2, (1 - rows) * TILE, true);
        const int head = add_set(0, PLAYER, rows, -PLAYER * TILE / 2, 0, true);
        const auto stand = [&](int set) {
            // One set with the time byte 0, then STAYS. No line of the file asks for this
            // frameset, so there is no statement to pass and the number is left open.
            return static_cast<std::uint8_t>(
                add_frameset(nullptr, {static_cast<std::uint8_t>(set), 0, STAYS}, -1));
        };
        // One row makes the objects 184 and 185, two rows 186 and 187, the last places in the
        // table. Their sheets, 40 and 41, lie above those that the file can fill.
        const int object = FIRST + (rows - 1) * 2;
        objects_[object] = {0, 0, stand(feet), 0, ENEMYS, FEET};
        objects_[object + 1] = {0, 0, stand(head), 0, PLAYERS, HEAD};
    }
}

// Places five tables whose entry counts do not depend on the file, since an entry carries no
// number and is known only by its position. Call it once: it pads sets_, appends the sprites and
// gives the block away.
void BattleThings::write() {
    // The keys of a map are sorted, so the last one is the highest object number. If either limit
    // is passed, none of the tables is placed.
    if (set_count_ > SETS || objects_.rbegin()->first >= OBJECTS) {
        kit_.complain("battle/things.txt has too many pictures or objects.");
        return;
    }
    KitBlock gfx;
    for (std::size_t number = 0; number < sheets_.size(); ++number) {
        const Bytes& tiles = sheets_[number];
        // Sheet 0 cannot be told and stays empty, yet it is placed, because all other sheets
        // without tiles point to it with a count of 0.
        const std::string label = "anims.sheet." + std::to_string(tiles.empty() ? 0 : number);
        if (!tiles.empty() || number == 0) {
            kit_.place(label, lz_encode(tiles));
        }
        gfx.add(static_cast<int>(tiles.size()) / VellTiles::TILE_BYTES);
        gfx.add_far(label);
    }
    kit_.place("@battle_anims.object_gfx", std::move(gfx));

    // Spare entries borrow the first sprite of set 0, so each of them points to something that
    // exists.
    for (int number = set_count_; number < SETS; ++number) {
        sets_.add({0, 1});
        sets_.add_near("anims.set.0");
    }
    // The sprites may follow only now, when the table has all its 216 entries; earlier, they would
    // lie between them.
    sets_.add(sprites_);
    kit_.place("@battle_anims.oam_sets", std::move(sets_));

    // Whatever nobody has drawn is gone at once.
    KitBlock table, streams;
    streams.mark("anims.frames.none");
    streams.add(GONE);
    for (int number = 0; number < FRAMESETS; ++number) {
        const auto stream = framesets_.find(number);
        // Numbers that no frames took share the one stream that holds just GONE. The table and the
        // streams grow side by side and are joined after the loop, for the same reason as the
        // sets.
        const std::string label =
            "anims.frames." + (stream == framesets_.end() ? "none" : std::to_string(number));
        table.add_near(label);
        if (stream != framesets_.end()) {
            streams.mark(label);
            streams.add(stream->second);
        }
    }
    table.add(streams);
    kit_.place("@battle_anims.framesets", std::move(table));

    KitBlock rows, sine;
    for (int number = 0; number < OBJECTS; ++number) {
        const auto object = objects_.find(number);
        // An unused number still gets its six bytes, so that later rows keep their places: row 12
        // begins at byte 72.
        rows.add(object == objects_.end() ? Bytes{0, 0, 0, 0, 0, 0} : object->second);
    }
    kit_.place("@battle_anims.objects", std::move(rows));
    // The steps are words because the peak, 256, does not fit into a byte.
    for (const int step : WAVE) {
        sine.add_word(step);
    }
    kit_.place("@battle_anims.sine", std::move(sine));
}

} // namespace tavrel
