/*
 * Finds out which song some map scripts start, and how, by following their machine code. A small
 * walker keeps the few registers that matter and notes what they hold when a known routine is
 * called or the fade is stored. Addresses loaded into DE wait until the next unknown call or the
 * return gives them a channel. The outcome is one record for each routine that the edition has.
 */
#include "game/gen1/importer/sound/alternate_music.h"

#include <optional>

#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/script/opcodes.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

struct Routine {
    const char* name;
    // Points to the member with the routine's offset; the name beside it becomes the key in the
    // result.
    LayoutNumber Places::*place;
};
constexpr Routine ROUTINES[] = {
    {"music_rival_start", &Places::music_rival_start},
    {"music_rival_tempo", &Places::music_rival_tempo},
    {"music_rival_start_tempo", &Places::music_rival_start_tempo},
    {"music_cities1_tempo", &Places::music_cities1_tempo},
};

/// Follows such a routine, which loads a song's number and then other places in it for some
/// channels.
class MusicWalk {
public:
    // Keeps references, so the cartridge and the layout must outlive the walk. A nested walk does
    // not start another.
    MusicWalk(const RomFile& rom, const LayoutProfile& layout, bool nested = false)
        : rom_(rom), layout_(layout), nested_(nested) {}

    void run(int at) {
        // The cap ends walks that a backward jump would keep in a circle.
        for (int step = 0; step < ALTERNATE_MUSIC_STEP_CAP && at >= 0; ++step) {
            at = follow(at);
        }
    }

    // Moves the pointers out, and so can only be called on a walk that is given up.
    Record record() && {
        return {{"bank", bank_},
                {"id", id_},
                {"pointers", std::move(pointers_)},
                {"fade_frames", fade_},
                {"delay_frames", delay_}};
    }

private:
    /// The next instruction, or -1 at the end.
    int follow(int at) {
        // Both readings of the operand are taken in advance; the opcode decides which one counts.
        const int byte = rom_.u8(at + 1), word = rom_.u16le(at + 1);
        switch (rom_.u8(at)) {
            case SCRIPT_LD_A:
                a_ = byte;
                return at + 2;
            case SCRIPT_LD_C:
                c_ = byte;
                return at + 2;
            case SCRIPT_LD_DE:
                waiting_ = word;
                return at + 3;
            // Loading HL begins a new run over the channels, whatever address is loaded.
            case SCRIPT_LD_HL:
                channel_ = 0;
                return at + 3;
            case SCRIPT_LD_MEM_A:
                // Stores to other addresses leave the fade unchanged.
                fade_ = word == layout_.audio_fade_reload ? a_ : fade_;
                return at + 3;
            case SCRIPT_JR:
                // Counts from the end of the two-byte jump: a distance of $FE is -2 and leads back
                // to the jump itself.
                return at + 2 + RomFile::signed_byte(byte);
            case SCRIPT_CALL:
                call(at, word);
                return at + 3;
            case SCRIPT_JP:
                // A jump to a routine works like a call followed by a return, so the walk ends
                // here.
                call(at, word);
                return -1;
            case SCRIPT_RET:
                place_channel();
                return -1;
            default:
                // Takes the opcode for one byte long. An instruction with operands needs a case of
                // its own, or its operands would be read as opcodes.
                return at + 1;
        }
    }

    void call(int at, int target) {
        if (target == layout_.play_music) {
            bank_ = c_;
            id_ = a_;
        } else if (target == layout_.delay_frames) {
            // The routine takes its number of frames from C, as the one above takes the bank.
            delay_ = c_;
        } else if (!nested_ && banked(RomFile::bank_of(at), target) == layout_.music_rival_start) {
            // Takes over the song and its pointers, but neither the fade nor the delay. The bank
            // of the calling code completes the target, which is only an address.
            MusicWalk inner(rom_, layout_, true);
            inner.run(layout_.music_rival_start);
            bank_ = inner.bank_;
            id_ = inner.id_;
            pointers_ = std::move(inner.pointers_);
        } else {
            place_channel();
        }
    }

    void place_channel() {
        // Without a waiting address the channel does not advance. Two loads of DE, each followed
        // by a call, fill channels 0 and 1.
        if (waiting_) {
            pointers_.push_back(List{channel_++, *waiting_});
            waiting_.reset();
        }
    }

    const RomFile& rom_;
    const LayoutProfile& layout_;
    const bool nested_;
    int a_ = 0, c_ = 0, channel_ = 0;
    std::optional<int> waiting_; ///< an address that no channel has yet
    // The bank and id stay at -1 if no song is played, and import_audio reports an id below 0.
    int bank_ = -1, id_ = -1, fade_ = 0, delay_ = 0;
    List pointers_;
};

} // namespace

Record read_alternate_music(const RomFile& rom, const LayoutProfile& layout) {
    Record music;
    for (const Routine& routine : ROUTINES) {
        // A routine that the edition lacks gets no entry.
        if (layout.*routine.place > 0) {
            MusicWalk walk(rom, layout);
            walk.run(layout.*routine.place);
            music[routine.name] = std::move(walk).record();
        }
    }
    return music;
}

} // namespace tavrel::Gen1Import
