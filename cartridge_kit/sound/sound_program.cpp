/*
 * Keeps channel programs movable until their address is known. A program holds addresses counted
 * from its own start and remembers where they stand; they are moved either by adding a bank
 * address or by handing the places to a KitBlock as fixups. A whole sound is a header of three
 * bytes a channel, followed by the programs in the same order.
 */
#include "cartridge_kit/sound/sound_program.h"

namespace tavrel {
namespace {

// A byte for channel and count, then an address of two bytes.
constexpr int HEADER_ENTRY = 3;

void put_word(Bytes& bytes, std::size_t place, int word) {
    bytes[place] = static_cast<std::uint8_t>(word);
    bytes[place + 1] = static_cast<std::uint8_t>(word >> 8);
}

} // namespace

// The two zeros make room that set_address overwrites; the place returned is what it needs later.
int ChannelProgram::put_address(int target) {
    const int place = size();
    addresses_.push_back(place);
    put(0);
    put(0);
    set_address(place, target);
    return place;
}

void ChannelProgram::set_address(int place, int target) {
    put_word(bytes_, static_cast<std::size_t>(place), target);
}

// The other program's addresses are moved to its new start, and their places are noted so that
// they move again with this one. Appended at 10, a target of 4 becomes 14 and its place 6 becomes
// 16.
int ChannelProgram::append(const ChannelProgram& other) {
    const int start = size();
    const Bytes moved = other.at(start);
    bytes_.insert(bytes_.end(), moved.begin(), moved.end());
    for (const int place : other.addresses_) {
        addresses_.push_back(start + place);
    }
    return start;
}

// Works on a copy, so one program can be placed at several addresses.
Bytes ChannelProgram::at(int address) const {
    Bytes placed = bytes_;
    for (const int place : addresses_) {
        const auto i = static_cast<std::size_t>(place);
        put_word(placed, i, (placed[i] | placed[i + 1] << 8) + address);
    }
    return placed;
}

KitBlock ChannelProgram::block(const std::string& label) const {
    KitBlock block(bytes_);
    block.labels[label] = 0;
    for (const int place : addresses_) {
        const auto i = static_cast<std::size_t>(place);
        block.fixups.push_back(
            {i, KitBlock::Part::NEAR_ADDRESS, label, bytes_[i] | bytes_[i + 1] << 8});
    }
    return block;
}

int SoundProgram::size() const {
    int size = 0;
    for (const ChannelProgram& channel : channels) {
        size += HEADER_ENTRY + channel.size();
    }
    return size;
}

Bytes SoundProgram::at(int address) const {
    const std::size_t count = channels.size();
    Bytes sound(HEADER_ENTRY * count);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t last = i == 0 ? count - 1 : 0; // only the first entry tells how many
        // Four channels 0 to 3 give C0, 01, 02 and 03 as the first bytes of their entries.
        sound[HEADER_ENTRY * i] =
            static_cast<std::uint8_t>(last << 6 | static_cast<std::size_t>(channels[i].channel()));
        // The sound grows with each program, so its present end is where the next one begins:
        // 0x400C for the first of four at 0x4000.
        const int program = address + static_cast<int>(sound.size());
        put_word(sound, HEADER_ENTRY * i + 1, program);
        const Bytes bytes = channels[i].at(program);
        sound.insert(sound.end(), bytes.begin(), bytes.end());
    }
    return sound;
}

KitBlock SoundProgram::block(const std::string& label) const {
    KitBlock header, voices;
    header.mark(label);
    for (const ChannelProgram& channel : channels) {
        const std::string voice = label + "." + std::to_string(channel.channel());
        // Worked out before the entry is added, while an empty header still marks the first
        // channel.
        const std::size_t others = header.size() == 0 ? channels.size() - 1 : 0;
        header.add(static_cast<int>(others << 6) | channel.channel());
        header.add_near(voice);
        voices.add(channel.block(voice));
    }
    header.add(voices);
    return header;
}

} // namespace tavrel
