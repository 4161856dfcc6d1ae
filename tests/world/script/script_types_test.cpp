/*
 * Checks that script events survive the way into a record and back, first for every kind with its
 * default contents and then for one movement with real values.
 */
#include <gtest/gtest.h>

#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// Expands over the indices of the event variant, so a newly added kind is tested without a change
// here.
template <std::size_t... I>
std::vector<ScriptEvent> one_of_each(std::index_sequence<I...>) {
    return {ScriptEvent{ScriptEvent::What::Type<I>{}, {3, 7}}...};
}

// A mod gets events as records and may hand back changed ones.
TEST(ScriptEvent, EveryKindComesBackFromItsRecord) {
    for (const ScriptEvent& event :
         one_of_each(std::make_index_sequence<ScriptEvent::What::SIZE>())) {
        SCOPED_TRACE(event.type());
        const std::optional<ScriptEvent> back = ScriptEvent::from_record(event.to_record());
        ASSERT_TRUE(back);
        // The kind is found again by its type name, so a shared name would come back under the
        // wrong index.
        EXPECT_EQ(back->what.index(), event.what.index()) << "two kinds share a name";
        EXPECT_EQ(back->to_record(), event.to_record());
    }
    EXPECT_FALSE(ScriptEvent::from_record({{"type", "of_another_world"}}));
}

TEST(ScriptEvent, KeepsWhatItSays) {
    // Bank and address are left out here but still appear in the record as 0.
    const ScriptEvent event{events::ObjectMovement{.object_index = 4, .movement = Bytes{87, 71}},
                            {24, 4}};
    const Record record = event.to_record();
    EXPECT_EQ(record, (Record{{"type", "object_movement_requested"},
                              {"map_group", 24},
                              {"map_number", 4},
                              {"object_index", 4},
                              {"bank", 0},
                              {"address", 0},
                              {"movement", List{87, 71}}}));
    EXPECT_EQ(ScriptEvent::from_record(record)->as<events::ObjectMovement>()->movement,
              (Bytes{87, 71}));
}

} // namespace
} // namespace tavrel
