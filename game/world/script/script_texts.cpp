/*
 * Finds the texts of a run, fills in names and puts them up as the thing that the run waits for.
 * Addresses go through text_at and named texts through special_text, and both are filled from
 * text_context, which gathers the buffers, names and weekday afresh each time. Buffers must
 * therefore be set before the text that uses them is fetched. A text that cannot be found or
 * decoded fails the run.
 */
#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/text_layout.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/import/text/text_filling.h"
#include "game/world/script/script_run.h"

/// What a script says, and the names that its texts fill in.
namespace tavrel {

// With `closes` the text always prompts and its step is the end of the script. Otherwise the step
// is empty, and the text prompts only if its own data says so.
void ScriptRun::show_text(int bank, int address, bool closes) {
    DecodedText decoded = text_at({bank, address});
    if (!decoded.ok) {
        return fail(decoded.reason.empty() ? "invalid_text" : decoded.reason,
                    {{"bank", bank}, {"address", address}});
    }
    // Noted only after decoding has succeeded, so a failed text leaves the earlier place standing.
    last_text = BankedAddress{bank, address};
    waiting_ =
        Waiting{pending::Text{.text = std::move(decoded.text), .prompt = closes || decoded.prompt},
                closes ? Step(end) : Step()};
}

DecodedText ScriptRun::text_at(BankedAddress place) const {
    DecodedText decoded = data.maps().world_text_string(place.bank, place.address, text_context());
    // A number that nobody knows is left out.
    decoded.text = filled(decoded.text, {}, {{Gen2TextStream::NUMBER_MARKER, ""}});
    return decoded;
}

void ScriptRun::show(pending::Text text, Step then) {
    // As long as the player has no name, the marker stays in the text.
    if (!player_name.empty()) {
        text.text = filled(text.text, {}, {{"<PLAYER>", player_name}});
    }
    waiting_ = Waiting{std::move(text), std::move(then)};
}

void ScriptRun::say_all(std::vector<std::string> texts) {
    if (texts.empty()) {
        return;
    }
    std::string first = std::move(texts.front());
    texts.erase(texts.begin());
    // The step carries the remaining texts along. Of a, b, c the first is shown with b and c in
    // its step, then b with c, then c with nothing, and the empty list ends the chain.
    say(std::move(first), [rest = std::move(texts)](ScriptRun& run) { run.say_all(rest); });
}

void ScriptRun::say_special(std::string_view run, std::string_view name, int special, Step then) {
    // Nothing is shown, and `then` is dropped, when the text is missing or the run had failed
    // before.
    if (std::string text = special_text(run, name, special); !failed()) {
        say(std::move(text), std::move(then));
    }
}

void ScriptRun::keep_standing(const Pending& shown) {
    // Works for any kind of wait that has a `text` member; the other kinds give null and leave the
    // standing text as it was.
    const std::string* text = std::visit(
        [](const auto& waiting) -> const std::string* {
            if constexpr (requires { waiting.text; }) {
                return &waiting.text;
            }
            return nullptr;
        },
        shown);
    if (text) {
        standing_text = Gen2TextLayout::standing_page(*text, Lettering::of(data));
    }
}

int ScriptRun::text_bank(int address) const {
    // The bank of the running script goes first. Only if it has no text at this address does the
    // bank of the request count.
    return data.maps().world_text(bank(), address).empty() ? request->bank : bank();
}

TextContext ScriptRun::text_context() const {
    TextContext context;
    context.buffers = {text_buffers.begin(), text_buffers.end()};
    context.ram = {text_ram.begin(), text_ram.end()};
    const std::vector<int> addresses = data.texts().string_buffer_addresses();
    // The same words are offered under the buffer's number and under its memory address, since a
    // text may name either. Numbers beyond the address list are reachable by number only.
    for (const auto& [buffer, text] : text_buffers) {
        if (buffer >= 0 && buffer < static_cast<int>(addresses.size())) {
            context.ram[addresses[buffer]] = text;
        }
    }
    if (!player_name.empty()) {
        context.player = player_name;
    }
    context.rival = rival_name;
    context.mom = "MOM";
    context.words = &data.words();
    context.tarsel = data.words().tarsel;
    context.dravel = data.words().dravel;
    context.weekday = weekday();
    // Holds on to the run, so the context must not outlive it.
    context.far = [this](BankedAddress at) { return data.maps().world_text(at.bank, at.address); };
    return context;
}

void ScriptRun::set_text_buffer(int buffer, std::string text, std::string kind, Record details) {
    // Copied here because the event below takes the string itself.
    text_buffers[buffer] = text;
    emit(events::TextBufferChanged{buffer, std::move(text), std::move(kind), std::move(details)});
}

void ScriptRun::set_text_ram(std::string_view name, std::string text) {
    // A negative address means that the name is unknown here, and the text is dropped without
    // failing the run.
    if (const int address = data.texts().special_text_ram(name); address >= 0) {
        text_ram[address] = std::move(text);
    }
}

std::string ScriptRun::filled_special_text(std::string_view run, std::string_view name) const {
    return Gen2TextStream::fill_context(data.texts().special_text(run, name), text_context());
}

std::string ScriptRun::special_text(std::string_view run, std::string_view name, int special) {
    std::string text = filled_special_text(run, name);
    // The empty text is still returned, so callers have to look at failed() before they use it.
    if (text.empty()) {
        fail("missing_special_text", {{"special", special}, {"run", run}, {"name", name}});
    }
    return text;
}

} // namespace tavrel
