#pragma once

#include <string>
#include <vector>

#include "game/audio/vell_apu.h"
#include "game/core/sound/sound.h"
#include "game/core/sound/sound_assets.h"

namespace tavrel {

/// One channel of a sound as a test writes it: where it plays and its program's bytes.
struct TestChannel {
    int channel;
    Bytes program;
};

/// A bank in the making. Programs are laid one after the other from $5000 on, so that a test can
/// tell their addresses; headers of the second generation from $4800 on.
class TestBank {
public:
    static constexpr int FIRST_PROGRAM = 0x5000;

    explicit TestBank(int bank = 0x3A) : bank_(bank) {}

    /// Puts bytes at a bank address.
    void put(int address, const Bytes& bytes) {
        for (std::size_t i = 0; i < bytes.size(); ++i) {
            bytes_[static_cast<std::size_t>(address - 0x4000) + i] = bytes[i];
        }
    }

    int add_program(const Bytes& program) {
        const int address = next_program_;
        put(address, program);
        next_program_ += static_cast<int>(program.size());
        return address;
    }

    /// A sound of the second generation.
    Sound add(int index, const std::vector<TestChannel>& channels) {
        Sound record;
        record.index = index;
        record.bank = bank_;
        record.address = next_header_;
        put_header(next_header_, channels);
        next_header_ += 12;
        return record;
    }

    /// A sound of the first generation, whose id is its place in the bank's first table.
    void add_gen1(int id, const std::vector<TestChannel>& channels) {
        put_header(0x4000 + 3 * id, channels);
    }

    SoundBank finished() const { return {.bank = bank_, .bytes = share(bytes_)}; }

private:
    void put_header(int address, const std::vector<TestChannel>& channels) {
        for (std::size_t i = 0; i < channels.size(); ++i) {
            const int program = add_program(channels[i].program);
            const std::size_t count = i == 0 ? (channels.size() - 1) << 6 : 0;
            put(address + 3 * static_cast<int>(i),
                {static_cast<std::uint8_t>(count | static_cast<std::size_t>(channels[i].channel)),
                 static_cast<std::uint8_t>(program), static_cast<std::uint8_t>(program >> 8)});
        }
    }

    int bank_;
    Bytes bytes_ = Bytes(0x4000, 0xFF);
    int next_program_ = FIRST_PROGRAM;
    int next_header_ = 0x4800;
};

inline Bytes operator+(Bytes left, const Bytes& right) {
    left.insert(left.end(), right.begin(), right.end());
    return left;
}

/// Everything the chip was told, frame by frame: "0: 12=A5 14=87 3: 13=08" for the registers $FF12
/// and so on. Of the wave memory it shows the first byte only.
inline std::string log_of(const VellApu& apu) {
    std::string log, frame;
    for (const std::string& line : apu.trace_lines) {
        const auto space = line.find(' ');
        const std::string address = line.substr(space + 3, 2);
        if (address > "30") {
            continue;
        }
        if (line.substr(0, space) != frame) {
            frame = line.substr(0, space);
            log += (log.empty() ? "" : " ") + frame + ":";
        }
        log += " " + address + "=" + line.substr(space + 6);
    }
    return log;
}

/// The register writes of one voice that start a note, as "frame:frequency" in hexadecimal.
inline std::vector<std::string> notes_of(const VellApu& apu, int voice = 0) {
    std::vector<std::string> notes;
    std::string low;
    for (const std::string& line : apu.trace_lines) {
        const auto space = line.find(' ');
        const int address = std::stoi(line.substr(space + 1, 4), nullptr, 16);
        const std::string value = line.substr(space + 6);
        if (address == 0xFF13 + 5 * voice) {
            low = value;
        } else if (address == 0xFF14 + 5 * voice) {
            const int high = std::stoi(value, nullptr, 16);
            if ((high & 0x80) != 0) {
                notes.push_back(line.substr(0, space) + ":" + std::to_string(high & 7) + low);
            }
        }
    }
    return notes;
}

} // namespace tavrel
