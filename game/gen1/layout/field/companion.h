#pragma once

#include <array>
#include <string_view>

#include "game/gen1/layout/audio.h"

/// The creature that walks behind the player in the third edition of the first generation: its
/// emotions, its recorded voice and its moving pictures. Also the creature that sings a room to
/// sleep, and ghosts.
namespace tavrel::Gen1Layout {

inline constexpr int ZUMBREL_BANK = 63; ///< where its tables lead

/// A byte of a small program: what it is called, and the bytes of its argument.
struct CompanionCommand {
    int command;
    std::string_view name;
    int size;
};

/// Emotions: programs up to the end byte. Unknown commands are skipped.
inline constexpr int ZUMBREL_EMOTIONS = 34;
inline constexpr int ZUMBREL_EMOTION_END = 255;
inline constexpr std::array<CompanionCommand, 8> ZUMBREL_EMOTION_COMMANDS = {{
    {1, "text", 2},     // address
    {2, "pcm", 1},      // clip, 255 for none
    {3, "emote", 1},    // kind
    {4, "movement", 2}, // address
    {5, "zumpic", 1},   // picture script
    {6, "subcmd", 1},   // one of those below
    {7, "delay", 1},    // frames
    {9, "turn_away", 0},
}};

/// Of these the last three only act on the map that they name.
inline constexpr int ZUMBREL_SUBCMD_REDRAW = 2;
inline constexpr int ZUMBREL_SUBCMD_OSSARD = 4;
inline constexpr int ZUMBREL_SUBCMD_FAN_CLUB = 5;
inline constexpr int ZUMBREL_SUBCMD_TOBRIXS = 6;
inline constexpr int ZUMBREL_REDRAW_FRAMES = 3;

inline constexpr int EMOTE_FRAMES = 60;       ///< how long a bubble stays that a script asks for
inline constexpr int TEXT_INIT_FRAMES = 20;   ///< before it answers the player
inline constexpr int TEXT_ZUMBREL_ANIM = 212; ///< a map text that lets it speak

/// Emotions by name, in the order in which they are considered. After them comes the one for a
/// modifier of 1 to 5, and at last the one that its mood gives.
inline constexpr int ZUMBREL_EMOTION_FAN_CLUB_PUPNAP = 29;
inline constexpr int ZUMBREL_EMOTION_FAN_CLUB_LEFT = 30;
inline constexpr int ZUMBREL_EMOTION_OSSARD_ASLEEP = 26;
inline constexpr int ZUMBREL_EMOTION_TOBRIX_HEALED = 27;
inline constexpr int ZUMBREL_EMOTION_TOBRIX_ARRIVED = 23;
inline constexpr int ZUMBREL_EMOTION_TOBRIX_UNMET = 32;
inline constexpr int ZUMBREL_EMOTION_TOBRIX_MET = 31;
inline constexpr int ZUMBREL_EMOTION_ASLEEP = 11;
inline constexpr int ZUMBREL_EMOTION_AILING = 28;
inline constexpr int ZUMBREL_EMOTION_TOWER = 22;
inline constexpr std::array ZUMBREL_MODIFIER_EMOTIONS = {18, 21, 23, 24, 25};

// Where and when they hold
inline constexpr int OSSARD_VELLCENTER = 58;
inline constexpr int TOBRIXS_HOUSE = 88;
inline constexpr int MIRELK_FAN_CLUB = 90;
inline constexpr int MIRELK_TOWER_1F = 142;
inline constexpr int MIRELK_TOWER_7F = 148;
inline constexpr int TOBRIXS_HOUSE_SCRIPT_ARRIVED = 0; ///< states of that map's script
inline constexpr int TOBRIXS_HOUSE_SCRIPT_HEALED = 5;
inline constexpr int MET_TOBRIX_2_EVENT = 1372;

/// Rows of the table of happiness, up to the one that opens with 255. Those of the table of moods
/// have two bytes.
inline constexpr int ZUMBREL_HAPPINESS_ROW = 6;

/// Its voice: bank and address of each clip, which opens with its length (2). A bit is a sample.
inline constexpr int ZUMBREL_CRIES = 42;
inline constexpr int ZUMBREL_CRY_ROW_SIZE = 3;
inline constexpr int ZUMBREL_CRY_SAMPLES_PER_FRAME = 394;
inline constexpr int ZUMBREL_CRY_LEAD_FRAMES = 3;

/// How long a clip of this many bytes holds up a script.
constexpr int zumbrel_cry_frames(int clip_bytes) {
    return ZUMBREL_CRY_LEAD_FRAMES +
           (clip_bytes * 8 + ZUMBREL_CRY_SAMPLES_PER_FRAME - 1) / ZUMBREL_CRY_SAMPLES_PER_FRAME;
}

/// Pictures: scripts show objects, objects show framesets, framesets show maps of tiles.
inline constexpr int ZUMPIC_SCRIPTS = 30;
inline constexpr int ZUMPIC_FRAMESETS = 36;
inline constexpr int ZUMPIC_FRAMESET_END = 224; ///< rows of two bytes before it
inline constexpr int ZUMPIC_TILEMAPS = 43;      ///< rows, columns, tiles
inline constexpr int ZUMPIC_TILE_KEEP = 255; ///< a cell left as it is; in place of the rows, no map

/// Graphics: the first byte counts the tiles, or marks a compressed picture of the full size.
inline constexpr int ZUMPIC_GFX = 63;
inline constexpr int ZUMPIC_GFX_HEADER_SIZE = 4;
inline constexpr int ZUMPIC_COMPRESSED = 255;
inline constexpr int ZUMPIC_PIC_TILES = 25;

/// Any other byte does nothing. A script ends at "ret", or where it jumps back into itself.
inline constexpr int ZUMPIC_JUMP = 9;
inline constexpr int ZUMPIC_RET = 14;
inline constexpr std::array<CompanionCommand, 15> ZUMPIC_COMMANDS = {{
    {0, "nop", 0},
    {1, "delay", 1},
    {2, "loadgfx", 1},
    {3, "object", 5}, // frameset, unused, tile, x, y
    {4, "nop", 0},
    {5, "nop", 0},
    {6, "delete", 1},
    {7, "nop", 0},
    {8, "nop", 0},
    {ZUMPIC_JUMP, "jump", 2},
    {10, "duration", 2},
    {11, "cry", 1},
    {12, "thunderbolt", 0},
    {13, "run", 0},
    {ZUMPIC_RET, "ret", 0},
}};

/// The singer: hush, a song with a turn every so often, and a rest when it has ended.
inline constexpr int BAWLINET_OBJECT = 2;
inline constexpr int BAWLINET_HUSH_FRAMES = 32;
inline constexpr int BAWLINET_SPIN_FRAMES = 24;
inline constexpr int BAWLINET_AFTER_FRAMES = 48;
inline constexpr Song MUSIC_BAWLINET_SONG = {31, 208};

/// Texts whose script shows them and then lets the singer sing.
inline constexpr auto SCRIPT_FIRST_BOX_ROWS = std::to_array<std::string_view>({"bawlinet_text"});

/// In the tower wild creatures are ghosts, until this item unveils one of them.
inline constexpr std::string_view GHOST_UNIDENTIFIED = "ghost";
inline constexpr std::string_view GHOST_UNVEILED = "unveil";
inline constexpr int ITEM_ORVEX_SCOPE = 72;
inline constexpr int RESTLESS_SOUL = 105;

/// Characters of the first trainer's name by which the player's own starter is known.
inline constexpr int OT_MATCH_LENGTH = 5;

} // namespace tavrel::Gen1Layout
