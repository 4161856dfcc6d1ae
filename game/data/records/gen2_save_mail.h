#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "game/core/bounded.h"
#include "game/core/bytes.h"
#include "game/core/record.h"
#include "game/core/short_text.h"

namespace tavrel {

/// A letter, held by a creature or kept in the PC: two lines in the second generation's characters.
struct Gen2SaveMail {
    static constexpr int LINE_LENGTH = 16, MESSAGE_LENGTH = 2 * LINE_LENGTH,
                         BUFFER_LENGTH = MESSAGE_LENGTH + 1, AUTHOR_LENGTH = 10;
    static constexpr int CAPACITY = 10; ///< of the PC's mailbox

    using Message = std::array<std::uint8_t, BUFFER_LENGTH>;
    static Message blank_message();

    Message message = blank_message();
    ShortText<AUTHOR_LENGTH> author;
    Word author_id;
    int species = 0; ///< of the creature that held it
    int item = 0;    ///< the kind of paper

    /// A letter that the player wrote. It always has its line break, whatever was typed there.
    static Gen2SaveMail compose(ByteView entry, std::string_view player_name, int player_id,
                                int held_by, int mail_item);

    /// A letter that a script hands over, byte by byte.
    static Gen2SaveMail from_script(ByteView bytes, std::string_view author_name, int id,
                                    int held_by, int mail_item);

    /// A line as text, from 0; empty if the letter ends before it.
    std::string line(int index) const;

    Record to_record() const;
    static Gen2SaveMail from_record(const Value& stored);
    bool operator==(const Gen2SaveMail&) const = default;
};

} // namespace tavrel
