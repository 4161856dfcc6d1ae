/*
 * Checks the short notation for conditions and the way a story folds its gates together. A
 * condition goes from text to requirement and back, and a story goes through a record unchanged.
 * Gates are merged cell by cell, since several of them may close the same spot.
 */
#include <gtest/gtest.h>

#include "game/world/catalogue/story.h"

namespace tavrel {

namespace {

TEST(Condition, IsWrittenAsTextAndAsRequirement) {
    struct Case {
        const char* text;
        Record requirement;
        const char* back;
    };
    const Case cases[] = {
        {"e:300", {{"event", 300}}, "e:300"},
        {"!b:4", {{"badges", 4}, {"clear", true}}, "!b:4"},
        {"s:24:7=1", {{"scene", List{24, 7, 1}}}, "s:24:7=1"},
        {"!c:1:2:4:6", {{"clear", true}}, ""}, // rows have no word for a block
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.text);
        const Condition condition = Condition::parse(c.text);
        EXPECT_EQ(condition.text(), c.text);
        // Here ! gives the opposite condition and not a bool, so two of them lead back to the same
        // text.
        EXPECT_EQ((!!condition).text(), c.text);
        EXPECT_EQ(condition.requirement(), c.requirement);
        EXPECT_EQ(Condition::of_requirement(c.requirement).text(), c.back);
    }
    // The whole text has to be used up: even a space after the number is refused.
    for (const char* broken : {"", "!", "e:", "e:x", "z:4", "s:1:2", "c:1:2:3", "e:4 "}) {
        EXPECT_FALSE(Condition::parse(broken)) << broken;
    }
}

Conditions conditions(std::initializer_list<const char*> texts) {
    Conditions parsed;
    for (const char* text : texts) {
        parsed.push_back(Condition::parse(text));
    }
    return parsed;
}

TEST(Gen2WorldStory, GatesOfOneCellBecomeOne) {
    const MapId map{3, 4};
    Gen2WorldStory story;
    story.gates = {
        {map, {{1, 1}, {2, 1}}, {conditions({"!e:300"})}},
        {map, {{1, 1}}, {conditions({"e:1", "!i:5"})}, true},
        {map, {{1, 1}}, {conditions({"!i:5", "f:9"})}, true},
        {map, {{7, 7}}, {conditions({"e:1"})}, true}, // two walks back with nothing in common
        {map, {{7, 7}}, {conditions({"f:9"})}, true},
    };
    story.walls[map] = {{1, 2}, {5, 5}};
    // Three gates name cell (1, 1). The unmarked one keeps its group !e:300, the two marked ones
    // keep only !i:5, which they share, and (2, 1) is left as a gate of its own. At (7, 7) the
    // marked pair shares nothing, so no gate remains.
    story.merge_gates();
    ASSERT_EQ(story.gates.size(), 2u);
    EXPECT_EQ(story.gates[0].closing, (std::vector{conditions({"!e:300"}), conditions({"!i:5"})}));
    EXPECT_EQ(story.gates[1].cells, (std::vector<Cell>{{2, 1}}));
    EXPECT_EQ(story.walls[map], (std::vector<Cell>{{1, 2}})) << "the other guards no gate";

    story.add_setter(conditions({"e:300"}), conditions({"f:2"}), {{map, {4, 4}}, {map}, {}});
    story.links = {{{{map}}, conditions({"x:50"}), {{1, 2}, {3, 4}}}};
    story.initial = conditions({"e:20"});
    story.transient = {Condition::parse("s:3:4=2")};
    EXPECT_EQ(Gen2WorldStory::from_record(story.to_record()).to_record(), story.to_record());
    // Three places went in, one with a cell, one with a map alone and one empty, and the empty one
    // has to survive too.
    EXPECT_EQ(Gen2WorldStory::from_record(story.to_record()).setters[0].at.size(), 3u);
}

} // namespace

} // namespace tavrel
