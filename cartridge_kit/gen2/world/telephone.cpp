/*
 * Turns phone.txt and calls.txt into the tables and scripts of the telephone. name_contacts has to
 * run first, because write_telephone looks up by name who makes the calls of special moments.
 * write_telephone reads phone.txt again and builds a row for each contact number, then those
 * special calls, the call scripts and at last the switchboard. The list of names ties the steps
 * together: contact_of stores an index into it, and write_switchboard spells the names in the same
 * order.
 */
#include <algorithm>

#include "cartridge_kit/gen2/country_file.h"
#include "cartridge_kit/gen2/texts/spoken_texts.h"
#include "cartridge_kit/gen2/world/world_maps.h"

namespace tavrel {

namespace {

constexpr std::size_t CONTACTS = 38, CALLS = 8;
constexpr std::size_t NAMES = 5, THIRD_NAMES = 6;

/// Names and what runs when nobody answers lie in a bank of their own, the latter at fixed places.
constexpr int PHONE_BANK = 0x24, FIRST_TWO_SCRIPTS = 0x4626, THIRD_SCRIPTS = 0x4657;

// Somebody with a "called" line keeps trainer_class 0, and trainer is then an index into the list
// of names. With a "trainer" line it is the number within that class.
struct Contact {
    int number = 0, trainer_class = 0, trainer = 0, map = 0;
    std::string name;
    struct Call {
        int times = 0;
        std::string script;
    };
    Call answers, calls;
};

/// "always SCRIPT" or "morning night SCRIPT".
Contact::Call call_of(const CountryFile& file, const Statement& statement) {
    // Times are bits that are joined: "morning night" gives 1 | 4 = 5, and "always" is 1 | 2 | 4 =
    // 7.
    constexpr std::pair<std::string_view, int> TIMES[] = {
        {"morning", 1}, {"day", 2}, {"night", 4}, {"always", 7}};
    const std::vector<std::string_view> words = words_of(statement);
    Contact::Call call{0, "calls." + std::string(words.back())};
    // The first word is the keyword and the last is the script, so the times are what stands
    // between. With nothing between them, times stays 0.
    for (std::size_t i = 1; i + 1 < words.size(); ++i) {
        const auto* time =
            std::ranges::find(TIMES, words[i], &std::pair<std::string_view, int>::first);
        if (time == std::end(TIMES)) {
            file.complain(statement, "a time is morning, day, night or always");
            break;
        }
        call.times |= time->second;
    }
    return call;
}

Contact contact_of(const CountryFile& file, const Statement& statement,
                   std::vector<std::string_view>& names) {
    const std::vector<std::string_view> words = words_of(statement);
    Contact contact;
    if (words.size() != 5) {
        file.complain(statement, "a contact is \"contact mom 1 at fenmouth\"");
        return contact;
    }
    contact.name = words[1];
    contact.number = file.number(statement, words[2]);
    contact.map = file.named(statement, "map", words[4]);
    for (const Statement& line : statements_of(statement.below)) {
        const std::vector<std::string_view> said = words_of(line);
        if (said[0] == "called") {
            // The index is taken before the name is added, so the first name gets 0 and the next
            // 1. The name is the whole rest of the line and may hold spaces.
            contact.trainer = static_cast<int>(names.size());
            names.push_back(line.text.substr(line.text.find(' ') + 1));
        } else if (said[0] == "trainer" && said.size() == 3) {
            contact.trainer_class = file.named(line, "class", said[1]);
            contact.trainer = file.number(line, said[2]);
        } else if (said[0] == "answers") {
            contact.answers = call_of(file, line);
        } else if (said[0] == "calls") {
            contact.calls = call_of(file, line);
        } else {
            file.complain(line, "nobody knows what this is");
        }
    }
    return contact;
}

/// The names of those who do not fight, and what is heard instead of them.
void write_switchboard(Gen2Kit& kit, std::vector<std::string_view> names) {
    constexpr int SAY = 76, FIRST_TWO_END = 144, THIRD_END = 145;
    constexpr std::size_t SCRIPT_BYTES = 9;
    SpokenTexts services(kit, "services.txt");
    const std::vector<SpokenText> texts = services.take("phone", 4);
    KitBlock block, said, hang_up;
    for (std::size_t i = 0; i < 2; ++i) {
        const std::string label = "phone." + texts[i].name;
        block.add(SAY);
        block.add_near(label);
        block.add(kit.third() ? THIRD_END : FIRST_TWO_END);
        // Padding to 9 bytes puts the second script at offset 9 and the texts behind both at 18.
        block.fill_to((i + 1) * SCRIPT_BYTES);
        said.mark(label);
        said.add(kit.text(texts[i].text));
        // Of the four texts, the first two are said by the scripts above; the third and fourth go
        // to a place of their own.
        hang_up.add(kit.text(texts[i + 2].text));
    }
    block.add(said);
    block.mark("@phone_non_trainer_names");
    // The table has a fixed length. With three names in the first two editions, entries 3 and 4
    // read "NO ANSWER".
    names.resize(kit.third() ? THIRD_NAMES : NAMES, "NO ANSWER");
    KitBlock spelt;
    for (std::size_t i = 0; i < names.size(); ++i) {
        const std::string label = "phone.name." + std::to_string(i);
        block.add_near(label);
        spelt.mark(label);
        spelt.add(kit.string(names[i]));
    }
    // The strings follow the whole table of addresses, so that an index finds its entry by
    // counting.
    block.add(spelt);
    kit.place(
        "phone.switchboard", std::move(block),
        Place::at(BankedAddress{PHONE_BANK, kit.third() ? THIRD_SCRIPTS : FIRST_TWO_SCRIPTS}));
    kit.place("@phone_call_texts", std::move(hang_up));
}

} // namespace

void name_contacts(Gen2Kit& kit) {
    const CountryFile file(kit, "phone.txt");
    for (const Statement& statement : file.statements()) {
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "contact" && words.size() > 2) {
            kit.names.add("contact", std::string(words[1]), file.number(statement, words[2]));
        }
    }
}

void write_telephone(Gen2Kit& kit) {
    const CountryFile file(kit, "phone.txt");
    std::vector<std::string_view> names;
    std::vector<Contact> contacts(CONTACTS);
    for (const Statement& statement : file.statements()) {
        if (!statement.text.starts_with("contact ")) {
            continue;
        }
        Contact contact = contact_of(file, statement, names);
        // This guards the index below. When two contacts share a number, the later one replaces
        // the earlier.
        if (contact.number < 0 || contact.number >= std::ssize(contacts)) {
            file.complain(statement, "contacts have numbers up to 37");
            continue;
        }
        contacts[static_cast<std::size_t>(contact.number)] = std::move(contact);
    }
    KitBlock table;
    for (const Contact& entry : contacts) {
        // A number without a contact has an empty name and gets the row of contact 0, so the table
        // keeps its 38 rows.
        const Contact& contact = entry.name.empty() ? contacts[0] : entry;
        // A map is one number with the group in its high byte: 0x0A03 is written as 10, 3.
        table.add({contact.trainer_class, contact.trainer, contact.map >> 8, contact.map & 0xFF});
        for (const Contact::Call& call : {contact.answers, contact.calls}) {
            table.add(call.times);
            table.add_far(call.script);
        }
    }
    kit.place("@phone_contacts", std::move(table));

    const int outside = kit.third() ? 0x4188 : 0x4190, anywhere = kit.third() ? 0x4197 : 0x419F;
    KitBlock calls;
    const std::vector<Statement> moments = file.section("calls");
    for (const Statement& moment : moments) {
        const std::vector<std::string_view> words = words_of(moment);
        if (words.size() != 3 || (words[1] != "outside" && words[1] != "anywhere")) {
            file.complain(moment, "a line is \"mom anywhere SCRIPT\"");
            continue;
        }
        // A row is the address of the condition, the contact and the far address of the script.
        calls.add_word(words[1] == "outside" ? outside : anywhere);
        calls.add(file.named(moment, "contact", words[0]));
        calls.add_far("calls." + std::string(words[2]));
    }
    file.expect("calls", moments.size(), CALLS);
    kit.place("@special_phone_calls", std::move(calls));

    const std::vector<SourceLine> scripts = kit.country("calls.txt");
    // The events come first, so that the scripts can name them when they are placed.
    declare_events(scripts, kit.names);
    kit.place_scripts("calls", scripts);
    write_switchboard(kit, std::move(names));
}

} // namespace tavrel
