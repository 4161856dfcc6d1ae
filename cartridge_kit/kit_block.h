#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <string>
#include <vector>

#include "game/core/bytes.h"

namespace tavrel {

/// Bytes that still have to find their place in a cartridge.
///
/// A block names what lies in it by labels, and leaves room wherever it speaks of a place that
/// nobody knows yet, its own or another's. KitCartridge fills the room in once everything lies
/// somewhere. A block always stays within one bank, where the cartridge has banks.
struct KitBlock {
    enum class Part {
        ADDRESS,      ///< two bytes, as the processor sees the place
        NEAR_ADDRESS, ///< the same; the place must lie in the bank of this block
        CODE_ADDRESS, ///< the same; or in the first bank, which the processor sees all the time
        BANK,         ///< one byte
        PICTURE_BANK, ///< one byte, as the edition's pointers to pictures store a bank
        POINTER,      ///< four bytes, as the wide handheld sees the place
    };
    struct Fixup {
        std::size_t at;
        Part part;
        std::string label;
        int distance = 0; ///< bytes behind the label
    };

    Bytes bytes;
    std::map<std::string, std::size_t> labels;
    std::vector<Fixup> fixups;

    KitBlock() = default;
    explicit KitBlock(Bytes content) : bytes(std::move(content)) {}

    std::size_t size() const { return bytes.size(); }

    /// Names the place of the next byte.
    void mark(std::string label) { labels[std::move(label)] = bytes.size(); }

    void add(std::int64_t byte) { bytes.push_back(static_cast<std::uint8_t>(byte)); }
    void add_word(std::int64_t word) {
        add(word & 0xFF);
        add(word >> 8);
    }
    void add_long(std::int64_t number) {
        add_word(number);
        add_word(number >> 16);
    }
    void add(ByteView more) { bytes.insert(bytes.end(), more.begin(), more.end()); }
    void add(std::initializer_list<int> more) {
        for (const int byte : more) {
            add(byte);
        }
    }
    void add_words(std::initializer_list<int> words) {
        for (const int word : words) {
            add_word(word);
        }
    }

    /// The bytes, cut or filled up to a fixed length.
    void add_field(ByteView field, std::size_t length, std::uint8_t filler);
    void fill_to(std::size_t size, std::uint8_t filler = 0);

    /// Another block with its labels and open places.
    void add(const KitBlock& block);

    void add_address(std::string label, int distance = 0) {
        leave_room(Part::ADDRESS, std::move(label), distance);
    }
    void add_near(std::string label, int distance = 0) {
        leave_room(Part::NEAR_ADDRESS, std::move(label), distance);
    }
    void add_code_address(std::string label, int distance = 0) {
        leave_room(Part::CODE_ADDRESS, std::move(label), distance);
    }
    void add_bank(std::string label) { leave_room(Part::BANK, std::move(label), 0); }
    void add_pointer(std::string label, int distance = 0) {
        leave_room(Part::POINTER, std::move(label), distance);
    }

    /// The bank, then the address, as RomFile::far_pointer() reads them.
    void add_far(const std::string& label);
    void add_far_picture(const std::string& label);

    /// A text that lies elsewhere: the command that leads there, which differs between the
    /// generations, and the end.
    static constexpr int FAR_TEXT = 0x16, GEN1_FAR_TEXT = 0x17;
    void add_text_stub(const std::string& label, int far_text = FAR_TEXT);

private:
    void leave_room(Part part, std::string label, int distance);
};

} // namespace tavrel
