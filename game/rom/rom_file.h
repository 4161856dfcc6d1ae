#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>

#include "game/core/bytes.h"
#include "game/rom/cartridge_words.h"

namespace tavrel {

class EditionFacts;

/// A place in a dump as a cartridge writes it.
struct BankedAddress {
    int bank = 0;
    int address = 0;
    bool operator==(const BankedAddress&) const = default;
};

/// A whole dump in memory.
///
/// Reading never fails: what lies outside reads as 0 or as nothing. Whoever must tell broken data
/// from real zeros asks in_bounds() first. Copies share the bytes, so pass and keep it by value.
class RomFile {
public:
    static constexpr int BANK_SIZE = 0x4000;

    /// The dump of a known edition, or nothing. identify() in rom_verifier.h says why not.
    static std::optional<RomFile> open_verified(const std::filesystem::path& path,
                                                const EditionFacts& facts);

    /// Bytes that are already in memory, taken as they are.
    static RomFile from_bytes(Bytes bytes, std::string id = {});

    const std::filesystem::path& path() const { return path_; } ///< empty for wrapped bytes
    const std::string& sha1() const { return sha1_; }           ///< empty for wrapped bytes
    const std::string& id() const { return id_; }               ///< the edition; may be empty

    /// What its texts' codes for whole words say. A dump speaks the usual words until it is told
    /// others, for nobody knows where it keeps them.
    const CartridgeWords& words() const { return words_ ? *words_ : CartridgeWords::usual(); }
    RomFile speaking(const CartridgeWords& words) const;

    /// The offset in the dump of an address in a bank. The bank is used as it is, also for
    /// addresses below 0x4000: for those, pass bank 0 yourself.
    static constexpr int linear(int bank, int address) {
        return static_cast<int>(static_cast<unsigned>(bank) * BANK_SIZE +
                                (static_cast<unsigned>(address) & (BANK_SIZE - 1)));
    }
    static constexpr int linear(BankedAddress at) { return linear(at.bank, at.address); }
    static constexpr int bank_of(int offset) { return offset / BANK_SIZE; }

    /// Just past the bank.
    static constexpr int bank_end(int bank) { return linear(bank + 1, 0); }

    static constexpr int signed_byte(int value) { return value & 0x80 ? value - 256 : value; }

    int size() const { return static_cast<int>(bytes_->size()); }
    ByteView bytes() const { return *bytes_; }

    bool in_bounds(std::int64_t offset, std::int64_t length = 1) const {
        return fits(offset, length, bytes_->size());
    }

    int u8(std::int64_t offset) const { return in_bounds(offset) ? at(offset) : 0; }
    int s8(std::int64_t offset) const { return signed_byte(u8(offset)); }
    int u16le(std::int64_t offset) const {
        return in_bounds(offset, 2) ? at(offset) | at(offset + 1) << 8 : 0;
    }
    int s16le(std::int64_t offset) const { return static_cast<std::int16_t>(u16le(offset)); }
    std::uint32_t u32le(std::int64_t offset) const {
        return in_bounds(offset, 4) ? static_cast<std::uint32_t>(u16le(offset)) |
                                          static_cast<std::uint32_t>(u16le(offset + 2)) << 16
                                    : 0;
    }

    /// The whole range or, if any of it lies outside, nothing.
    ByteView view(std::int64_t offset, std::int64_t length) const {
        return in_bounds(offset, length) ? bytes().subspan(static_cast<std::size_t>(offset),
                                                           static_cast<std::size_t>(length))
                                         : ByteView{};
    }
    Bytes slice(std::int64_t offset, std::int64_t length) const {
        const ByteView range = view(offset, length);
        return Bytes(range.begin(), range.end());
    }

    /// Whether an address lies in the window through which banks are read, from 0x4000 to 0x7FFF.
    static constexpr bool is_banked(int address) {
        return address >= BANK_SIZE && address < 2 * BANK_SIZE;
    }

    /// The offset of a place that a pointer names, or -1 if its address lies outside of the window
    /// or the place outside of the dump.
    int target(BankedAddress at) const {
        const int offset = linear(at);
        return at.bank >= 0 && is_banked(at.address) && in_bounds(offset) ? offset : -1;
    }

    /// The same for the two-byte address at the offset, which leads into the given bank.
    int near_pointer(std::int64_t offset, int bank) const { return target({bank, u16le(offset)}); }

    /// Three bytes: the bank, then the address.
    BankedAddress far_pointer(std::int64_t offset) const { return {u8(offset), u16le(offset + 1)}; }

private:
    RomFile() = default;
    int at(std::int64_t offset) const { return (*bytes_)[static_cast<std::size_t>(offset)]; }

    SharedBytes bytes_;
    std::filesystem::path path_;
    std::string sha1_, id_;
    std::shared_ptr<const CartridgeWords> words_;
};

} // namespace tavrel
