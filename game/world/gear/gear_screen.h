#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/services.h"
#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/yes_no.h"
#include "game/render/page/town_map_page.h"
#include "game/render/picture/kept_picture.h"
#include "game/world/phone/radio_stations.h"
#include "game/world/rules/world_time.h"

namespace tavrel {

struct Overworld;
struct PhoneContact;
class Gen2WorldState;

/// The clock, the phone and the radio of the player's gear. Its fourth card, the map, is a screen
/// of its own: the owner opens it when `map_asked` speaks, and this one again after it.
class GearScreen : public HandheldScreen {
public:
    enum class Card { CLOCK, MAP, PHONE, RADIO };

    /// Null where the cartridge lacks the cards.
    static std::unique_ptr<GearScreen> open(const Services& services, Overworld& world,
                                            Card card = Card::CLOCK);

    /// The card that LEFT or RIGHT leads to, among those that the player has.
    static Card next_card(const Gen2WorldState& state, Card from, Button direction);

    Signal<> closed;
    Signal<> map_asked;

    /// The player phones a contact: the owner runs the call, which takes the buttons meanwhile.
    Signal<int> called;

    /// The text box of the call as it looks now, and whether all has been said. The last lines
    /// stand until the player hangs up.
    struct Speech {
        Layer text;
        bool over = true;
    };
    std::function<Speech()> speech;

    /// The colours of its text box, in which calls are spoken.
    Palette box_palette() const;

    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    std::string_view name() const override { return "gear"; }

    Card card() const { return card_; }

private:
    enum class Call { NONE, RINGING, SPOKEN, OVER, HANGING_UP };

    GearScreen(const Services& services, Overworld& world, std::unique_ptr<Gen2TownMapPage> page);

    void play(int effect, bool waited = false);
    void enter(Card card);
    void switch_card(Button direction);
    void leave_radio(bool for_good);
    void close();

    void tune(int knob);
    void receive(const Gen2WorldRadio::Station& station);
    void play_station();

    int selected() const; ///< the contact under the cursor, -1 for none
    const PhoneContact* contact() const;
    std::vector<std::string> choices() const; ///< what can be done with it
    void press_in_list(Button button);
    void press_in_choices(Button button);
    void press_in_question(Button button);
    void call();
    void ring();
    void forget();
    void step_call();
    void step_hang_up();

    CellMap draw_card() const;
    CellMap draw_phone() const;
    Picture draw_sprites() const;

    const Services services_;
    Overworld& world_;
    std::unique_ptr<Gen2TownMapPage> page_;
    Card card_ = Card::CLOCK;
    std::optional<SoundWatch> closing_; ///< until its sound has ended
    WorldTime time_;                    ///< that the clock shows

    std::string station_;
    bool receives_ = false;
    int music_ = -1; ///< that the radio has asked for

    int scroll_ = 0, cursor_ = 0;
    int choice_ = -1;               ///< -1: no choices are shown
    std::optional<YesNo> question_; ///< whether to forget the number
    std::string message_;
    Call call_ = Call::NONE;
    int call_frame_ = 0;
    int rings_ = 0;
    SoundWatch ringing_;
    Layer spoken_;

    SharedPicture shown_, sprites_; ///< null: to be drawn when somebody looks
    KeptPicture<Size> ground_;
};

} // namespace tavrel
