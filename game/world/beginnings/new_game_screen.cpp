/*
 * Leads through the start of a new game and stores the result. The order is opening, gender,
 * clock, speech, and each screen's listener starts the next stage. A missing opening or gender
 * screen is skipped, while a missing clock or speech screen ends in failed(). The answers gather
 * in members until store_game() writes them into the new save.
 */
#include "game/world/beginnings/new_game_screen.h"

#include "game/core/clock.h"
#include "game/core/services.h"
#include "game/data/game_data.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/beginnings/professor_speech.h"
#include "game/world/beginnings/setup_screens.h"
#include "game/world/cutscenes/opening_screen.h"

namespace tavrel {

NewGameScreen::NewGameScreen(const Services& services, const GameData& data, Gen2SaveStore& store,
                             Gen2GameRuntime::PendingNewGame request)
    : HandheldScreen(services.options),
      services_(services),
      data_(data),
      store_(store),
      request_(std::move(request)),
      overlays_(services.deferred) {}

void NewGameScreen::advance_frame() {
    if (!started_) {
        started_ = true;
        switch_on();
    }
    if (steps_.running()) {
        steps_.advance_frame();
        // Asked after the step, because the last one may run the end function that closes the
        // gender screen and clears the pointer.
        if (gender_) {
            gender_->set_order(steps_.order());
        }
    }
    overlays_.advance_frame();
}

bool NewGameScreen::handle_button(Button button) {
    // While steps run, buttons count as handled and reach no overlay.
    return steps_.running() || overlays_.handle_button(button);
}

void NewGameScreen::switch_on() {
    auto screen = OpeningScreen::open(services_, data_);
    if (!screen) {
        ask_gender();
        return;
    }
    OpeningScreen& opening = overlays_.open(std::move(screen));
    overlays_.listen(opening, opening.closed, [this, &opening] {
        overlays_.close(opening);
        ask_gender();
    });
}

void NewGameScreen::ask_gender() {
    constexpr int FRAMES_BEFORE_DARK = 18;
    auto screen = GenderScreen::open(services_, data_);
    if (!screen) {
        set_clock();
        return;
    }
    gender_ = &overlays_.open(std::move(screen));
    overlays_.listen(*gender_, gender_->closed, [this](bool female) {
        female_ = female;
        steps_.wait(FRAMES_BEFORE_DARK);
        steps_.fade_to_black();
        // The gender screen stays open until the fade is over, since it is what shows the palette
        // orders.
        steps_.start([this] {
            overlays_.close(*std::exchange(gender_, nullptr));
            set_clock();
        });
    });
}

void NewGameScreen::set_clock() {
    if (!SpeechHabits::of(data_).clock_is_set) {
        speak();
        return;
    }
    auto screen = ClockSetScreen::open(services_, data_);
    if (!screen) {
        failed("This cartridge cache carries no clock font.");
        return;
    }
    ClockSetScreen& clock = overlays_.open(std::move(screen));
    overlays_.listen(clock, clock.finished, [this, &clock](int hour, int minute) {
        hour_ = hour;
        minute_ = minute;
        overlays_.close(clock);
        speak();
    });
}

void NewGameScreen::speak() {
    // Belongs to hour_ and minute_: store_game() saves all three, so the stamp has to be taken
    // when the clock is set and not when the game is stored.
    clock_set_ = services_.clock.unix_seconds(); // it runs while the professor speaks
    auto screen = ProfessorSpeech::open(services_, data_, female_);
    if (!screen) {
        failed("This cartridge cache carries no intro text.");
        return;
    }
    speech_ = &overlays_.open(std::move(screen));
    overlays_.listen(*speech_, speech_->finished, [this] { store_game(); });
}

void NewGameScreen::store_game() {
    // The names are read from the speech screen, so it must still be open here.
    auto made = create_new_game(data_, request_.slot, speech_->player_name(), services_.random,
                                mods_in_use(services_.mods));
    if (!made) {
        failed("The intro produced a name this save cannot hold.");
        return;
    }
    const auto save = std::make_shared<Gen2SaveData>(*std::move(made));
    save->gender = female_ ? Gen2SaveData::GENDER_FEMALE : Gen2SaveData::GENDER_MALE;
    save->label = request_.label;
    if (save->world) {
        save->world->rival_name = speech_->rival_name();
        save->world->world_day = 0;
        save->world->world_hour = hour_;
        save->world->world_minute = minute_;
        save->world->world_clock_stamp = static_cast<double>(clock_set_);
    }
    // The session hears of the save before it is written, so a failed write has to withdraw it
    // again below.
    if (services_.session) {
        services_.session->announce_new_save(save, request_.challenge);
    }
    Result stored = store_.save(*save, data_);
    if (stored.reason == Gen2SaveStore::CHANGED_ELSEWHERE) {
        stored = store_.save_in_free_slot(*save, data_); // nobody agreed to lose what is there now
    }
    if (!stored) {
        if (services_.session) {
            services_.session->withdraw_new_save();
        }
        failed(stored.message);
        return;
    }
    // The slot comes from the save and not from the request, because the game may have gone to a
    // free slot instead. A failure here leaves the stored game in place.
    if (services_.session && !services_.session->select_save_slot(data_.id(), save->slot)) {
        failed("The new game is stored, but cannot be opened.");
        return;
    }
    finished(save);
}

} // namespace tavrel
