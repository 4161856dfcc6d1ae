/*
 * Builds letters from typed or scripted codes, reads their lines as text, and stores and restores
 * them as records. A message is a fixed buffer of character codes that starts out blank, so input
 * that is too short leaves terminators behind it. The line break at position LINE_LENGTH parts the
 * two lines, and line() finds them by searching for such codes, not by position.
 */
#include "game/data/records/gen2_save_mail.h"

#include "game/core/stored_form.h"
#include "game/gen2/layout/texts/text_entry.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

// The header states these sizes itself without including the layout. Should the two drift apart,
// the build stops here.
static_assert(Gen2SaveMail::LINE_LENGTH == Gen2Layout::MAIL_LINE_LENGTH &&
              Gen2SaveMail::MESSAGE_LENGTH == Gen2Layout::MAIL_MSG_LENGTH &&
              Gen2SaveMail::AUTHOR_LENGTH == Gen2Layout::MAIL_AUTHOR_LENGTH &&
              Gen2SaveMail::CAPACITY == Gen2Layout::MAILBOX_CAPACITY);

// Writing and reading share this list, so a field added here is both stored and restored. Mail is
// a template parameter because to_record() passes a constant letter and from_record() one to be
// filled. The message is left out, as both handle it as a list of codes.
template <typename Mail, typename Visitor>
void each_stored_field(Mail& mail, Visitor&& visit) {
    visit("author", mail.author);
    visit("author_id", mail.author_id);
    visit("species", mail.species);
    visit("item", mail.item);
}

} // namespace

Gen2SaveMail::Message Gen2SaveMail::blank_message() {
    Message message;
    message.fill(Gen2Text::TERMINATOR);
    message[LINE_LENGTH] = Gen2Text::NEXT_LINE;
    return message;
}

Gen2SaveMail Gen2SaveMail::from_script(ByteView bytes, std::string_view author_name, int id,
                                       int held_by, int mail_item) {
    Gen2SaveMail mail;
    // At most BUFFER_LENGTH codes, 33, are taken. After fewer, the rest of the blank message
    // stays.
    std::copy_n(bytes.begin(), std::min(bytes.size(), mail.message.size()), mail.message.begin());
    mail.author = author_name;
    mail.author_id = id;
    mail.species = held_by;
    mail.item = mail_item;
    return mail;
}

Gen2SaveMail Gen2SaveMail::compose(ByteView entry, std::string_view player_name, int player_id,
                                   int held_by, int mail_item) {
    Gen2SaveMail mail = from_script(entry, player_name, player_id, held_by, mail_item);
    // Whatever code the entry had at position 16 is overwritten, so the second line begins at 17.
    mail.message[LINE_LENGTH] = Gen2Text::NEXT_LINE;
    return mail;
}

std::string Gen2SaveMail::line(int index) const {
    const auto ends_line = [](int code) {
        return code == Gen2Text::TERMINATOR || code == Gen2Text::NEXT_LINE;
    };
    auto start = message.begin();
    for (; index > 0; --index) {
        start = std::find_if(start, message.end(), ends_line);
        // A terminator ends the whole letter, so a line after it is empty even if codes follow.
        // Only a line break leads on to the next line.
        if (start == message.end() || *start == Gen2Text::TERMINATOR) {
            return {};
        }
        ++start;
    }
    const auto end = std::find_if(start, message.end(), ends_line);
    return Gen2Text::decode(message, start - message.begin(), end - start);
}

Record Gen2SaveMail::to_record() const {
    Record row{{"message", List(message.begin(), message.end())}};
    each_stored_field(*this, StoredWriter{row});
    return row;
}

Gen2SaveMail Gen2SaveMail::from_record(const Value& stored) {
    const Record& row = as_record(stored);
    Gen2SaveMail mail;
    each_stored_field(mail, StoredReader{row});
    const List& codes = list_of(row, "message");
    // A stored list that is too short leaves the blank codes in place, and one that is too long is
    // cut. The cast keeps the low eight bits of a code: 300 becomes 44.
    for (std::size_t i = 0; i < std::min(codes.size(), mail.message.size()); ++i) {
        mail.message[i] = static_cast<std::uint8_t>(as_int(codes[i]));
    }
    return mail;
}

} // namespace tavrel
