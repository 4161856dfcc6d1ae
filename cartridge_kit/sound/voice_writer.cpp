/*
 * Turns the words of one voice into the commands of one sound channel and adds up its ticks on the
 * way. write() sends them through write_words(), which hands repeats, phrases, settings and notes
 * to their own methods and is entered again for what is nested. They share state_, which holds
 * what the driver was last told and what the next note wants, so a command goes out only where
 * something changes. The same bytes can therefore sound different from another start, and repeats,
 * phrases and the loop mark compare or restore the state. Phrase programs are kept apart and
 * appended last.
 */
#include "cartridge_kit/sound/voice_writer.h"

#include <algorithm>
#include <utility>

namespace tavrel {
namespace {

constexpr int LONGEST_NOTE = 255; ///< ticks; the driver multiplies in a byte
constexpr int UNITS = 16;         ///< of the note's speed, at most
constexpr int MAX_PROGRAM = 0x3000;
// Open repeats and phrases count together, but the limit is tested only where a phrase plays
// another phrase.
constexpr int MAX_DEPTH = 8;

// Reads the digits at the front and leaves what follows them in rest, so that the caller can go on
// with a dot, a comma or the next note: "8.d" gives 8 and leaves ".d".
int take_number(const SoundWord& word, std::string_view& rest, int low, int high) {
    const std::size_t end = std::min(rest.find_first_not_of("0123456789"), rest.size());
    const int number = number_in(word, rest.substr(0, end), low, high);
    rest.remove_prefix(end);
    return number;
}

// An empty view has no front, so the end of the text comes back as a zero character.
char take(std::string_view& rest) {
    const char first = rest.empty() ? '\0' : rest.front();
    rest.remove_prefix(rest.empty() ? 0 : 1);
    return first;
}

bool take_if(std::string_view& rest, char wanted) {
    if (!rest.starts_with(wanted)) {
        return false;
    }
    rest.remove_prefix(1);
    return true;
}

/// The driver lasts a note for speed times units; sixteenths where they fit.
int speed_for(int ticks, int speed) {
    // A note's byte has four bits for its units, so the ticks must be a whole multiple of the
    // speed, up to sixteen times.
    const auto fits = [ticks](int s) { return s > 0 && ticks % s == 0 && ticks / s <= UNITS; };
    // The speed in force comes first, since keeping it saves a command. At speed 12, 48 ticks make
    // 4 units; 8 ticks fail at 12, 24 and 6 and take 8.
    for (const int usual : {speed, 12, 24, 6, 8, 16, 4, 3}) {
        if (fits(usual)) {
            return usual;
        }
    }
    int any = 1;
    // Ends at the latest when any reaches ticks, which makes one unit. That happens with 37 ticks,
    // whose only smaller divisor would need 37 units.
    while (!fits(any)) {
        ++any;
    }
    return any;
}

} // namespace

// The voice is the number of a Kind, 0 to 3, and a fanfare uses the channel four places up.
// Settings and instruments are held by reference and must outlive the writer.
VoiceWriter::VoiceWriter(int voice, const VoiceSettings& settings, const Instruments& instruments)
    : kind_(static_cast<Kind>(voice)),
      settings_(settings),
      instruments_(instruments),
      program_(settings.fanfare ? voice + 4 : voice) {}

// Serves for one voice, as nothing resets the program, the ticks or the state afterwards. The
// result splits the ticks at the loop mark: 192 before the @ and 768 after it give an intro of 192
// and a loop of 768.
VoiceLength VoiceWriter::write(const Words& words, bool first) {
    if (settings_.fanfare) {
        program_.put(SoundCommand::TOGGLE_EFFECT_NOTES);
    }
    if (first) {
        program_.put(SoundCommand::TEMPO, settings_.tempo >> 8, settings_.tempo & 0xFF);
        if (settings_.fanfare) {
            program_.put(SoundCommand::MUSIC_RESTS);
        }
    }
    write_words(words.begin(), words.end());
    VoiceLength length{ticks_, 0};
    if (loop_place_ != UNKNOWN) {
        length = {loop_ticks_, ticks_ - loop_ticks_};
        // The notes at the mark leave out whatever the driver already held there. The jump arrives
        // with the state of the voice's end instead, so the difference has to go out first.
        return_to(loop_state_);
        program_.put(SoundCommand::JUMP);
        program_.put_address(loop_place_);
    } else {
        if (first && settings_.fanfare) {
            program_.put(SoundCommand::MUSIC_PLAYS_ON);
        }
        program_.put(SoundCommand::RETURN);
    }
    // Phrases stand behind the closing jump or return, where the channel cannot run into them.
    // Their places are known only now, so the calls get their addresses here.
    for (const auto& [name, phrase] : phrases_) {
        const int start = program_.append(phrase.program);
        for (const int call : phrase.calls) {
            program_.set_address(call, start);
        }
    }
    return length;
}

// Takes a range instead of a whole list, so that repeat() can send the inside of a bracket through
// it again.
void VoiceWriter::write_words(Word from, Word to) {
    for (Word word = from; word != to; ++word) {
        const std::string& text = word->text;
        // Tested before each word, because nested repeats that have to be written out grow fast:
        // three levels of )99 make 970299 passes. Inside a phrase it measures the phrase's own
        // program.
        if (program_.size() > MAX_PROGRAM) {
            throw SoundFault(word->line, "the voice grows too long for its bank");
        }
        if (text == "(") {
            int open = 1;
            Word end = word + 1;
            for (; end != to; ++end) {
                // The first character decides, since a closing bracket carries its number with it:
                // )4 plays the words four times, a bare ) twice.
                open += end->text[0] == '(' ? 1 : end->text[0] == ')' ? -1 : 0;
                if (open == 0) {
                    break;
                }
            }
            if (end == to) {
                throw SoundFault(word->line, "this ( is never closed");
            }
            const std::string_view times = std::string_view(end->text).substr(1);
            repeat(word + 1, end, times.empty() ? 2 : number_in(*end, times, 1, 99));
            word = end;
        } else if (text == "@") {
            mark_loop(*word);
        } else if (text == "|") {
            check_bar(*word);
        } else if (text[0] == '{') {
            play_phrase(*word);
        } else if (const std::size_t sign = text.find('='); sign != std::string::npos) {
            set(*word, std::string_view(text).substr(0, sign),
                std::string_view(text).substr(sign + 1));
        } else {
            read_notes(*word);
        }
    }
}

// Writes the words until one pass leaves the state as it found it, then lets the driver loop over
// that pass. In "v12 ( c4 )4" at the start of a voice, the first pass also sets speed, volume and
// octave; the second changes nothing and two are left, which gives LOOP 3. In "( c4 > )3" the
// wanted octave moves with each pass, so all three are written out.
void VoiceWriter::repeat(Word from, Word to, int times) {
    ++depth_;
    for (int left = times; left > 0;) {
        const State before = state_;
        const int start = program_.size();
        const int ticks = ticks_;
        const int bars = bars_;
        // Cleared so that the flag afterwards tells of this pass alone. The old value is merged
        // back in below, for a repeat around this one.
        const bool outer_looped = std::exchange(looped_, false);
        write_words(from, to);
        --left;
        const bool inner_looped = std::exchange(looped_, looped_ || outer_looped);
        if (left > 0 && state_ == before && !inner_looped) {
            // The driver's count includes the pass that is already written.
            program_.put(SoundCommand::LOOP, left + 1);
            program_.put_address(start);
            looped_ = true;
            // These passes exist only as a loop but still take time. They also fill the current
            // bar, unless the words contain a |, which starts the bar's count anew in each pass.
            const int rest = left * (ticks_ - ticks);
            ticks_ += rest;
            bar_ticks_ += bars_ == bars ? rest : 0;
            break;
        }
    }
    --depth_;
}

void VoiceWriter::play_phrase(const SoundWord& word) {
    const std::string name = word.text.substr(1, word.text.size() - 2);
    const auto words = settings_.phrases.find(name);
    if (words == settings_.phrases.end() || !word.text.ends_with('}')) {
        throw SoundFault(word.line, "there is no phrase " + word.text);
    }
    // A phrase inside a phrase is written out in place, because a second call would overwrite the
    // only way back. The depth stops a phrase that contains itself, which would otherwise recurse
    // without end.
    if (in_phrase_) {
        if (++depth_ > MAX_DEPTH) {
            throw SoundFault(word.line, "the phrase " + word.text + " plays itself");
        }
        write_words(words->second.begin(), words->second.end());
        --depth_;
        return;
    }
    // The starting state belongs to the key, because a phrase leaves out commands that its caller
    // has already given. If a voice opens with the same phrase three times, the first call may
    // need a program of its own, while the third shares the second's once the state has settled.
    const auto key = std::pair(name, state_);
    auto known = phrases_.find(key);
    if (known == phrases_.end()) {
        known = phrases_.emplace(key, write_phrase(words->second)).first;
    }
    Phrase& phrase = known->second;
    program_.put(SoundCommand::CALL);
    // The address stays open for now; write() fills it in through this list.
    phrase.calls.push_back(program_.put_address());
    state_ = phrase.end;
    ticks_ += phrase.ticks;
    bar_ticks_ = phrase.bar_ticks;
    // A loop inside the phrase uses the channel's one counter, so a repeat around this call must
    // not become a loop too.
    looped_ = looped_ || phrase.looped;
}

// Borrows the writer's own members: the caller's program, ticks and loop flag are put aside, the
// words run through write_words(), and the exchanges at the end take the result out and put the
// old values back. The state is not cleared, because the phrase begins with what the caller's
// channel holds.
VoiceWriter::Phrase VoiceWriter::write_phrase(const Words& words) {
    ChannelProgram outer = std::exchange(program_, ChannelProgram());
    const State outer_state = state_;
    const int outer_ticks = std::exchange(ticks_, 0);
    const int outer_bar = bar_ticks_;
    const bool outer_looped = std::exchange(looped_, false);
    in_phrase_ = true;
    ++depth_;
    write_words(words.begin(), words.end());
    --depth_;
    in_phrase_ = false;
    program_.put(SoundCommand::RETURN);

    Phrase phrase{std::exchange(program_, std::move(outer)), std::exchange(state_, outer_state),
                  std::exchange(ticks_, outer_ticks),        std::exchange(bar_ticks_, outer_bar),
                  std::exchange(looped_, outer_looped),      {}};
    return phrase;
}

// Keeps the place, ticks and state that write() needs for the jump at the end. Within a repeat or
// a phrase the words may be written more than once or into another program, so there would be no
// single place to return to.
void VoiceWriter::mark_loop(const SoundWord& word) {
    if (depth_ > 0 || loop_place_ != UNKNOWN) {
        throw SoundFault(word.line, "a voice has one @, outside of repeats and phrases");
    }
    loop_place_ = program_.size();
    loop_ticks_ = ticks_;
    loop_state_ = state_;
    // The bar's count starts anew, so an intro may end in the middle of a bar.
    bar_ticks_ = 0;
}

void VoiceWriter::check_bar(const SoundWord& word) {
    // Before the first | a short bar passes as an upbeat, but an overfull one does not; later bars
    // must match exactly. With 180 ticks in a bar of 192 the message says 15.00, as a sixteenth
    // has 12 ticks.
    if (bar_ticks_ != settings_.bar && (bars_ > 0 || bar_ticks_ > settings_.bar)) {
        const double sixteenth = VoiceSettings::WHOLE / 16.0;
        throw SoundFault(word.line, "the bar before this | has " +
                                        std::to_string(bar_ticks_ / sixteenth).substr(0, 5) +
                                        " sixteenths");
    }
    ++bars_;
    bar_ticks_ = 0;
}

// Duty, panning and vibrato go out at once if they change. Wave and kit are only noted: the wave
// travels with the envelope in prepare(), and note() switches the kit.
void VoiceWriter::set(const SoundWord& word, std::string_view name, std::string_view value) {
    const auto change = [&](int& held, int wanted, SoundCommand command) {
        if (std::exchange(held, wanted) != wanted) {
            program_.put(command, wanted);
        }
    };
    if (name == "duty" && kind_ <= SQUARE_2) {
        change(state_.duty, duty_of(word, value), SoundCommand::DUTY);
    } else if (name == "pan") {
        const int sides = value == "left" ? 0xF0 : value == "right" ? 0x0F : 0xFF;
        change(state_.panning, sides, SoundCommand::PANNING);
    } else if (name == "vibrato" && kind_ != DRUMS) {
        set_vibrato(word, value);
    } else if (name == "wave" && kind_ == WAVE) {
        state_.wave = number_in(word, value, 0, Instruments::WAVE_COUNT - 1);
    } else if (name == "kit" && kind_ == DRUMS) {
        state_.wanted_kit =
            number_in(word, value, 0, static_cast<int>(instruments_.drums.size()) - 1);
    } else {
        throw SoundFault(word.line, "this voice has no setting \"" + std::string(name) + "\"");
    }
}

// Reads delay, depth and speed. "18,2,5" gives the shape 0x25 and the packed value 0x1225, which
// return_to() takes apart again; "off" packs to 0.
void VoiceWriter::set_vibrato(const SoundWord& word, std::string_view value) {
    int delay = 0, depth = 0, speed = 0;
    if (value != "off") {
        delay = take_number(word, value, 0, 255);
        take_if(value, ',');
        depth = take_number(word, value, 1, 15);
        take_if(value, ',');
        speed = take_number(word, value, 0, 15);
    }
    const int shape = depth << 4 | speed;
    const int wanted = delay << 8 | shape;
    if (std::exchange(state_.vibrato, wanted) != wanted) {
        program_.put(SoundCommand::VIBRATO, delay, shape);
    }
}

// One word may hold many signs, as in "l8cde>c". The tests for r and l come before the drum kit
// and the others after it, so a kit cannot use those two letters but may use v, o or c for a drum.
void VoiceWriter::read_notes(const SoundWord& word) {
    std::string_view rest = word.text;
    while (!rest.empty()) {
        const char sign = take(rest);
        if (sign == 'r') {
            note(word, 0, read_length(word, rest));
        } else if (sign == 'l') {
            state_.length = read_length(word, rest);
        } else if (kind_ == DRUMS) {
            const auto& drums = instruments_.drums.at(static_cast<std::size_t>(state_.wanted_kit));
            const auto drum = drums.find(sign);
            if (drum == drums.end()) {
                throw SoundFault(word.line, std::string("the kit has no drum \"") + sign + "\"");
            }
            note(word, drum->second, read_length(word, rest));
        } else if (sign == 'v') {
            read_volume(word, rest);
        } else if (sign == 'o') {
            // Octave signs change only the wish. The command follows with the next pitch in
            // set_octave(), so "><" writes nothing.
            state_.wanted_octave = take_number(word, rest, 1, 9);
        } else if (sign == '>') {
            ++state_.wanted_octave;
        } else if (sign == '<') {
            --state_.wanted_octave;
        } else if (sign >= 'a' && sign <= 'g') {
            // Steps back over the letter, so that read_pitch() can take it together with its # or
            // -. In "c4d8" the rest is "8" at this point, and 4 - 1 - 1 = 2 is the place of the d.
            rest = std::string_view(word.text).substr(word.text.size() - rest.size() - 1);
            read_pitch(word, rest);
        } else {
            throw SoundFault(word.line, "\"" + word.text + "\" is no note");
        }
    }
}

void VoiceWriter::read_volume(const SoundWord& word, std::string_view& rest) {
    const std::size_t end = std::min(rest.find_first_not_of("0123456789+-"), rest.size());
    const std::string_view volume = rest.substr(0, end);
    rest.remove_prefix(end);
    if (kind_ != WAVE) {
        state_.volume = envelope_of(word, volume);
        return;
    }
    const int percent = number_in(word, volume, 0, 100);
    // The wave channel has four levels instead of an envelope: 76 to 100 percent become code 1, 38
    // to 75 code 2, 1 to 37 code 3, and 0 is silence.
    state_.volume = percent > 75 ? 1 : percent > 37 ? 2 : percent > 0 ? 3 : 0;
}

void VoiceWriter::read_pitch(const SoundWord& word, std::string_view& rest) {
    std::string name(1, take(rest));
    if (rest.starts_with('#') || rest.starts_with('-')) {
        name += take(rest);
    }
    const int semitone = semitone_of(word, name + std::to_string(state_.wanted_octave));
    const int ticks = read_length(word, rest);
    int target = UNKNOWN;
    if (take_if(rest, '/')) {
        if (kind_ != SQUARE_1) {
            throw SoundFault(word.line, "only square1 can slide");
        }
        // The target takes the whole rest of the word, so no further note can follow a slide
        // there. The wanted octave is not added to it.
        target = semitone_of(word, rest);
        rest = {};
    }
    // Speed, volume and octave go out before the slide, so that SLIDE stands directly ahead of its
    // note. The prepare() inside note() then finds nothing left to tell.
    prepare(word, ticks, true);
    set_octave(word, semitone / 12);
    if (target != UNKNOWN) {
        program_.put(SoundCommand::SLIDE, 0,
                     octave_code(word, target / 12) << 4 | (target % 12 + 1));
    }
    note(word, semitone % 12 + 1, ticks);
}

/// Ticks of "4", "8.", "2^16"; without a number the last length.
int VoiceWriter::read_length(const SoundWord& word, std::string_view& rest) {
    if (rest.empty() || rest[0] < '0' || rest[0] > '9') {
        return state_.length;
    }
    // Adds up the parts joined by ^, each with its dots: "8." is 24 + 12 = 36 ticks, "2^16" is 96
    // + 12 = 108. The whole sum becomes the length for later notes without a number.
    int ticks = 0;
    do {
        const int part = take_number(word, rest, 1, 64);
        int length = VoiceSettings::WHOLE / part;
        // A 12 works and gives 16 ticks. A 5 does not: 192 / 5 is cut to 38, and 38 * 5 is only
        // 190.
        if (length * part != VoiceSettings::WHOLE) {
            throw SoundFault(word.line, "\"" + word.text + "\" has a length that nobody can count");
        }
        ticks += length;
        while (take_if(rest, '.')) {
            length /= 2;
            ticks += length;
        }
    } while (take_if(rest, '^'));
    state_.length = ticks;
    return ticks;
}

/// Tells the driver what it does not know yet about the next note.
void VoiceWriter::prepare(const SoundWord& word, int ticks, bool sounds) {
    // The product counts 256ths of a frame. At tempo 192 one tick makes 192 and is refused, two
    // make 384 and pass.
    if (ticks * settings_.tempo < 256) {
        throw SoundFault(word.line, "\"" + word.text + "\" is shorter than a frame");
    }
    if (sounds && kind_ != DRUMS && state_.volume == UNKNOWN) {
        throw SoundFault(word.line, "how loud? say v12 or the like first");
    }
    const int speed = speed_for(ticks, state_.speed);
    // A rest needs no volume, so it keeps the envelope the channel has, or 0 at the start of a
    // voice.
    const int wanted = sounds ? envelope() : std::max(0, state_.envelope);
    // NOTE_TYPE brings the envelope along, except for drums, so VOLUME is needed only while the
    // speed stays the same.
    if (speed != state_.speed) {
        program_.put(SoundCommand::NOTE_TYPE, speed);
        if (kind_ != DRUMS) {
            program_.put(wanted);
        }
    } else if (kind_ != DRUMS && wanted != state_.envelope) {
        program_.put(SoundCommand::VOLUME, wanted);
    }
    state_.speed = speed;
    state_.envelope = wanted;
}

int VoiceWriter::envelope() const {
    // Level 2 with wave 5 makes 0x25.
    return kind_ == WAVE ? state_.volume << 4 | state_.wave : std::max(0, state_.volume);
}

// The nibble is 0 for a rest, 1 to 12 for a pitch, and for drums the number the kit gives.
void VoiceWriter::note(const SoundWord& word, int nibble, int ticks) {
    if (kind_ == DRUMS && state_.kit != state_.wanted_kit) {
        const SoundCommand drums =
            settings_.fanfare ? SoundCommand::EFFECT_DRUMS : SoundCommand::MUSIC_DRUMS;
        if (state_.kit != UNKNOWN) {
            program_.put(drums); // the command takes turns: off first, then on with the next kit
        }
        program_.put(drums, state_.wanted_kit);
        state_.kit = state_.wanted_kit;
    }
    ticks_ += ticks;
    bar_ticks_ += ticks;
    const bool held = nibble != 0 && kind_ != DRUMS;
    // A second part would strike the pitch again, so a long one is refused. A long drum can be
    // split, as its later parts are rests.
    if (held && ticks > LONGEST_NOTE) {
        throw SoundFault(word.line,
                         "\"" + word.text + "\" is held too long: five quarters at most");
    }
    for (int left = ticks; left > 0;) {
        // Keeps each part within the driver's byte: a rest of 300 ticks becomes 192 and 108.
        const int part = left > LONGEST_NOTE ? VoiceSettings::WHOLE : left;
        prepare(word, part, held);
        // The speed that prepare() chose divides the part, so 48 ticks at speed 12 are 4 units,
        // stored as 3.
        program_.put(nibble << 4 | (part / state_.speed - 1));
        left -= part;
        nibble = 0;
    }
}

// A higher code is a deeper octave. The wave channel sounds an octave below a square at the same
// code, so octave 4 is code 5 on a square and 4 on the wave. The squares reach octaves 2 to 9, the
// wave 1 to 8.
int VoiceWriter::octave_code(const SoundWord& word, int octave) const {
    const int code = (kind_ == WAVE ? 8 : 9) - octave;
    if (code < 0 || code > 7) {
        throw SoundFault(word.line, "\"" + word.text + "\" lies beyond the voice's reach");
    }
    return code;
}

void VoiceWriter::set_octave(const SoundWord& word, int octave) {
    const int code = octave_code(word, octave);
    if (std::exchange(state_.octave, code) != code) {
        program_.put(static_cast<int>(SoundCommand::OCTAVE) + code);
    }
}

/// Gives the driver back what it held at an earlier place, so that the notes there sound the same.
void VoiceWriter::return_to(const State& state) {
    // Where the speed was still unknown, the first note at the mark brings its own NOTE_TYPE, so
    // nothing is due here. The same holds for the octave.
    if (state.speed != UNKNOWN &&
        (state.speed != state_.speed || state.envelope != state_.envelope)) {
        program_.put(SoundCommand::NOTE_TYPE, state.speed);
        if (kind_ != DRUMS) {
            program_.put(state.envelope);
        }
    }
    if (state.octave != UNKNOWN && state.octave != state_.octave) {
        program_.put(static_cast<int>(SoundCommand::OCTAVE) + state.octave);
    }
    // No note brings duty, panning or vibrato with it, so an unknown one has to be written out:
    // duty 0, both sides, vibrato off.
    if (state.duty != state_.duty) {
        program_.put(SoundCommand::DUTY, std::max(0, state.duty));
    }
    if (state.panning != state_.panning) {
        program_.put(SoundCommand::PANNING, state.panning == UNKNOWN ? 0xFF : state.panning);
    }
    if (state.vibrato != state_.vibrato) {
        const int vibrato = std::max(0, state.vibrato);
        program_.put(SoundCommand::VIBRATO, vibrato >> 8, vibrato & 0xFF);
    }
    // With an unknown kit at the mark, the first note there switches the drums on by itself, so
    // they must be off when the jump arrives. Otherwise a different kit takes one command for off
    // and one for on.
    if (kind_ == DRUMS && state.kit == UNKNOWN && state_.kit != UNKNOWN) {
        program_.put(settings_.fanfare ? SoundCommand::EFFECT_DRUMS : SoundCommand::MUSIC_DRUMS);
    } else if (state.kit != state_.kit) {
        const SoundCommand drums =
            settings_.fanfare ? SoundCommand::EFFECT_DRUMS : SoundCommand::MUSIC_DRUMS;
        program_.put(drums);
        program_.put(drums, state.kit);
    }
}

} // namespace tavrel
