/*
 * Runs the program with its window in memory and obeys standard input, printing a record for each
 * line that is neither blank nor a comment. session() reads the lines, carry_out() does what
 * concerns the window itself, and what it does not know goes to the Traveller, which plays through
 * WindowSeat. WindowSeat turns game buttons into keys or fingers, and its pictures() is where time
 * passes and the film is fed. After each line tell() adds what the screen shows, also when the
 * line was refused.
 */
#include <iostream>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/input/vell_button.h"
#include "game/main/program.h"
#include "journey/traveller.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/window_hands.h"

namespace tavrel::workbench {

namespace {

constexpr std::string_view MANUAL =
    "The program's window, drawn in memory. Its time passes only while a line is carried out:\n"
    "  key Return [20]     presses a key for so many pictures; z = A, x = B, Return = START\n"
    "  type NERA           into the field that has the focus\n"
    "  click 120 80        the mouse; also point, and press 120 80 / let 120 80 for a drag\n"
    "  touch 120 80 [20]   a finger, for so many pictures\n"
    "  finger 2 120 80     puts a second one down, or slides it there; finger 2 lifts it\n"
    "  hold B              keeps a button down whatever else is pressed, until: drop B\n"
    "  wait 60             pictures, sixty a second\n"
    "  size 1280x720 [1]   and so many pictures to settle\n"
    "  close               presses the window's own X, and tells whether it went\n"
    "  shot OUT.png        what the window shows now\n"
    "  film 30             keeps every 30th picture from now on\n"
    "  film OUT.png        writes them on one sheet\n"
    "  film 30 OUT         writes OUT1.png, OUT2.png ... whenever a sheet is full\n"
    "With --hands fingers, the buttons are those on the screen.\n"
    "While a game is on, also what journey/traveller.h lists: walk 7 18, read to the end, win "
    "...\n";

/// What presses the game's buttons where nobody has chosen other keys, by Button.
constexpr const char* KEYS[] = {"", "Up", "Down", "Left", "Right", "Z", "X", "Return", "Backspace"};

/// In the middle of a button of the game, or of an arm of the cross, as the window shows it.
Point place_on(const Gen2TouchPad& pad, Button button) {
    const VellTouchLayout& layout = pad.layout();
    const Point way = VellButton::vector(button);
    // The row is read only for a button off the cross, which must therefore be listed in
    // GROUP_BUTTONS; the four arms share one group.
    const auto* const row = std::ranges::find(VellTouchLayout::GROUP_BUTTONS, button,
                                              &VellTouchLayout::GroupButton::button);
    const RectF group = layout.group_rect(
        VellButton::is_direction(button) ? VellTouchLayout::GROUP_PAD : row->group, pad.area(),
        pad.orientation());
    const PointF at = group.centre();
    const double unit = pad.place().point_scale;
    // A third of the group leads from its centre to the middle of an arm: in a group 90 wide the
    // centre is at 45, and a way of x = 1 gives 75, the middle of the last third. Scale and origin
    // of the pad then turn that into window coordinates.
    return {static_cast<int>(pad.place().pad.x + (at.x + way.x * group.width / 3) * unit),
            static_cast<int>(pad.place().pad.y + (at.y + way.y * group.height / 3) * unit)};
}

/// Plays in the window, by its keys or with fingers on the buttons that it shows.
class WindowSeat : public Seat {
    // Declared before fingers and mouse, whose initializers already use it: members are
    // initialized in the order of declaration. The program must outlive the seat.
    Program& program_;

public:
    WindowSeat(Program& program, bool touches) : program_(program), touches_(touches) {}

    /// Null while no game is on.
    Gen2WorldScreen* world() const {
        return dynamic_cast<Gen2WorldScreen*>(program_.app().screen());
    }
    // The Refusal is caught in session() and becomes the answer to the line.
    Gen2WorldScreen& screen() override {
        return world() ? *world() : throw Refusal("no game is on");
    }

    // Changes the input only when another button is held than in the last frame, so a long walk is
    // one unbroken press. With keys the old one goes up before the new one goes down. With fingers
    // the old way is not lifted, since all directions share one finger and putting it elsewhere
    // slides it.
    void frame(Button held) override {
        if (held != held_) {
            if (!touches_ || held == Button::NONE) {
                use(held_, false);
            }
            use(held, true); // the thumb slides over the cross
            held_ = held;
        }
        pictures(1);
    }

    // Takes three pictures, two with the button down and one after it, and one more before them if
    // a way was still held.
    void press(Button button) override {
        if (held_ != Button::NONE) { // else what was just seen may be another question by then
            frame(Button::NONE);
        }
        use(button, true);
        pictures(2);
        use(button, false);
        pictures(1);
    }

    /// The way on is nobody's any more.
    void let_go() { use(std::exchange(held_, Button::NONE), false); }

    // Runs the pictures singly, so that the film can take any of them and a full sheet is written
    // before the next one comes.
    void pictures(int count) {
        for (; count > 0; --count) {
            program_.platform().run_pictures(1);
            film_.frame([this] { return program_.platform().snapshot(); });
            // Without a name for the reels a full film just stays until end_film(). With the name
            // OUT the first full sheet becomes OUT1.png, as the count goes up before it is used.
            if (!reels_.empty() && film_.full()) {
                film_.write(reels_ + std::to_string(++reel_) + ".png");
                film_.clear();
            }
        }
    }

    // Replaces a film that is still running, along with its unwritten pictures, and numbers the
    // sheets from 1 again.
    void begin_film(int every, const std::string& reels) {
        film_ = film_of(every);
        reels_ = reels;
        reel_ = 0;
    }
    Record end_film(const std::string& path) {
        // The seat is back to the film it began with before the old one is written.
        return std::exchange(film_, film_of(0)).write(path);
    }

    Fingers fingers{program_.platform()};
    Mouse mouse{program_.platform()};

    /// Presses or lets go a button.
    void use(Button button, bool pressed) {
        // Lets frame() and let_go() pass on NONE without asking first.
        if (button == Button::NONE) {
            return;
        }
        if (!touches_) {
            // The value of the button is the index, so KEYS must keep the order of the Button
            // values.
            use_key(program_.platform(), KEYS[static_cast<int>(button)], pressed);
            return;
        }
        // Directions share finger 10, and each other button has its own: one with the value 5 gets
        // finger 15. So a button can be down while the thumb stays on the cross.
        const int finger =
            VellButton::is_direction(button) ? THUMB : THUMB + static_cast<int>(button);
        const Gen2TouchPad* const pad = program_.input().touch().active_touch_pad();
        // Letting go comes before the question whether the pad is visible, so a finger can still
        // be lifted after the buttons have vanished.
        if (!pressed) {
            fingers.lift(finger);
        } else if (pad && pad->visible()) {
            fingers.put(finger, place_on(*pad, button));
        } else {
            throw Refusal("there are no buttons to touch");
        }
    }

private:
    static Film film_of(int every) { return {every, 60, 6}; }
    static constexpr int THUMB = 10; ///< those below are the user's own

    const bool touches_;
    // What frame() last held. Buttons put down by use() alone are not noted here, so neither
    // frame() nor let_go() lets them go.
    Button held_ = Button::NONE;
    Film film_ = film_of(0);
    std::string reels_; ///< what the names of full sheets begin with
    int reel_ = 0;
};

/// Where the player is, and what he sees.
void tell(Record& answer, const Screen* screen, WindowSeat& seat, Traveller& traveller) {
    answer["screen"] = screen ? std::string(screen->name()) : "";
    if (Gen2WorldScreen* world = seat.world()) {
        answer["at"] = place_text(world->stage().world);
        if (const std::string text = traveller.standing_text(); !text.empty()) {
            answer["text"] = text;
        }
        const std::vector<std::string> open = open_screens(world->stage());
        answer["over"] = List(open.begin(), open.end());
    }
}

// Carries out one line, which must not be empty, as its first word is read unasked. Verbs are
// tried in order, and most end in the common success at the bottom; those with an answer of their
// own return early.
Record carry_out(const std::string& line, Program& program, WindowSeat& seat,
                 Traveller& traveller) {
    Platform& platform = program.platform();
    const std::vector<std::string> words = split_text(line, ' ');
    // A missing word gives the usual value: "key Return" holds the key for 3 pictures, "key Return
    // 20" for 20.
    const auto number = [&](std::size_t place, int usual) {
        return place < words.size() ? static_cast<int>(number_of_text(words[place], usual)) : usual;
    };
    const std::string& verb = words[0];
    const std::string object = words.size() > 1 ? words[1] : "";
    const Point at{number(1, 0), number(2, 0)};
    constexpr int PRESSED = 3;
    if (verb == "key") {
        use_key(platform, object, true);
        seat.pictures(number(2, PRESSED));
        use_key(platform, object, false);
        seat.pictures(1);
    } else if (verb == "type") {
        // Taken from the line and not from the words, so that spaces within the text survive.
        type_text(platform, trimmed(std::string_view(line).substr(verb.size())));
        seat.pictures(1);
    } else if (verb == "close") {
        const bool gone = close_window(platform);
        seat.pictures(SETTLED);
        // The line counts as done even if the window stayed; only "closed" tells that.
        return {{"ok", true}, {"closed", gone}};
    } else if (verb == "point") {
        seat.mouse.point(at);
        seat.pictures(1);
    } else if (verb == "click" || ((verb == "press" || verb == "let") && at.x)) {
        // A click is both halves, while "press" and "let" do one each, so that "point" lines can
        // come between them for a drag. Both need an x other than 0; otherwise, as with "press A
        // 2", the line goes on to the traveller.
        if (verb != "let") {
            seat.mouse.press(at);
            seat.pictures(PRESSED);
        }
        if (verb != "press") {
            seat.mouse.let(at);
        }
        seat.pictures(1);
    } else if (verb == "touch") {
        seat.fingers.put(0, at);
        seat.pictures(number(3, PRESSED));
        seat.fingers.lift(0);
        seat.pictures(1);
    } else if (verb == "finger") {
        // Finger, column and row make four words with the verb; anything shorter lifts the finger.
        if (words.size() > 3) {
            seat.fingers.put(number(1, 0), {number(2, 0), number(3, 0)});
        } else {
            seat.fingers.lift(number(1, 0));
        }
        seat.pictures(1);
    } else if (verb == "hold" || verb == "drop") {
        const Button button = button_called(object);
        if (button == Button::NONE) {
            return Result::refusal("there is no such button").to_record();
        }
        // Goes past frame(), so the button stays down through later lines until it is dropped.
        seat.use(button, verb == "hold");
        seat.pictures(1);
    } else if (verb == "wait") {
        seat.pictures(number(1, SETTLED));
    } else if (verb == "size") {
        resize_window(platform, object);
        seat.pictures(number(2, SETTLED));
    } else if (verb == "shot") {
        // No picture passes here, so the shot shows the window just as the last line left it.
        return write_picture(platform.snapshot(), object);
    } else if (verb == "film" && number(1, 0) > 0) {
        // A number begins a film; any other word falls to the next branch as the name of the file
        // to write.
        seat.begin_film(number(1, 0), words.size() > 2 ? words[2] : "");
    } else if (verb == "film") {
        return seat.end_film(object);
    } else {
        const std::optional<Result> done = traveller.take(line);
        // The traveller may end in the middle of a step; without this the way would stay pressed
        // while later lines run.
        seat.let_go();
        return done
            .value_or(Result::refusal(
                "nobody knows how to do that: the first lines tell what can be said"))
            .to_record();
    }
    return Result::success().to_record();
}

Record session(const Call& call) {
    std::fprintf(stderr, "%s", std::string(MANUAL).c_str());
    Platform::hide();
    Program program(call.launch, call.folders);
    // A seed of 0 is the same as none and leaves the random numbers as they are.
    if (const int seed = call.number("--seed", 0)) {
        program.services.random.reseed(static_cast<std::uint64_t>(seed));
    }
    // Seat and traveller refer to what is declared before them, so this order also makes them go
    // first at the end.
    WindowSeat seat(program, call.launch.value_of("--hands") == "fingers");
    Traveller traveller(seat);
    resize_window(program.platform(), call.launch.value_of("--size"));
    seat.pictures(SETTLED);
    // Any refused line makes the whole session fail. The last such line is the one reported, and
    // later successes do not clear it.
    Result end = Result::success();
    for (std::string line; std::getline(std::cin, line);) {
        line = trimmed(line);
        if (line.empty() || line.starts_with("//")) {
            continue;
        }
        Record answer;
        // A Refusal costs only its own line, and the session reads on; other exceptions leave the
        // loop.
        try {
            answer = carry_out(line, program, seat, traveller);
        } catch (const Refusal& why) {
            answer = Result::refusal(why.what()).to_record();
        }
        if (!flag_of(answer, "ok")) {
            end = Result::refusal(line);
        }
        // The screen is asked for only now, since the line may have opened another one.
        tell(answer, program.app().screen(), seat, traveller);
        print(answer);
    }
    return end.to_record();
}

const Registered SESSION{
    {"session",
     "",
     "Runs the program's window and does what standard input says, line by line. It tells how when "
     "it starts.",
     {{"--size 390x844", "the window's"},
      {"--hands fingers", "presses the buttons on the screen"},
      {"--seed 1", "the same luck each time"},
      CLOCK,
      MODS},
     session,
     true}};

} // namespace

} // namespace tavrel::workbench
