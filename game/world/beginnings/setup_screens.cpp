/*
 * Two screens that put a question to the player and send the answer out by a signal. GenderScreen
 * keeps one drawn picture and drops it when the choice or the fade order changes. ClockSetScreen
 * walks through its phases from the waking text to hour, minute and response; a refused value goes
 * back to its own dial. Its frames advance the text, the steps and the yes/no box, whose answer
 * moves the phase, and buttons are swallowed while one of those three is busy.
 */
#include "game/world/beginnings/setup_screens.h"

#include "game/core/services.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/palettes.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/sound_data.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/options/options.h"
#include "game/render/picture/pic_image.h"
#include "game/world/rules/world_clock.h"

namespace tavrel {

namespace {

using Gen2TextStream::PAGE_BREAK, Gen2TextStream::SCROLL_BREAK;

constexpr int DIAL_FRAMES = 10; ///< before a dial turns
constexpr int NOON = 12;

std::string joined(std::initializer_list<std::string_view> parts) {
    std::string text;
    for (const std::string_view part : parts) {
        text += part;
    }
    return text;
}

} // namespace

std::unique_ptr<GenderScreen> GenderScreen::open(const Services& services, const GameData& data) {
    const std::string& question = data.texts().intro_text("gender");
    auto page = Gen2GenderPage::from_data(data, services.options.textbox_frame);
    return page && !question.empty() ? std::unique_ptr<GenderScreen>(
                                           new GenderScreen(services, question, std::move(page)))
                                     : nullptr;
}

GenderScreen::GenderScreen(const Services& services, const std::string& question,
                           std::unique_ptr<Gen2GenderPage> page)
    : HandheldScreen(services.options),
      question_(question),
      page_(std::move(page)),
      order_(Gen2WorldPalette::FADE_IDENTITY) {
    for (const std::string& option : Gen2GenderPage::options()) {
        menu_.options.emplace_back(option);
    }
    menu_.rows = static_cast<int>(menu_.options.size());
    menu_.flags = Gen2GenderPage::menu_box().flags;
}

void GenderScreen::set_order(int order) {
    // An owner may call this on each frame: the same order again keeps the picture.
    if (order != order_) {
        order_ = order;
        picture_ = nullptr;
    }
}

bool GenderScreen::handle_button(Button button) {
    switch (button) {
        case Button::A:
            // Index 1 is the girl, so closed carries true for it and false for index 0.
            closed(menu_.selected_index() == 1);
            return true;
        case Button::UP:
        case Button::DOWN:
        case Button::LEFT:
        case Button::RIGHT:
            if (menu_.move(button)) {
                picture_ = nullptr;
            }
            return true;
        default:
            return false;
    }
}

void GenderScreen::show(ScreenHost& host) {
    if (!picture_) {
        picture_ = share(
            Gen2PicImage::from_indices(page_->draw(question_, menu_.selected_index()),
                                       Gen2WorldPalette::fade_palette(page_->colors(), order_)));
    }
    host.display({picture_});
}

std::unique_ptr<ClockSetScreen> ClockSetScreen::open(const Services& services,
                                                     const GameData& data) {
    auto page = Gen2ClockPage::from_data(data, services.options.textbox_frame);
    return page ? std::unique_ptr<ClockSetScreen>(
                      new ClockSetScreen(services, data, std::move(page)))
                : nullptr;
}

ClockSetScreen::ClockSetScreen(const Services& services, const GameData& data,
                               std::unique_ptr<Gen2ClockPage> page)
    : HandheldScreen(services.options),
      page_(std::move(page)),
      sound_(services.sound.new_player()),
      box_(services, data) {
    // Captures data by reference, with no member for it: the game data has to outlive this screen.
    box_.prompt_answered.listen(
        [this, &data](int effect) { sound_->play(data.sounds().effect(effect)); });
    steps_.fade_from_black();
    steps_.start([this] {
        constexpr std::string_view SLEEP = "………………………………";
        box_.visible = true;
        box_.show_text(joined({SLEEP, "\n", SLEEP, PAGE_BREAK, "Zzz… Hm? Wha…?\nYou woke me up!",
                               PAGE_BREAK, "Will you check the\nclock for me?"}));
    });
}

void ClockSetScreen::dial(Phase phase) {
    phase_ = phase;
    box_.show_text(phase == Phase::HOUR ? "What time is it?" : "How many minutes?", false);
    // Runs ten frames of steps with nothing to do afterwards. handle_button() swallows presses
    // meanwhile, so the press that opened the dial cannot also turn it.
    steps_.wait(DIAL_FRAMES);
    steps_.start({});
}

void ClockSetScreen::confirm() {
    box_.show_text(sets_hour() ? "What?\n" + value() + "?" : "Whoa! " + value() + "?", false);
    phase_ = sets_hour() ? Phase::HOUR_CONFIRM : Phase::MINUTE_CONFIRM;
    confirm_ = YesNo();
}

void ClockSetScreen::answer(bool yes) {
    if (!yes) {
        // hour_ and minute_ are left as dialled, so after a no the dial resumes from the refused
        // value.
        dial(sets_hour() ? Phase::HOUR : Phase::MINUTE);
    } else if (sets_hour()) {
        dial(Phase::MINUTE);
    } else {
        phase_ = Phase::RESPONSE;
        box_.show_text(hour_text() + format_text(":%02d", minute_) + remark(), false);
    }
}

std::string ClockSetScreen::hour_text() const {
    constexpr const char* TIMES[] = {"MORN", "DAY", "NITE"};
    // Twelve-hour reading: 0 and 12 both give 12, 15 gives 3, 23 gives 11. The period indexes
    // TIMES, so its numbering must run morning, day, night from 0.
    return format_text("%s %d", TIMES[Gen2WorldClock::time_of_day_at(hour_)],
                       hour_ % NOON == 0 ? NOON : hour_ % NOON);
}

std::string ClockSetScreen::value() const {
    return sets_hour() ? hour_text() + " o'clock" : std::to_string(minute_) + " min.";
}

std::string ClockSetScreen::remark() const {
    // Night is tested first, so the comparison below sees the other hours alone; DAY_START itself
    // still gets the shorter remark.
    if (Gen2WorldClock::time_of_day_at(hour_) == Gen2WorldPalette::TIME_NIGHT) {
        return joined({"!\nNo wonder it's so", SCROLL_BREAK, "dark!"});
    }
    return hour_ <= Gen2WorldClock::DAY_START
               ? "!\nI overslept!"
               : joined({"!\nYikes! I over-", SCROLL_BREAK, "slept!"});
}

void ClockSetScreen::advance_frame() {
    box_.advance_frame();
    steps_.advance_frame();
    // Holds a value in the frame in which an answer is ready. handle_button() passes presses to
    // confirm_ in the two confirming phases alone, so the answer belongs to the value just
    // dialled.
    if (const auto yes = confirm_.advance_frame()) {
        answer(*yes);
    }
}

bool ClockSetScreen::handle_button(Button button) {
    if (phase_ == Phase::DONE || steps_.running() || confirm_.holding() || box_.is_revealing()) {
        return true;
    }
    const bool pressed = button == Button::A || button == Button::B;
    const int turn = button == Button::UP ? 1 : button == Button::DOWN ? -1 : 0;
    if (phase_ == Phase::WOKE_UP || phase_ == Phase::RESPONSE) {
        if (pressed && !box_.advance()) {
            if (phase_ == Phase::WOKE_UP) {
                dial(Phase::HOUR);
            } else {
                // Set before the signal, so that further presses are swallowed and the time is
                // sent once.
                phase_ = Phase::DONE;
                finished(hour_, minute_);
            }
        }
        return pressed;
    }
    if (confirms()) {
        confirm_.press(button);
        return turn != 0 || pressed;
    }
    if (button == Button::A) {
        confirm();
        return true;
    }
    int& value = sets_hour() ? hour_ : minute_;
    const int values =
        sets_hour() ? Gen2WorldClock::HOURS_PER_DAY : Gen2WorldClock::MINUTES_PER_HOUR;
    // Adding values keeps the sum from going below zero, where % would give a negative result:
    // down from hour 0 is (0 - 1 + 24) % 24 = 23, up from minute 59 is (59 + 1 + 60) % 60 = 0. B
    // arrives with turn 0, changes nothing and is reported as not handled.
    value = (value + turn + values) % values;
    return turn != 0;
}

Gen2ClockPage::View ClockSetScreen::view() const {
    using Dial = Gen2ClockPage::Dial;
    if (phase_ == Phase::WOKE_UP || phase_ == Phase::RESPONSE || phase_ == Phase::DONE) {
        return {};
    }
    // The cursor shows once the question is written out; until then -1 stands for none.
    return {.dial = sets_hour() ? Dial::HOUR : Dial::MINUTES,
            .value = value(),
            .confirm = confirms() && !box_.is_revealing() ? confirm_.cursor() : -1};
}

void ClockSetScreen::show(ScreenHost& host) {
    const Palette colors = Gen2WorldPalette::fade_palette(Gen2MenuPage::ink(), steps_.order());
    // Layers are made again when the dial or the colours differ from the last drawing. colors_
    // starts empty, so the first call builds them although view() equals the default shown_ during
    // the waking text.
    if (Gen2ClockPage::View now = view(); now != shown_ || colors != colors_) {
        layers_ = page_->layers(now, colors);
        shown_ = std::move(now);
        colors_ = colors;
        box_.set_palette(colors);
    }
    host.display_field(colors.front());
    host.display(box_.layer());
    for (const Layer& layer : layers_) {
        host.display(layer);
    }
}

} // namespace tavrel
