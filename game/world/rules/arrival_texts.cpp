/*
 * Decides whether a gift creature goes into the party, into a box or nowhere, and words the
 * messages about its arrival. The texts are patterns whose %s places are filled with names; where
 * the wording depends on the cartridge, it comes from GameData, through CreatureHabits or words().
 * Nothing is stored here, so the caller picks the text that fits the destination.
 */
#include "game/world/rules/arrival_texts.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/rom/cartridge_words.h"
#include "game/save/save_data.h"
#include "game/world/rules/creatures/creature_habits.h"

namespace tavrel {

// The boxes are asked for room only when the party is full.
GiftDestination gift_destination(const Gen2SaveData& save) {
    return save.party.size() < Gen2SaveData::MAX_PARTY ? GiftDestination::PARTY
           : save.box_free_space() > 0                 ? GiftDestination::BOX
                                                       : GiftDestination::FULL;
}

std::string hatch_text(std::string_view nickname) {
    // The sound token goes behind the words, so it is the last thing in the stream.
    return filled("%s came\nout of its EGG!", {nickname}) +
           Gen2TextStream::sound_token(Gen2Sfx::SFX_CAUGHT_MON);
}

std::string nickname_question(std::string_view name) {
    return filled("Give a nickname to\n%s?", {name});
}

std::string caught_nickname_question(std::string_view species_name) {
    return filled("Give a nickname to\nthe %s you\uE001received?", {species_name});
}

std::string capture_nickname_question(const GameData& data, std::string_view species_name) {
    return filled(CreatureHabits::of(data).nickname_question, {species_name});
}

std::string nickname_prompt(const GameData& data, std::string_view name) {
    return filled(CreatureHabits::of(data).nickname_title, {name});
}

std::string sent_to_box_text(const GameData& data, std::string_view nickname) {
    return filled("%s was\nsent to\uE001%s's PC.", {nickname, data.words().inventor});
}

// While met_inventor is false, "someone" stands in place of the name from the cartridge's words.
std::string gen1_transferred_text(const GameData& data, std::string_view nickname,
                                  bool met_inventor) {
    return filled("%s was\ntransferred to\uE001%s's PC!",
                  {nickname, met_inventor ? data.words().inventor : "someone"});
}

// The box number is printed as given, so a zero-based index has to be raised by one before the
// call.
std::string gen1_sent_to_box_text(std::string_view nickname, int box) {
    return filled("There's no more\nroom for #MON!\uE001%s was\nsent to #MON\uE001BOX %s on PC!",
                  {nickname, box});
}

std::string gen1_got_mon_text(std::string_view player_name, std::string_view species_name) {
    return filled("%s got\n%s!", {player_name, species_name}) +
           Gen2TextStream::sound_token(Gen1Sfx::SFX_GET_ITEM_1);
}

// Two page marks split this into three pages.
std::string gen1_box_is_full_text() {
    return "There's no more\nroom for #MON!\uE000The #MON BOX\nis full and can't\uE001accept any "
           "more!\uE000Change the BOX at\na #MON CENTER!";
}

} // namespace tavrel
