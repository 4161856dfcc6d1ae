/*
 * Leads the player through giving a party creature another name: a greeting, the choice of the
 * creature, a few checks, the keyboard and a closing text. The steps follow each other through
 * continuations that carry a copy of the talk and the party index. The keyboard opens only for a
 * creature that passes the checks in judge(), and rename() then decides whether the entry changes
 * anything.
 */
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/hosts/capture.h"
#include "game/world/menus/talks/script_talk.h"
#include "game/world/menus/talks/service_talks.h"
#include "game/world/rules/arrival_texts.h"

namespace tavrel {

namespace {

/// Thinks about a creature's name. Only its first trainer may give it another one.
struct NameRater : ScriptTalk {
    void begin() const {
        ask("hello", [*this](bool yes) { yes ? ask_whom() : finish("come_again"); });
    }

private:
    static constexpr int LENGTH = Gen2SaveMon::MAX_NICKNAME;

    void finish(std::string_view ending, const std::string& name = {}) const {
        end_with(ending, name);
    }

    void ask_whom() const {
        say("which_mon", [*this] { choose_member([*this](int index) { judge(index); }); });
    }

    void judge(int index) const {
        if (index < 0) {
            return finish("come_again");
        }
        const Gen2SaveMon& mon = member(index);
        if (mon.is_egg) {
            return finish("egg");
        }
        const Gen2SaveData& save = *menu.game().save;
        // Both the ID and the name must match, since another trainer could share one of them.
        if (mon.ot_id != save.player_id || mon.original_trainer != save.player_name) {
            return finish("perfect_name", name_of(mon));
        }
        ask(
            "better_name",
            [*this, index](bool yes) { yes ? ask_name(index) : finish("come_again"); },
            name_of(mon));
    }

    void ask_name(int index) const {
        // The creature is looked up again once this text is done, so no reference has to outlive
        // judge().
        say("what_name", [*this, index] {
            const Gen2SaveMon& mon = member(index);
            menu.open<NamingPart>(
                NamingRequest{.kind = NamingKeyboard::Kind::CREATURE,
                              .prompt = nickname_prompt(
                                  menu.data(), menu.data().creatures().species(mon.species).name),
                              .species = mon.species,
                              .dvs = mon.dvs},
                [*this, index](const NamingPart::Entry& entry) { rename(index, entry.text); });
        });
    }

    void rename(int index, const std::string& entered) const {
        const std::string before = name_of(member(index));
        const std::string name = first_characters(entered, LENGTH);
        // A blank entry or the old name counts as no change, and the party is left alone. Both
        // names are cut to the same length, so an old name longer than that still matches when its
        // first letters are entered.
        const bool same = trimmed(name).empty() || name == first_characters(before, LENGTH);
        if (!same) {
            Capture::rename_party_mon(menu.host(), index, name);
        }
        // After a blank entry the texts use the old name, not the empty one that was entered.
        const std::string called = same ? before : name;
        say(
            "named", [*this, same, called] { finish(same ? "same_name" : "finished", called); },
            called);
    }
};

} // namespace

void talk_with_name_rater(MenuScreen& menu) {
    NameRater{{menu, "name_rater"}}.begin();
}

} // namespace tavrel
