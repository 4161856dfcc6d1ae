#include "game/world/rules/arrival_texts.h"

#include "game/core/sound/gen1_sfx.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"

namespace tavrel {

namespace {

/// "{}" is the name, "|" a new page, "~" one line up.
std::string filled(std::string_view text, std::string_view name, std::string_view other = {}) {
    return fill_markers(text, {{"{}", name},
                               {"{other}", other},
                               {"|", Gen2TextStream::PAGE_BREAK},
                               {"~", Gen2TextStream::SCROLL_BREAK}});
}

} // namespace

GiftDestination gift_destination(const Gen2SaveData& save) {
    return save.party.size() < Gen2SaveData::MAX_PARTY ? GiftDestination::PARTY
           : save.box_free_space() > 0                 ? GiftDestination::BOX
                                                       : GiftDestination::FULL;
}

std::string hatch_text(std::string_view nickname) {
    return filled("{} came\nout of its EGG!", nickname) +
           Gen2TextStream::sound_token(Gen2Sfx::SFX_CAUGHT_MON);
}

std::string nickname_question(std::string_view name) {
    return filled("Give a nickname to\n{}?", name);
}

std::string caught_nickname_question(std::string_view species_name) {
    return filled("Give a nickname to\nthe {} you~received?", species_name);
}

std::string capture_nickname_question(std::string_view species_name, int generation) {
    return generation == RomRegistry::GEN1
               ? filled("Do you want to\ngive a nickname~to {}?", species_name)
               : nickname_question(species_name);
}

std::string nickname_prompt(std::string_view name, int generation) {
    return generation == RomRegistry::GEN1 ? std::string(name) : filled("{}'S\nNICKNAME?", name);
}

std::string sent_to_box_text(std::string_view nickname) {
    return filled("{} was\nsent to~TOBRIX's PC.", nickname);
}

std::string gen1_transferred_text(std::string_view nickname, bool met_inventor) {
    return filled("{} was\ntransferred to~{other}'s PC!", nickname,
                  met_inventor ? "TOBRIX" : "someone");
}

std::string gen1_sent_to_box_text(std::string_view nickname, int box) {
    return filled("There's no more\nroom for #MON!~{} was\nsent to #MON~BOX {other} on PC!",
                  nickname, std::to_string(box));
}

std::string gen1_got_mon_text(std::string_view player_name, std::string_view species_name) {
    return filled("{} got\n{other}!", player_name, species_name) +
           Gen2TextStream::sound_token(Gen1Sfx::SFX_GET_ITEM_1);
}

std::string gen1_box_is_full_text() {
    return filled(
        "There's no more\nroom for #MON!|The #MON BOX\nis full and can't~accept any "
        "more!|Change the BOX at\na #MON CENTER!",
        {});
}

} // namespace tavrel
