#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/result.h"
#include "game/rom/rom_file.h"

namespace tavrel {

/// What a text needs to know of the running game. Whatever is missing stays in the text as a
/// marker, to be filled later.
struct TextContext {
    int generation = 2;  ///< 1 selects the first generation's command numbering
    bool ostrin = false; ///< the third first-generation edition cries with another voice

    /// The bytes of a text in another bank, from its first one. They must stay where they are until
    /// decode() has returned.
    std::function<ByteView(BankedAddress)> far;

    std::unordered_map<int, std::string> ram, decimals; ///< by address
    std::unordered_map<int, std::string> buffers;       ///< by number
    int weekday = 0;                                    ///< 0 is Sunday; any number will do
    std::optional<std::string> player, rival, mom, tarsel, dravel, enemy, target, user;

    const CartridgeWords* words = &CartridgeWords::usual(); ///< the edition's; they must live on
};

/// A text made ready for display. After a failure it holds what was read before.
struct DecodedText : Result {
    std::string text;
    std::int64_t bytes = 0; ///< the place just past the last byte read
    bool prompt = false;    ///< the text ends by waiting for a button
    bool stop = false;      ///< machine code follows
    int command = -1;       ///< what a failure met: an unknown command or a facility's code
};

/// A sound or a pause within a text.
struct TextBeat {
    int at = 0; ///< how many characters of the text come before it
    bool pause = false;
    int id = 0;       ///< a sound effect, or the species that cries
    bool cry = false; ///< otherwise a sound effect
    bool wait = true; ///< printing goes on once the sound has ended
    bool operator==(const TextBeat&) const = default;
};

struct SplitText {
    std::string text;             ///< without sounds and pauses
    std::vector<TextBeat> sounds; ///< in the text's order
    std::vector<TextBeat> beats;  ///< the sounds and the pauses
};

/// Running text of both generations: not plain strings but small programs that print, insert names
/// and numbers, jump to other banks, play sounds and wait for buttons. decode() runs one into a
/// single display text; the other functions fill in what was not known at that time.
namespace Gen2TextStream {

/// Marks in a display text, one character each; mark_character() gives it for comparisons.
inline constexpr std::string_view PAGE_BREAK = "\uE000";   ///< a button, then a new page
inline constexpr std::string_view SCROLL_BREAK = "\uE001"; ///< a button, then one line up
inline constexpr std::string_view SCROLL_NOWAIT_BREAK = "\uE002";
inline constexpr std::string_view PROMPT_BREAK = "\uE003"; ///< a button, then at once a clear box
inline constexpr std::string_view SOUND_MARK = "\uE004"; ///< a sound character follows; text waits
inline constexpr std::string_view CRY_MARK = "\uE005";   ///< likewise, for a species' cry
inline constexpr std::string_view PLAY_MARK = "\uE006"; ///< a sound character follows; text goes on
inline constexpr std::string_view PAUSE_MARK = "\uE007";
inline constexpr int PAUSE_FRAMES = 30;

/// A sound character is this plus the number of the sound or species.
inline constexpr char32_t SOUND_BASE = 0xE100;

constexpr char32_t mark_character(std::string_view mark) {
    return static_cast<char32_t>((mark[0] & 0x0F) << 12 | (mark[1] & 0x3F) << 6 | (mark[2] & 0x3F));
}

/// How markers for values in memory begin; each ends with ">".
inline constexpr std::string_view RAM_MARKER = "<RAM_", NUMBER_MARKER = "<NUM_",
                                  BUFFER_MARKER = "<BUFFER_";

inline constexpr int TX_START = 0x00, TX_RAM = 0x01, TX_BCD = 0x02, TX_MOVE = 0x03, TX_BOX = 0x04,
                     TX_LOW = 0x05, TX_PROMPT_BUTTON = 0x06, TX_SCROLL = 0x07, TX_START_ASM = 0x08,
                     TX_DECIMAL = 0x09, TX_PAUSE = 0x0A, TX_DOTS = 0x0C, TX_WAIT_BUTTON = 0x0D,
                     TX_STRINGBUFFER = 0x14, TX_DAY = 0x15, TX_FAR = 0x16, GEN1_TX_FAR = 0x17,
                     TX_END = 0x50;

/// A context that knows nothing but the words of a cartridge.
inline TextContext in_words(const CartridgeWords& words) {
    TextContext context;
    context.words = &words;
    return context;
}

/// Runs the text at an offset of the data. To learn where a text ends and which far texts it names
/// without having those, pass a `far` that notes the address and answers a lone TX_END.
DecodedText decode(ByteView data, std::int64_t offset = 0, const TextContext& context = {});

/// Fills every marker for which the context has a value. An empty one takes its marker away.
std::string fill_context(std::string_view text, const TextContext& context);

/// A mark with its sound character, to be put into a text.
std::string sound_token(int id, std::string_view mark = SOUND_MARK);

SplitText split_sounds(std::string_view text);
inline std::string strip_sounds(std::string_view text) {
    return split_sounds(text).text;
}

/// "SUN", "MON", "TUES" and so on, for any number.
std::string_view weekday_name(int day);

inline bool is_gen1(const TextContext& context) {
    return context.generation == 1;
}

} // namespace Gen2TextStream

} // namespace tavrel
