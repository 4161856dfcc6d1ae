/*
 * Runs a gift exchange as a small screen with three states: the prompt, a countdown after A, and a
 * message in the text box. The other save's parcel is drawn once on opening; the exchange itself
 * happens when the countdown runs out and changes the section of the player's save in memory.
 * told_ says that a message is up, and it takes precedence over the countdown both for frames and
 * for buttons. Leaving the last message closes the screen, unless there was no partner.
 */
#include "game/world/outside/gift_screen.h"

#include <utility>

#include "game/core/clock.h"
#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/data/world/sound_data.h"
#include "game/save/save_data.h"
#include "game/world/hosts/link_partner.h"
#include "game/world/rules/filled_text.h"
#include "game/world/rules/world_clock.h"

namespace tavrel {

namespace {

constexpr int EXCHANGE_FRAMES = 240;

/// What the world's clock would say now.
int day_of(const Gen2SaveData& save, const Clock& clock) {
    // A save without a world has no clock to go by, and counts as day 0.
    return save.world ? Gen2WorldClock::catch_up(*save.world, clock.unix_seconds()).time.cur_day
                      : 0;
}

} // namespace

std::unique_ptr<Gen2MysteryGiftScreen> Gen2MysteryGiftScreen::open(const Services& services,
                                                                   const GameData& data,
                                                                   Gen2SaveStore& store,
                                                                   Gen2SaveData& save) {
    // The page is tried first, so a failure leaves the save untouched.
    auto page = Gen2GiftPage::from_data(data);
    if (!page) {
        return nullptr;
    }
    std::unique_ptr<Gen2MysteryGiftScreen> screen(
        new Gen2MysteryGiftScreen(services, data, save, std::move(page)));
    if (const auto partner = first_other_save(store, data, save.slot)) {
        screen->parcel_ = GiftExchange::parcel_of(*partner, services.random);
    }
    // Even if nothing is exchanged afterwards, opening may lift the limits and restart the timer
    // in the save.
    GiftExchange::begin_day(save.mystery_gift, day_of(save, services.clock));
    return screen;
}

Gen2MysteryGiftScreen::Gen2MysteryGiftScreen(const Services& services, const GameData& data,
                                             Gen2SaveData& save, std::unique_ptr<Gen2GiftPage> page)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      save_(save),
      page_(std::move(page)),
      box_(services, data) {
    box_.prompt_answered.listen(
        [this](int effect) { services_.sound.play(data_.sounds().effect(effect)); });
    // Dropping the picture makes show() draw the message anew; without this the box would seem to
    // stand still.
    box_.redrawn.listen([this] { message_.reset(); });
}

void Gen2MysteryGiftScreen::advance_frame() {
    if (told_) {
        // Testing for more than 0 before counting down lets the exchange happen once, on the frame
        // that reaches 0. At rest the counter stays at 0 and nothing happens.
        box_.advance_frame();
    } else if (frames_left_ > 0 && --frames_left_ == 0) {
        if (parcel_) {
            tell(GiftExchange::exchange(data_, save_.mystery_gift, *parcel_));
        } else {
            tell_of_nobody();
        }
    }
}

bool Gen2MysteryGiftScreen::handle_button(Button button) {
    if (button != Button::A && button != Button::B) {
        return true;
    }
    if (told_) {
        // While the box still takes the button, the message stays up.
        if (box_.advance()) {
            return true;
        }
        told_ = false;
        // The flag is taken and cleared in one go: after the message about a missing partner the
        // prompt returns, and A can start another countdown. Any other message ends the screen.
        if (!std::exchange(prompts_again_, false)) {
            closed();
        }
    } else if (button == Button::B) {
        // An empty outcome carries the text for canceled. B works during the countdown too, which
        // then stops because told_ is set.
        tell({});
    } else if (frames_left_ == 0) {
        // A pressed again during the countdown does not start it over.
        frames_left_ = EXCHANGE_FRAMES;
    }
    return true;
}

void Gen2MysteryGiftScreen::tell(const GiftExchange::Outcome& outcome) {
    told_ = true;
    // All three names are filled in whichever text it is; without a partner or a gift theirs are
    // empty.
    box_.show_text(filled_text(data_, "mystery_gift", outcome.text,
                               {{"mystery_gift_partner_name", parcel_ ? parcel_->name : ""},
                                {"mystery_gift_player_name", save_.player_name},
                                {MemoryName::STRING_BUFFER, outcome.gift}}));
}

/// The cartridge cannot know that there is nobody else.
void Gen2MysteryGiftScreen::tell_of_nobody() {
    told_ = prompts_again_ = true;
    box_.show_text("It takes two games\nof this cartridge!");
}

void Gen2MysteryGiftScreen::show(ScreenHost& host) {
    if (!prompt_) {
        prompt_ = share(page_->prompt());
    }
    // The prompt is shown beneath the message as well, so it goes to the host first.
    host.display({prompt_});
    if (!told_) {
        return;
    }
    if (!message_) {
        message_ = share(page_->message(box_));
    }
    // In two parts, so that the window round it keeps the colour of the whole page.
    constexpr int BOX_TOP = ScreenHost::HEIGHT - Gen2TextBox::STANDARD_ROWS * TILE;
    // Both layers share one picture. Their clips meet at BOX_TOP and together cover the whole
    // screen without overlapping.
    Layer panel{message_}, words{message_};
    panel.clip = {0, 0, ScreenHost::WIDTH, BOX_TOP};
    words.clip = {0, BOX_TOP, ScreenHost::WIDTH, ScreenHost::HEIGHT - BOX_TOP};
    host.display(panel);
    host.display(words);
}

} // namespace tavrel
