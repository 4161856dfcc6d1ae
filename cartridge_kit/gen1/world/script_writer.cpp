/*
 * Builds one block of machine code out of all the scripts that belong to the maps of one file. The
 * constructor notes which scripts are called as routines, because these must end with a return.
 * write() then goes through the script blocks, through what follows battles, and through the maps,
 * and has the gathered lines assembled in one go. Lines collect in out_; texts wait in texts_
 * until add_texts() puts them behind the code that uses them. scope_, map_, end_ and reached_
 * describe the script at hand and have to be set before its body is written.
 */
#include "cartridge_kit/gen1/world/script_writer.h"

#include <algorithm>
#include <cstdarg>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/script/text_lines.h"
#include "game/core/text.h"
#include "game/gen1/layout/facility_texts.h"
#include "game/gen1/layout/script/address_names.h"

namespace tavrel {

namespace {

/// Those who serve without a script of ours.
struct Service {
    std::string_view word;
    // Written as the single byte that takes the place of a whole script.
    int number;
};
constexpr Service SERVICES[] = {{"nurse", Gen1Layout::TEXT_SCRIPT_VELLCENTER_NURSE},
                                {"own_pc", Gen1Layout::TEXT_SCRIPT_PLAYERS_PC},
                                {"centre_pc", Gen1Layout::TEXT_SCRIPT_VELLCENTER_PC},
                                {"cable_club", Gen1Layout::TEXT_SCRIPT_CABLE_CLUB},
                                {"prizes", Gen1Layout::TEXT_SCRIPT_PRIZE_VENDOR},
                                {"drinks", Gen1Layout::TEXT_SCRIPT_VENDING_MACHINE}};

} // namespace

ScriptWriter::ScriptWriter(Gen1Kit& kit, const FirstCountry& country,
                           const FirstCountry::File& file)
    : kit_(kit), country_(country), file_(file) {
    for (const KitMap& map : file.maps) {
        for (const KitMap::Hook& hook : map.hooks) {
            routines_.insert(hook.script);
        }
    }
    // Looks at every line rather than at statements, so a call deep inside an "if" counts too.
    // This has to be known before the first script is written, as the called one may come earlier.
    for (const std::vector<SourceLine>* lines : {&file.scripts, &file.retold}) {
        for (const SourceLine& line : *lines) {
            if (const auto words = words_of(line.text); words.size() == 2 && words[0] == "scall") {
                routines_.emplace(words[1]);
            }
        }
    }
}

void ScriptWriter::write() {
    write_blocks("places/" + file_.name + ".txt", file_.scripts);
    // While this is set, ask() complains about questions it does not know instead of answering no.
    retold_ = true;
    write_blocks("first/scripts.txt", file_.retold);
    retold_ = false;
    // Writing one of these may add another, when a second battle follows the first, so the loop
    // runs until none is left.
    while (!later_.empty()) {
        // Taken out before its body is written, because fight() may add to later_ and move its
        // elements.
        const Later later = std::move(later_.back());
        later_.pop_back();
        scope_ = later.label;
        map_ = later.map;
        // These run as a state of the map, so their ending sets the state back to 0 before it
        // returns.
        end_ = End::STATE;
        code(later.label + ":");
        // Whoever has lost is elsewhere by now.
        codef("ld a, [is_in_battle] | cp 255 | jp z, %s#lost", later.label.c_str());
        reached_ = true;
        write_body(statements_of(later.lines));
        write_end();
        code(later.label + "#lost:");
        // After a lost battle the rest is skipped and the map goes back to state 0.
        code("xor a | ld [cur_map_script], a | ret");
        add_texts();
    }
    code(std::string(PICK_UP) + ":");
    code("byte 8");
    code("predefined pick_up_item | jp text_script_end");
    // The maps come after the loop above, when states_ holds every state that a battle has added.
    for (const FirstMap& map : country_.maps()) {
        if (map.map.file == file_.name) {
            write_map(map);
        }
    }

    // All lines are assembled together, so that scripts, texts and maps of the file can refer to
    // each other's labels.
    MachineCode machine = assemble_machine_code(file_.name, out_, kit_.numbers());
    if (!machine.ok) {
        kit_.complain(machine.message);
    }
    kit_.place("scripts." + file_.name, std::move(machine.block));
}

// Lines

void ScriptWriter::code(std::string_view lines) {
    // Both short forms are spelled out by calling code() again. "predefined" overwrites register
    // a, "far" overwrites b and hl, so values for the routine must travel elsewhere.
    constexpr std::string_view PREDEFINED = "predefined ", FAR = "far ";
    for (std::string& line : split_text(lines, '|')) {
        line = trimmed(line);
        if (line.starts_with(PREDEFINED)) {
            const int number = predefined_number(line.substr(PREDEFINED.size()));
            code("ld a, " + std::to_string(number) + "| call predef");
        } else if (line.starts_with(FAR)) {
            const std::string routine = "@" + line.substr(FAR.size());
            code("ld b, bank(" + routine + ") | ld hl, " + routine + "| call bankswitch");
        } else if (!line.empty()) {
            // Empty pieces vanish, which lets a phrase without code write nothing. Each line keeps
            // the number of its source line.
            out_.push_back({line_, 0, std::move(line)});
        }
    }
}

void ScriptWriter::codef(const char* format, ...) {
    // The finished text has to fit into 511 characters; vsnprintf cuts off what is longer.
    char text[512];
    va_list values;
    va_start(values, format);
    std::vsnprintf(text, sizeof text, format, values);
    va_end(values);
    code(text);
}

void ScriptWriter::fail(const std::string& what) {
    kit_.complain(source_, line_, what);
}

std::string ScriptWriter::new_label() {
    // The count is never set back, so a label is unique among all scripts of this writer.
    return "#" + std::to_string(++labels_);
}

/// What a text fills in from memory is named by its place: "<RAM_name_buffer>".
std::string ScriptWriter::fill_places(std::string text) const {
    constexpr std::string_view FILLED_IN = "<RAM_";
    for (auto at = text.find(FILLED_IN); at != std::string::npos; at = text.find(FILLED_IN, at)) {
        // Moves past the prefix, so the next search cannot find the same spot again, even if the
        // name is unknown and stays as it is.
        at += FILLED_IN.size();
        const std::size_t size = text.find('>', at) - at;
        if (const int place = Gen1Layout::place_named(kit_.layout, text.substr(at, size));
            place > 0) {
            // Four hexadecimal digits replace the name alone: a place at 53248 turns the whole
            // into "<RAM_D000>".
            text.replace(at, size, format_text("%04X", static_cast<unsigned>(place)));
        }
    }
    return text;
}

/// Puts a text somewhere; the lines lead there.
std::vector<SourceLine> ScriptWriter::text_stub(Lines words) {
    const DisplayLines display = display_lines(words);
    if (!display.ok) {
        // Points the complaint at the line within the text, not at the sentence that says it.
        line_ = display.line;
        fail(display.message);
    }
    const std::string text = file_.name + "." + new_label();
    // The words themselves become a block of their own in the kit. The script's bank only holds
    // the few bytes that give their address and bank.
    kit_.place(text, kit_.text(fill_places(display.text)));
    return {{line_, 0, format_text("byte %d", KitBlock::GEN1_FAR_TEXT)},
            {line_, 0, "word " + text},
            {line_, 0, "byte bank(" + text + "), $50"}};
}

/// The same behind the script that is being written, under a label.
std::string ScriptWriter::text_label(Lines words) {
    const std::string label = new_label();
    const std::vector<SourceLine> stub = text_stub(words);
    // Goes to texts_ and not to out_, since the code that loads the label runs on and would run
    // into the text.
    texts_.push_back({line_, 0, label + ":"});
    texts_.insert(texts_.end(), stub.begin(), stub.end());
    return label;
}

// To be called once the code before it has ended; what is added here is data.
void ScriptWriter::add_texts() {
    out_.insert(out_.end(), texts_.begin(), texts_.end());
    texts_.clear();
}

// Blocks

void ScriptWriter::write_blocks(const std::string& source, Lines lines) {
    source_ = source;
    for (const Statement& block : statements_of(lines)) {
        line_ = block.line;
        const std::vector<std::string_view> words = words_of(block);
        if (words[0] == "events" || words[0] == "data") {
            continue;
        }
        scope_ = words.size() > 1 ? std::string(words[1]) : std::string();
        map_ = map_of(scope_);
        // Texts and code can be written without a map. The other blocks look up people and scenes
        // on it.
        if (!map_ && words[0] != "text" && words[0] != "code") {
            continue; // nobody here says it
        }
        if (words[0] == "script") {
            write_script(block.below);
        } else if (words[0] == "trainer" && words.size() == 5) {
            write_trainer(words, block.below);
        } else if (words[0] == "text") {
            code(scope_ + ":");
            write_text(block.below);
        } else if (words[0] == "code") {
            code(scope_ + ":");
            write_code(block.below);
        } else {
            fail("A block is a script, a trainer, a text or code.");
        }
        add_texts();
    }
}

void ScriptWriter::write_text(Lines words) {
    // Unlike text_label(), this writes at the current spot, because here the text itself is what
    // the label leads to.
    const std::vector<SourceLine> stub = text_stub(words);
    out_.insert(out_.end(), stub.begin(), stub.end());
}

void ScriptWriter::write_code(Lines lines) {
    for (const SourceLine& line : lines) {
        line_ = line.number;
        code(line.text);
    }
}

void ScriptWriter::write_script(Lines lines) {
    const std::vector<Statement> statements = statements_of(lines);
    // The labels are gathered before anything is written, because an "sjump" may lead to a place
    // further down.
    labelled_.clear();
    for (const SourceLine& line : lines) {
        if (line.text.ends_with(':')) {
            labelled_.insert(line.text.substr(0, line.text.size() - 1));
        }
    }
    code(scope_ + ":");
    // Only the first statement decides. If it is a whole text, the statements after it are not
    // written.
    if (!statements.empty() && write_whole_text(words_of(statements[0]), statements[0])) {
        return;
    }
    // A script that others call or that a map hooks has to return to its caller; any other ends as
    // a text does.
    end_ = routines_.contains(scope_) ? End::ROUTINE : End::TEXT;
    // The second label lies behind the opening byte, so that "scall" and "sjump" enter at the
    // first instruction.
    code("byte 8 |" + scope_ + "#code:");
    reached_ = true;
    write_body(statements);
    write_end();
}

/// What needs no code: a text, or the number of somebody who serves.
bool ScriptWriter::write_whole_text(Words words, const Statement& statement) {
    if (words[0] == "talk" || words[0] == "read") {
        write_text(statement.below);
        return true;
    }
    if (words[0] == "serves" && words.size() == 2) {
        const auto service = std::ranges::find(SERVICES, words[1], &Service::word);
        if (service == std::end(SERVICES)) {
            fail("Nobody serves as " + std::string(words[1]) + ".");
        } else {
            codef("byte %d", service->number);
        }
        return true;
    }
    if (words[0] != "sells") {
        return false;
    }
    // A shop is the kind, the count of its goods, the goods and 255. Two items give a count of 2,
    // as the word "sells" is not counted.
    codef("byte %d, %zu", Gen1Layout::TEXT_SCRIPT_MART, words.size() - 1);
    for (const std::string_view item : words.subspan(1)) {
        codef("byte %d", number_of("item", item));
    }
    code("byte 255");
    return true;
}

void ScriptWriter::write_trainer(Words words, Lines lines) {
    const std::string name = scope_, header = name + "#header", later = name + "#later";
    const int event = number_of("event", words[4]), person = map_->person(name);
    // People are numbered from 1. A name that is not on the map has 0 and sees nobody.
    const int sees = person ? map_->map.people[static_cast<std::size_t>(person) - 1].sees : 0;
    std::string before, beaten;
    code(name + ": | byte 8 | ld hl, " + header + "| call talk_to_trainer | jp text_script_end");
    for (const Statement& part : statements_of(lines)) {
        line_ = part.line;
        if (part.text == "before") {
            before = text_label(part.below);
        } else if (part.text == "beaten") {
            beaten = text_label(part.below);
        } else {
            // Any other part is the script for later talks. The changed scope gives it the label
            // that the header names.
            scope_ = later;
            write_script(part.below);
        }
    }
    // Event 37 is bit 5 of the byte at offset 4. The sight lies in the upper half of its byte: 3
    // steps become 48.
    codef("%s: | byte %d, %d | word event_flags + %d", header.c_str(), event % 8, sees << 4,
          event / 8);
    code("word " + before + ", " + later + ", " + beaten + ", " + beaten);
}

// Scripts

void ScriptWriter::write_body(std::span<const Statement> statements) {
    for (std::size_t i = 0; i < statements.size();) {
        const Statement& statement = statements[i];
        line_ = statement.line;
        const std::vector<std::string_view> words = words_of(statement);
        if (words[0] == "if" || words[0] == "unless") {
            i = write_choice(statements, i, words);
            continue;
        }
        // Moves on first, so that the rest handed to fight() begins behind the battle.
        ++i;
        if (words[0] == "startbattle") {
            fight(statements.subspan(i));
            // fight() has taken over everything below, so nothing more may be written here.
            return;
        }
        if (words[0] == "first_two") {
            // Of such a pair only this body is written, in place and without a test; "third" is
            // passed over.
            write_body(statements_of(statement.below));
        } else if (words[0] != "third") {
            write_sentence(words, statement.below);
        }
    }
}

/// An "if" with its "else"; answers which statement comes next.
std::size_t ScriptWriter::write_choice(std::span<const Statement> statements, std::size_t at,
                                       Words words) {
    const bool wanted = words[0] == "if";
    const std::string other = new_label(), end = new_label();
    const std::optional<bool> known = ask(words.subspan(1), wanted, other);
    // Written when the answer is open or is the wanted one. For "unless" with a known no, that
    // means the body stands without any test.
    if (known.value_or(wanted) == wanted) {
        write_body(statements_of(statements[at].below));
    }
    // Has to be read before the label below sets reached_. A body that has already ended needs no
    // jump over the "else".
    const bool needs_end = reached_ && !known;
    ++at;
    const std::vector<std::string_view> next =
        at < statements.size() ? words_of(statements[at]) : std::vector<std::string_view>{};
    const bool has_else = !next.empty() && next[0] == "else";
    if (has_else && needs_end) {
        code("jp " + end);
    }
    if (!known) {
        code(other + ":");
        reached_ = true;
    }
    if (!has_else) {
        return at;
    }
    line_ = statements[at].line;
    const bool chained = next.size() > 1;
    if (known == wanted) { // what stands below is never told
        // A chain of "else if" is skipped as a whole, a plain "else" as a single statement.
        do {
            ++at;
        } while (chained && at < statements.size() && statements[at].text.starts_with("else"));
        return at;
    }
    if (chained) {
        // Without its "else" the rest reads as an ordinary "if" or "unless", and the call answers
        // where the whole chain ends.
        at = write_choice(statements, at, Words(next).subspan(1));
    } else {
        write_body(statements_of(statements[at++].below));
    }
    if (needs_end) {
        code(end + ":");
        // The first branch jumps here, so the code goes on even if the "else" has ended.
        reached_ = true;
    }
    return at;
}

void ScriptWriter::write_end() {
    // May be called twice in a row: after a jump or an earlier ending nothing is written.
    if (reached_) {
        code(end_ == End::TEXT      ? "jp text_script_end"
             : end_ == End::ROUTINE ? "ret"
                                    : "xor a | ld [cur_map_script], a | ret");
    }
    reached_ = false;
}

/// A battle ends what stands below it: that goes on in a state of the map's own.
void ScriptWriter::fight(std::span<const Statement> rest) {
    std::vector<std::string>& states = states_[map_];
    const std::string label = new_label() + "#after";
    // States after battles are numbered behind those of the scenes. The size is read before the
    // label is added, so the first battle on a map gets the first free state and the second the
    // one after it.
    codef("ld a, %d | ld [cur_map_script], a",
          FirstMap::scene_state(map_->scenes()) + static_cast<int>(states.size()));
    states.push_back(label);
    Later later{label, map_, {}};
    // The statements are laid out as plain lines again, each followed by what stands below it, for
    // write() to read later.
    for (const Statement& statement : rest) {
        later.lines.push_back({statement.line, 0, std::string(statement.text)});
        later.lines.insert(later.lines.end(), statement.below.begin(), statement.below.end());
    }
    later_.push_back(std::move(later));
    // The script ends here in its own way; the state set above is where it goes on.
    write_end();
}

/// The map on which a script is heard, or from whose scripts others lead to it.
const FirstMap* ScriptWriter::map_of(const std::string& script) const {
    for (const FirstMap& map : country_.maps()) {
        const auto hooked = std::ranges::count(map.map.hooks, script, &KitMap::Hook::script);
        if (map.map.file == file_.name && (hooked || std::ranges::count(map.texts, script))) {
            return &map;
        }
    }
    // No map names the script directly, so the search goes back to the first block that jumps to
    // it or calls it, and asks for the map of that one.
    for (const std::vector<SourceLine>* lines : {&file_.scripts, &file_.retold}) {
        for (const Statement& block : statements_of(*lines)) {
            const std::vector<std::string_view> words = words_of(block);
            const bool leads = std::ranges::any_of(block.below, [&](const SourceLine& line) {
                return line.text == "sjump " + script || line.text == "scall " + script;
            });
            // A script that only leads to itself says nothing about its map.
            if (leads && words.size() > 1 && words[1] != script) {
                return map_of(std::string(words[1]));
            }
        }
    }
    return nullptr;
}

} // namespace tavrel
