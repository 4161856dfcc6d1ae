#pragma once

#include <cstdint>
#include <vector>

#include "cartridge_kit/kit_block.h"
#include "game/core/bytes.h"

namespace tavrel {

/// The command bytes of second-generation sound programs, as the kit writes them.
enum class SoundCommand : std::uint8_t {
    OCTAVE = 0xD0, ///< to $D7, the lowest
    NOTE_TYPE = 0xD8,
    TEMPO = 0xDA,
    DUTY = 0xDB,
    VOLUME = 0xDC,
    SWEEP = 0xDD,
    DUTY_PATTERN = 0xDE,
    TOGGLE_EFFECT_NOTES = 0xDF,
    SLIDE = 0xE0,
    VIBRATO = 0xE1,
    MUSIC_DRUMS = 0xE3,
    MUSIC_RESTS = 0xEC,
    MUSIC_PLAYS_ON = 0xED,
    PANNING = 0xEF,
    EFFECT_DRUMS = 0xF0,
    JUMP = 0xFC,
    LOOP = 0xFD,
    CALL = 0xFE,
    RETURN = 0xFF,
};

/// The program of one channel while it is being written. Addresses in it count from its own start.
class ChannelProgram {
public:
    explicit ChannelProgram(int channel = 0) : channel_(channel) {}

    int channel() const { return channel_; }
    int size() const { return static_cast<int>(bytes_.size()); }

    void put(int byte) { bytes_.push_back(static_cast<std::uint8_t>(byte)); }
    void put(SoundCommand command) { put(static_cast<int>(command)); }
    template <typename... Operands>
    void put(SoundCommand command, Operands... operands) {
        put(command);
        (put(operands), ...);
    }

    /// An address operand. One that is not known yet is set later, by its place in the program.
    int put_address(int target = 0);
    void set_address(int place, int target);

    /// Adds another program, such as a phrase to be called, and answers where it begins.
    int append(const ChannelProgram& other);

    Bytes at(int address) const;
    const std::vector<int>& addresses() const { return addresses_; }

    /// The program for a cartridge, which finds a place for it by itself.
    KitBlock block(const std::string& label) const;

private:
    int channel_;
    Bytes bytes_;
    std::vector<int> addresses_; ///< places of all address operands
};

/// A sound with all its channels, ready to be placed anywhere in a bank.
struct SoundProgram {
    std::vector<ChannelProgram> channels;

    int size() const;

    /// The sound as it stands at a bank address: its header first.
    Bytes at(int address) const;

    /// The same for a cartridge.
    KitBlock block(const std::string& label) const;
};

} // namespace tavrel
