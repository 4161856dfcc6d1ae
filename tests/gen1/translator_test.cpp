/*
 * Checks how the script translator follows code: which jumps it decides itself, which become
 * questions for the game, and what it still knows after calls, pushes and arithmetic. Nearly all
 * tests pass short assembly strings with the expected JSON nodes to ScriptCases::expect, where
 * "refused" stands for a script that cannot be translated. The trainer test instead places its
 * data at fixed addresses, composes a cartridge and reads a header from it. In the scripts a bar
 * separates instructions, and labels may be defined behind the code that uses them.
 */
#include "game/gen1/translator/map_texts.h"
#include "script_cases.h"

namespace tavrel {
namespace {

// Paths through the code

TEST(ScriptTranslator, PartsWhereOnlyTheGameKnows) {
    // Flag numbers are byte times 8 plus bit, so bit 3 of event_flags + 5 is 5 * 8 + 3 = 43. What
    // follows a conditional call or return is repeated in both arms, which is why the goodbye
    // appears twice. If one arm cannot be read it becomes an unknown node, but if neither can, the
    // whole script is refused. Calls may be nested three deep; a fourth level is refused. A wait
    // between test and jump goes to the head of both arms, because the branch stands where the
    // flag was tested.
    const ScriptCase cases[] = {
        {"a flag decides what somebody says",
         "ld a, [event_flags + 5] | bit 3, a | jr nz, met | ld hl, texts.hello | call print_text |"
         "ld hl, event_flags + 5 | set 3, [hl] | met: | jp text_script_end",
         R"([{"op": "branch", "flag": 43, "then": [], "else": [
             {"op": "text", "text": "Hello."}, {"op": "flag", "flag": 43, "set": true}]}])"},
        {"a jump that is decided leaves no node",
         "ld a, 5 | cp 5 | jr z, same | ld hl, texts.hello | call print_text | same: | ret", "[]"},
        {"a call only sometimes, then the rest",
         "ld a, [event_flags] | bit 0, a | call nz, greet | ld hl, texts.bye | call print_text |"
         "ret | greet: | ld hl, texts.hello | jp print_text",
         R"([{"op": "branch", "flag": 0,
             "then": [{"op": "text", "text": "Hello."}, {"op": "text", "text": "Goodbye."}],
             "else": [{"op": "text", "text": "Goodbye."}]}])"},
        {"a return only sometimes",
         "ld a, [event_flags] | bit 0, a | ret z | ld hl, texts.hello | call print_text | ret",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "text", "text": "Hello."}],
             "else": []}])"},
        {"a return from a routine goes on behind its call",
         "call greet | ld hl, texts.bye | call print_text | ret | greet: | ld a, [event_flags] |"
         "bit 1, a | ret nz | ld hl, texts.hello | call print_text | ret",
         R"([{"op": "branch", "flag": 1, "then": [{"op": "text", "text": "Goodbye."}],
             "else": [{"op": "text", "text": "Hello."}, {"op": "text", "text": "Goodbye."}]}])"},
        {"a jump to a known routine calls it and returns, also from a routine",
         "call greet | ld hl, texts.bye | call print_text | ret | greet: | ld hl, texts.hello |"
         "ld a, [event_flags] | bit 1, a | jp nz, print_text | ret",
         R"([{"op": "branch", "flag": 1,
             "then": [{"op": "text", "text": "Hello."}, {"op": "text", "text": "Goodbye."}],
             "else": [{"op": "text", "text": "Goodbye."}]}])"},
        {"the same where the condition is known",
         "call greet | ld hl, texts.bye | call print_text | ret | greet: | ld hl, texts.hello |"
         "xor a | jp z, print_text | ret",
         R"([{"op": "text", "text": "Hello."}, {"op": "text", "text": "Goodbye."}])"},
        {"one arm cannot be read",
         "ld a, [event_flags] | bit 0, a | jr nz, odd | ret | odd: | ld sp, hl",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "unknown"}], "else": []}])"},
        {"neither arm can", "ld a, [event_flags] | bit 0, a | jr nz, odd | odd: | ld sp, hl",
         "refused"},
        {"a loop without an end", "again: | jr again", "refused"},
        {"calls within calls, too many of them",
         "call a | ret | a: | call b | ret | b: | call c | ret | c: | call d | ret | d: | ret",
         "refused"},
        {"three are read",
         "call a | ret | a: | call b | ret | b: | call c | ret | c: | ld hl, texts.hello |"
         "call print_text | ret",
         R"([{"op": "text", "text": "Hello."}])"},
        {"a wait between the test and the jump begins both arms",
         "ld a, [event_flags] | bit 0, a | push af | call delay_frame | pop af | jr nz, out |"
         "ld hl, texts.hello | call print_text | out: | ret",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "delay", "frames": 1}],
             "else": [{"op": "delay", "frames": 1}, {"op": "text", "text": "Hello."}]}])"},
        {"the last box does not wait",
         "ld hl, texts.hello | call print_text | ld a, 1 | ld [do_not_wait], a | ret",
         R"([{"op": "text", "text": "Hello.", "press": false}])"},
    };
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, TheStackKeepsAllThatIsKnown) {
    // Begins with the jump, so the zero flag just popped from the stack decides whether the
    // greeting is said.
    const std::string speak = "jr nz, out | ld hl, texts.hello | call print_text | out: | ret";
    // Closes the last node and the list as well, so an expected string that ends with this must
    // leave both open.
    const std::string arms = R"("then": [], "else": [{"op": "text", "text": "Hello."}]}])";
    // "and $FB" takes out bit 2, hence flag 2 is cleared, and the test noted for it covers the
    // seven other flags of the byte. In the last two cases flag 3 changes between test and jump.
    // The jump must go by the old value, so flag_test stores it as snapshot 0 before the change
    // and the branch names that snapshot instead of the flag. Filling one byte with $FF sets eight
    // flags at once, from 0 with a count of 8.
    const ScriptCase cases[] = {
        {"a question, whatever is reckoned or asked meanwhile",
         "ld b, 6 | call is_item_in_bag | push af | ld b, 7 | call is_item_in_bag | xor a |"
         "pop af |" +
             speak,
         R"([{"op": "has_item", "item": 6, )" + arms},
        {"bits to take out of a byte",
         "ld a, [event_flags] | and $FB | push af | ld a, [player_x] | and 1 | pop af |"
         "ld [event_flags], a | ret",
         R"([{"op": "flag_test", "snapshot": 0, "flag": 0, "engine": false,
              "either": [1, 3, 4, 5, 6, 7]},
             {"op": "flag", "flag": 2, "set": false}])"},
        {"a flag as it was, though a routine sets it",
         "ld hl, event_flags | bit 3, [hl] | push af | ld b, 1 | ld c, 3 | xor a | call predef |"
         "pop af |" +
             speak,
         R"([{"op": "flag_test", "snapshot": 0, "flag": 3, "engine": false},
             {"op": "flag", "flag": 3, "set": true}, {"op": "branch", "snapshot": 0, )" +
             arms},
        {"or many are set at once",
         "ld a, [event_flags] | bit 3, a | push af | ld a, $FF | ld bc, 1 | ld hl, event_flags |"
         "call fill_memory | pop af |" +
             speak,
         R"([{"op": "flag_test", "snapshot": 0, "flag": 3, "engine": false},
             {"op": "flag_range", "first": 0, "count": 8, "set": true},
             {"op": "branch", "snapshot": 0, )" +
             arms},
    };
    ScriptCases scripts;
    // As the only predefined routine it has number 0, which the script selects with "xor a". There
    // b = 1 asks for setting and c = 3 is the flag.
    scripts.add_predefined({"@flag_action"});
    scripts.expect(cases);
}

TEST(ScriptTranslator, ATextIsFoundWhereverItsPlaceIsKept) {
    constexpr const char* HELLO = R"([{"op": "text", "text": "Hello."}])";
    // Words are stored low byte first. The low byte waits in a until h is loaded, because changing
    // l earlier would spoil the address that h is read from. In the counted row de = 2 skips one
    // word, so the second entry, the hello, is printed. In the last case hl is overwritten after
    // the push and only "pop hl" brings the text back.
    const ScriptCase cases[] = {
        {"in a table",
         "ld hl, all | ld a, [hl+] | ld h, [hl] | ld l, a | call print_text | ret |"
         "all: | word texts.hello, texts.bye",
         HELLO},
        {"in a row that is counted",
         "ld hl, all | ld a, 2 | ld d, 0 | ld e, a | add hl, de | ld a, [hl+] | ld h, [hl] |"
         "ld l, a | call print_text | ret | all: | word texts.bye, texts.hello",
         HELLO},
        {"in another pair", "ld de, texts.hello | ld h, d | ld l, e | call print_text | ret",
         HELLO},
        {"on the stack",
         "ld hl, texts.hello | push hl | ld hl, event_flags | pop hl | call print_text | ret",
         HELLO},
    };
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, WhatIsKnownIsReckoned) {
    std::vector<ScriptCase> cases;
    // Each piece ends in a comparison that comes out equal once everything before it is reckoned:
    // 9 - 2, 5 or 2, 15 and 7, and 15 shifted right by one all give 7. 112 is $70, and swapping
    // its halves gives $07. Pieces that move one byte on in the list read its second entry, 9.
    for (const char* code : {
             "ld a, 9 | sub 2 | cp 7",
             "ld a, 5 | or 2 | cp 7",
             "ld a, 15 | and 7 | cp 7",
             "ld a, 15 | srl a | cp 7",
             "ld a, 112 | swap a | cp 7",
             "ld a, 7 | ld b, 7 | cp b",
             "ld hl, list | ld a, [hl] | cp 7",
             "ld hl, list | inc hl | ld a, [hl] | cp 9",
             "ld de, list | inc de | ld h, d | ld l, e | ld a, [hl] | cp 9",
             "ld de, 0 | ld hl, list | ld d, h | ld e, l |"
             "ld hl, 1 | add hl, de | ld a, [hl] | cp 9",
         }) {
        // The code also serves as the name of the case. A wrong result would lead to the goodbye,
        // and a value that was not known would leave a branch, so the single greeting proves that
        // the jump was decided.
        cases.push_back({code,
                         code + std::string("| jr z, right | ld hl, texts.bye | jp print_text |"
                                            "right: | ld hl, texts.hello | jp print_text |"
                                            "list: | byte 7, 9"),
                         R"([{"op": "text", "text": "Hello."}])"});
    }
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, ATextMayGoOnInAnother) {
    // The first loads a text without saying it, and the second also prints it. The cases differ in
    // what is left in hl at the end.
    const std::string load = "ld hl, texts.hello |", print = load + "call print_text |";
    const ScriptTranslator::KnownValues text{.behind_text = true};
    // Only the address of a text that has not been said yet is handed over. After print_text the
    // greeting must not come twice, "text_script_end" says that nothing more follows, and
    // event_flags in hl is no text. The last case leaves out the known values, so it counts as a
    // script of the map, where hl means nothing at "ret".
    const ScriptCase cases[] = {
        {"code behind a text hands one over", load + "ret", R"([{"op": "text", "text": "Hello."}])",
         text},
        {"by what it has found out",
         "ld a, [event_flags] | bit 0, a |" + load + "ret nz | ld hl, texts.bye | ret",
         R"([{"op": "branch", "flag": 0, "then": [{"op": "text", "text": "Hello."}],
              "else": [{"op": "text", "text": "Goodbye."}]}])",
         text},
        {"not the one that it has printed", print + "ret", R"([{"op": "text", "text": "Hello."}])",
         text},
        {"nor where it says that all is said", load + "jp text_script_end", "[]", text},
        {"nor a place in memory", "ld hl, event_flags | set 1, [hl] | ret",
         R"([{"op": "flag", "flag": 1, "set": true}])", text},
        {"a map's script prints nothing so", load + "ret", "[]"},
    };
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, TrainersMayDoMoreThanSpeak) {
    ScriptCases cases;
    // Addresses as the processor sees them, just behind the first bank, not offsets in the file.
    // The gaps have to hold what is placed there: the header takes 2 bytes and 5 words, 12 of its
    // 16, the plain text 10 of 16, and the next one 15 of 32. Longer code needs wider gaps.
    constexpr int HEADER = RomFile::BANK_SIZE + 0x100, TEXT = HEADER + 0x10, CODE = HEADER + 0x20,
                  DEED = HEADER + 0x40;
    // Byte 8 starts the code of a text, so each of these texts consists of nothing but code.
    // RomFile::linear turns bank and address into the position in the file at which it is placed.
    const auto text = [&](const char* name, int address, const std::string& code) {
        cases.place(name, "byte 8 | " + code,
                    Place::at(RomFile::linear(ScriptCases::BANK, address)));
    };
    const std::string speak = "ld hl, texts.hello | call print_text | ";
    // The three differ in where the deed stands: none at all, after the words, and before them.
    // The checks at the end tell them apart by that order.
    text("plain", TEXT, speak + "jp text_script_end");
    text("more", CODE, speak + "ld hl, event_flags | set 3, [hl] | jp text_script_end");
    text("deed", DEED, "ld hl, event_flags | set 3, [hl] | " + speak + "jp text_script_end");
    // The words follow the layout that trainer_header reads: the flag's address, then the text
    // before the fight, the one after it, the one at its end, and a last word that is 0 here. CODE
    // comes before TEXT although it lies behind it in memory, so swapping the two would exchange
    // the results for before and after.
    cases.place("header",
                "byte 0, $20 | word event_flags, " + std::to_string(CODE) + ", " +
                    std::to_string(TEXT) + ", " + std::to_string(DEED) + ", 0",
                Place::at(RomFile::linear(ScriptCases::BANK, HEADER)));
    const ComposedCartridge cartridge = cases.kit.compose();
    // Has to stop the test, as the steps below read the composed dump and would only report errors
    // that follow from this one.
    ASSERT_EQ(cartridge.message, "");
    const RomFile rom = RomFile::from_bytes(cartridge.dump, cases.kit.id());
    ScriptTranslator translator(rom, cases.kit.layout);
    // Takes the bank for resolving the addresses in the header, and the header's own place as a
    // position in the file.
    const auto header = Gen1Translator::trainer_header(translator, ScriptCases::BANK,
                                                       RomFile::linear(ScriptCases::BANK, HEADER));
    EXPECT_EQ(header.after.words, "Hello.");
    // A text that only speaks is fully told by its words, so no script is kept for it.
    EXPECT_TRUE(header.after.script.empty());
    EXPECT_EQ(header.before.words, "Hello.");
    // The serializer writes no spaces, so this string must not have any either, unlike the
    // expected nodes of the other tests.
    EXPECT_EQ(boost::json::serialize(to_list(header.before.script)),
              R"([{"op":"text","text":"Hello."},{"op":"flag","flag":3,"set":true}])");
    // The flag is set before anything is said here, yet the words are still found, and the script
    // below keeps both in their order.
    EXPECT_EQ(header.end.words, "Hello.") << "whatever he does first";
    EXPECT_EQ(boost::json::serialize(to_list(header.end.script)),
              R"([{"op":"flag","flag":3,"set":true},{"op":"text","text":"Hello."}])");
}

TEST(ScriptTranslator, AFacingIsSettledByElimination) {
    // After down, up and left, the fourth comparison needs no question.
    const std::string ask = "ld a, [facing_direction] | ";
    // With 0, 4 and 8 ruled out only 12 is left, so "cp 12" is decided, and neither a fourth node
    // nor the goodbye appears. In the second case "and 12" tests bits 2 and 3 of a flag byte,
    // flags 2 and 3. Although 12 is also a facing, this must rule out none, and "cp 4" still
    // becomes a question.
    const ScriptCase cases[] = {
        {"four facings",
         ask + "cp 0 | jr z, out |" + ask + "cp 4 | jr z, out |" + ask + "cp 8 | jr z, out |" +
             ask +
             "cp 12 | jr z, right | ld hl, texts.bye | call print_text | ret | right: |"
             "ld hl, texts.hello | call print_text | out: | ret",
         R"([{"op": "facing", "facing": 0, "then": [], "else": [
              {"op": "facing", "facing": 4, "then": [], "else": [
               {"op": "facing", "facing": 8, "then": [], "else": [
                {"op": "text", "text": "Hello."}]}]}]}])"},
        {"a flag is no facing, whatever was asked before",
         "ld a, [event_flags] | and 12 | jr nz, out |" + ask +
             "cp 4 | jr z, out |"
             "ld hl, texts.hello | call print_text | out: | ret",
         R"([{"op": "branch", "flag": 2, "either": [3], "then": [], "else": [
              {"op": "facing", "facing": 4, "then": [], "else": [
                {"op": "text", "text": "Hello."}]}]}])"},
    };
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, WhatGivesSomethingKeepsItsPlace) {
    // A gift within a routine stands where the script called it.
    const ScriptCase cases[] = {
        {"a gift in a routine",
         "xor a | call gift | ret | gift: | ld b, 12 | ld c, 1 | call give_item | ret",
         R"([{"op": "give_item", "item": 12, "count": 1, "at": 1}])"},
        {"several gifts in a routine, which the catalogue tells apart by what they are",
         "xor a | call gifts | ret | gifts: | ld b, 12 | ld c, 1 | call give_item |"
         "ld b, 13 | ld c, 1 | call give_item | ret",
         R"([{"op": "give_item", "item": 12, "count": 1, "at": 1},
             {"op": "give_item", "item": 13, "count": 1, "at": 1}])"},
    };
    ScriptCases().expect(cases);
}

// Questions

TEST(ScriptTranslator, AnAnswerIsAskedForOnce) {
    // After the look the zero flag means YES, so "jr nz" and "ret nz" take the NO path.
    const std::string ask = "call yes_no_choice |", look = "ld a, [current_menu_item] | and a |",
                      hello = "ld hl, texts.hello | call print_text |",
                      bye = "ld hl, texts.bye | call print_text |";
    std::string unheard = "[]"; // what follows so many times NO
    // Built from the inside out: each round wraps the list so far in another greeting and
    // question, as the answer to NO. The number of rounds has to match how often the translator
    // follows the loop; after the eighth NO the innermost list is empty.
    for (int times = 0; times < 8; ++times) {
        unheard = R"([{"op": "text", "text": "Hello."}, {"op": "choice",
            "yes": [{"op": "text", "text": "Goodbye."}], "no": )" +
                  unheard + "}]";
    }
    // A second test of the same answer adds no node, also when the first was made in a routine and
    // the second by its caller. "and 3" and then "cp 3" are two questions, though: the first asks
    // whether either flag is set, the second whether both are. The goodbye between question and
    // look moves into both arms. For random numbers the second comparison has "rolled", as a still
    // holds the same number; loading random_add again starts a new question without it.
    const ScriptCase cases[] = {
        {"it is tested twice",
         hello + ask + look + "jr nz, no |" + look + "jr nz, no |" + bye + "no: | ret",
         R"([{"op": "text", "text": "Hello."}, {"op": "choice",
              "yes": [{"op": "text", "text": "Goodbye."}], "no": []}])"},
        {"what is said before somebody looks at it comes behind the answer",
         hello + ask + "push af |" + bye + "pop af |" + look + "ret nz |" + hello + "ret",
         R"([{"op": "text", "text": "Hello."}, {"op": "choice",
              "yes": [{"op": "text", "text": "Goodbye."}, {"op": "text", "text": "Hello."}],
              "no": [{"op": "text", "text": "Goodbye."}]}])"},
        {"but a comparison asks something else",
         "ld a, [event_flags] | and 3 | jr z, out | cp 3 | jr z, out |" + hello + "out: | ret",
         R"([{"op": "branch", "flag": 0, "either": [1], "else": [], "then": [
              {"op": "branch", "flag": 0, "all": [1], "then": [],
               "else": [{"op": "text", "text": "Hello."}]}]}])"},
        {"in a routine, and by whoever called it",
         "call gift | jr nc, full |" + hello +
             "full: | ret | gift: | ld b, 12 | ld c, 1 | call give_item | ret nc | ret",
         R"([{"op": "give_item", "item": 12, "count": 1, "at": 0,
              "ok": [{"op": "text", "text": "Hello."}], "full": []}])"},
        {"a text of the map has asked",
         "ld a, 4 | ldh [text_id_hram], a | call display_text_id |" + look + "jr nz, no |" + bye +
             "no: | ret",
         R"([{"op": "map_text", "text": 4}, {"op": "choice", "answered": true,
              "yes": [{"op": "text", "text": "Goodbye."}], "no": []}])"},
        {"a question comes again until one says YES, but not for ever",
         "again: |" + hello + ask + look + "jr nz, again |" + bye + "ret", unheard},
        {"each look at a random number is at the same one, until another is loaded",
         "ld a, [random_add] | cp 85 | jr c, out | cp 170 | jr c, out | ld a, [random_add] |"
         "bit 0, a | jr nz, out |" +
             hello + "out: | ret",
         R"([{"op": "random", "below": 85, "then": [], "else": [
             {"op": "random", "below": 170, "rolled": true, "then": [], "else": [
             {"op": "random_bit", "bit": 0, "then": [],
              "else": [{"op": "text", "text": "Hello."}]}]}]}])"},
    };
    ScriptCases().expect(cases);
}

TEST(ScriptTranslator, ComparisonsBecomeQuestions) {
    // One comparison, and the question it has to become. The loop below adds the rest of the
    // script and the two arms.
    struct Question {
        // Has to end in a conditional jump to "yes", a label that only the loop below defines.
        const char* test;
        const char* node; ///< without its arms
        bool first;       ///< the jump for "not zero" or "carry" is the one that holds
    };
    // event_flags + 2 starts at flag 16, and mask 12 holds bits 2 and 3, hence flags 18 and 19.
    // "cp 12" wants both set, "cp 4" the first set and the second clear, and masking with 6 as
    // well leaves only bit 2. Two "rrca" bring bit 1 into carry, "add a, a" brings bit 7. Two "dec
    // a" reach zero from 2, and sprite index 4 is object 3. Money is three bytes joined by "or",
    // so not zero means at least 1; its "at" is the offset of the jump, 7.
    const Question questions[] = {
        {"ld a, [event_flags + 2] | and 12 | jr nz, yes",
         R"("op": "branch", "flag": 18, "either": [19])", true},
        {"ld a, [event_flags + 2] | and 12 | cp 12 | jr nz, yes",
         R"("op": "branch", "flag": 18, "all": [19])", false},
        {"ld a, [event_flags + 2] | and 12 | cp 4 | jr nz, yes",
         R"("op": "branch", "flag": 18, "all": [], "clear": [19])", false},
        {"ld a, [event_flags + 2] | and 12 | and 6 | jr nz, yes",
         R"("op": "branch", "flag": 18, "either": [])", true},
        {"ld a, [event_flags] | rrca | rrca | jr c, yes", R"("op": "branch", "flag": 1)", true},
        {"ld a, [event_flags] | add a, a | jr c, yes", R"("op": "branch", "flag": 7)", true},
        {"ld a, [obtained_badges] | bit 2, a | jr nz, yes",
         R"("op": "branch", "flag": 37, "engine": true)", true},
        {"ld a, [obtained_badges] | cp 255 | jr nz, yes", R"("op": "badges_byte", "value": 255)",
         false},
        {"ld hl, obtained_hidden_items + 1 | bit 0, [hl] | jr nz, yes",
         R"("op": "branch", "flag": 272, "engine": true)", true},
        {"ld a, [facing_direction] | and a | jr nz, yes", R"("op": "facing", "facing": 0)", false},
        {"ld a, [player_x] | cp 9 | jr nz, yes",
         R"("op": "player_coord", "axis": 1, "value": 9, "test": "exactly")", false},
        {"ld a, [player_y] | cp 9 | jr c, yes",
         R"("op": "player_coord", "axis": 0, "value": 9, "test": "below")", true},
        {"ld a, [random_add] | cp 64 | jr c, yes", R"("op": "random", "below": 64)", true},
        {"ld a, [random_add] | cp 64 | jr nz, yes", R"("op": "random", "value": 64)", false},
        {"ld a, [random_add] | and 6 | cp 2 | jr nz, yes",
         R"("op": "random", "value": 2, "mask": 6, "shift": 0)", false},
        {"ld a, [facing_direction] | and 12 | cp 4 | jr nz, yes", R"("op": "facing", "facing": 4)",
         false},
        {"ld a, [player_x] | and 2 | jr nz, yes",
         R"("op": "player_coord", "axis": 1, "value": 1, "test": "bit")", true},
        {"ld hl, event_flags + 2 | ld a, [hl+] | bit 1, a | jr nz, yes",
         R"("op": "branch", "flag": 17)", true},
        {"ld a, [cur_map_tileset] | cp 3 | jr nz, yes", R"("op": "tileset", "tileset": 3)", false},
        {"ld a, [tile_map + 165] | cp 7 | jr nz, yes",
         R"("op": "screen_tile", "screen": 165, "tile": 7)", false},
        {"ld a, [num_set_bits] | cp 30 | jr c, yes", R"("op": "dex_count", "count": 30)", false},
        {"ld a, [battle_result] | and a | jr nz, yes",
         R"("op": "battle_outcome", "outcome": "won")", false},
        {"ld a, [is_in_battle] | cp 255 | jr nz, yes",
         R"("op": "battle_outcome", "outcome": "lost")", false},
        {"ld a, [walk_bike_surf_state] | and a | jr nz, yes", R"("op": "riding")", true},
        {"ld a, [rival_starter] | cp 177 | jr nz, yes",
         R"("op": "starter", "who": "rival", "value": 177)", false},
        {"ld a, [player_starter] | ld b, a | ld a, 177 | cp b | jr nz, yes",
         R"("op": "starter", "who": "player", "value": 177)", false},
        {"ld a, [simulated_joypad_index] | and a | jr nz, yes",
         R"("op": "movement_running", "who": "player")", true},
        {"ld a, [simulated_joypad_index] | cp 2 | jr nz, yes",
         R"("op": "movement_running", "who": "player", "remaining": 2)", false},
        {"ld hl, misc_flags | bit 7, [hl] | jr nz, yes",
         R"("op": "volatile_test", "name": "pushed_boulder")", true},
        {"ld a, [saved_coord_index] | dec a | dec a | jr nz, yes",
         R"("op": "saved_coord_index", "index": 2, "test": "exactly")", false},
        {"ld a, [sprite_index_wram] | cp 4 | jr nz, yes", R"("op": "talking_to", "object": 3)",
         false},
        {"ld b, 6 | call is_item_in_bag | jr nz, yes", R"("op": "has_item", "item": 6)", true},
        {"ld hl, cells | call player_coords_in_array | jr c, yes",
         R"("op": "player_in_array", "cells": [{"y": 5, "x": 7}, {"y": 6, "x": 7}])", true},
        {"ld hl, player_money | ld a, [hl+] | or [hl] | inc hl | or [hl] | jr nz, yes",
         R"("op": "has_money", "price": 1, "at": 7)", true},
    };
    std::vector<ScriptCase> cases;
    // Every script has the same frame: the greeting is said only if the jump is taken, and
    // otherwise "ret" ends it with nothing.
    for (const Question& question : questions) {
        // The nodes of the path with the jump and of the one without it.
        const std::string yes = R"([{"op": "text", "text": "Hello."}])", no = "[]";
        // If the question holds when the jump is taken, the greeting belongs under "then",
        // otherwise under "else". For "cp 9 | jr nz" the node asks whether the value is exactly 9;
        // the jump is taken when it is not, so first is false and the greeting goes under "else".
        // The cells are added to each script, although only the one with player_coords_in_array
        // reads them: (5, 7) and (6, 7) with y first, ended by 255.
        cases.push_back({question.test,
                         std::string(question.test) + " | ret | yes: | ld hl, texts.hello |"
                                                      "call print_text | ret | cells: |"
                                                      "byte 5, 7, 6, 7, 255",
                         "[{" + std::string(question.node) + R"(, "then": )" +
                             (question.first ? yes : no) + R"(, "else": )" +
                             (question.first ? no : yes) + "}]"});
    }
    ScriptCases().expect(cases);
}

} // namespace
} // namespace tavrel
