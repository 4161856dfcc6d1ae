/*
 * Gives a creature a letter stored in the script data, and later checks whether the letter the
 * player hands over carries the wanted text. Both ways find their bytes through letter_at. Giving
 * ends in an event; asking goes through a party selection, whose answer take_letter turns into a
 * script value, and only a correct letter removes the creature.
 */
#include "game/world/script/deeds/mail.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

constexpr std::size_t MESSAGE_LENGTH = Gen2SaveMail::MESSAGE_LENGTH;

/// An item and the message on it.
ByteView letter_at(const ScriptRun& run, int address) {
    const ByteView letter = run.data.maps().world_script_at(run.bank(), address);
    return letter.empty() ? run.data.maps().world_script_at(run.request->bank, address) : letter;
}

/// The wanted text ends at its end mark, whatever is written behind it.
bool same_message(const Bytes& wanted, const Bytes& carried) {
    for (std::size_t i = 0; i < MESSAGE_LENGTH; ++i) {
        if (i >= wanted.size() || wanted[i] == Gen2Text::TERMINATOR) {
            return true;
        }
        if (i >= carried.size() || carried[i] != wanted[i]) {
            return false;
        }
    }
    return true;
}

// The order of the checks decides which value the script sees. A right letter on the last creature
// able to fight gives LAST_MON, 4, and nothing is removed; a wrong letter on that same creature
// gives WRONG_MAIL, 0.
void take_letter(ScriptRun& run, const Bytes& wanted, const PartyChoice& choice) {
    enum { WRONG_MAIL, CORRECT, REFUSED, NO_MAIL, LAST_MON };
    const std::vector<int> mail_items = run.data.household().mail_items();
    if (choice.party_index < 0) {
        run.value = REFUSED;
    } else if (std::ranges::find(mail_items, choice.item) == mail_items.end()) {
        run.value = NO_MAIL;
    } else if (!same_message(wanted, choice.mail_message)) {
        run.value = WRONG_MAIL;
    } else if (!choice.others_can_fight()) {
        run.value = LAST_MON;
    } else {
        run.value = CORRECT;
        run.emit(
            events::PartyMemberRemoved{choice.party_index, requests::Selection::CHECK_VELL_MAIL});
    }
}

} // namespace

void give_mail(ScriptRun& run, int address) {
    const ByteView letter = letter_at(run, address);
    // One byte for the item and a whole message are needed, so a size equal to MESSAGE_LENGTH is
    // one byte short.
    if (letter.size() <= MESSAGE_LENGTH) {
        return run.fail("missing_mail_data", {{"address", address}});
    }
    const PartySummary* party = run.party();
    if (!party) {
        return;
    }
    // A gift's slot comes first, even a negative one. Without a gift, a party of three gives slot
    // 2 and an empty one gives -1.
    const int slot = run.gift_slot.value_or(party->count() - 1);
    if (slot < 0) {
        // Without a gift there is nobody to carry the letter; a gift in a box gets none.
        return run.gift_slot ? void() : run.fail("empty_party");
    }
    run.emit(events::PartyMailGiven{slot, letter[0],
                                    Bytes(letter.begin() + 1, letter.begin() + 1 + MESSAGE_LENGTH),
                                    run.party_species});
}

void ask_for_mail(ScriptRun& run, int address) {
    const ByteView letter = letter_at(run, address);
    if (letter.empty()) {
        return run.fail("missing_mail_data", {{"address", address}});
    }
    // Here the bytes are the message itself, without an item in front, as same_message compares
    // from the first one. The copy lets the callback keep them until the answer comes.
    const Bytes wanted(letter.begin(), letter.end());
    run.ask_game(
        requests::PartySelection{.routine = requests::Selection::CHECK_VELL_MAIL,
                                 .expected = wanted},
        0, [wanted](ScriptRun& r, const RuntimeRequest& request, const RuntimeAnswer& answer) {
            r.tell_completed(request, answer);
            const PartyChoice choice = answer.choice.value_or(PartyChoice{});
            // A refusal keeps the species that was chosen before.
            r.party_species = choice.party_index < 0 ? r.party_species : choice.species;
            take_letter(r, wanted, choice);
        });
}

} // namespace tavrel
