#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/core/services.h"
#include "game/core/signal.h"
#include "game/core/sound/sound_port.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/scrolling_menu.h"
#include "game/world/hosts/host_world.h"
#include "game/world/menus/menu_part.h"
#include "game/world/menus/pack/field_items.h"

namespace tavrel {

class Gen2MenuTransition;
class Gen2SaveStore;

/// The running game as menus over the map work with it.
struct MenuWorld {
    const Services& services;
    Gen2WorldAPI& api;
    Gen2SaveData* save = nullptr;             ///< null: a world that is played without one
    Gen2SaveStore* store = nullptr;           ///< null: nothing is ever written
    Random& random;                           ///< of what items do
    std::function<Result()> write{};          ///< saves the game; without it the player cannot
    std::function<bool()> unsaved{};          ///< whether leaving now would lose anything
    Gen2MenuTransition* transition = nullptr; ///< null: menus open at once
    std::shared_ptr<const void>
        resumed{}; ///< outside of play: the world that was made for the save
};

/// Why a menu has closed: by itself, or for something that the world does next.
struct MenuExit {
    enum Kind {
        CLOSED,
        VELLDEX,
        PARTY,
        VELLGEAR,
        TRAINER_CARD,
        QUIT_CONTEST,
        LAUNCHER,
        SOFT_RESET,
        FIELD_MOVE, ///< of a member, or one that an item lends
        FIELD_ITEM, ///< an item that does something on the map
        TOWN_MAP,
        STORAGE, ///< that of a PC, without one
        PC,
        MOD_PAGE, ///< `page`
    } kind = CLOSED;
    int move = 0, member = -1;
    std::shared_ptr<const FieldItemUse> used{}; ///< FIELD_ITEM: what it does
    std::string page{};
    int script_value = 0;    ///< for the script that opened a shop
    std::string last_text{}; ///< stays on the map while the script goes on
    bool read_first = false; ///< and the script waits until it has been read
};

/// A screen over the map on which menus lie over each other: lists, questions, texts, pages. The
/// START menu is one, and so are shops and PCs.
///
/// Each menu is a MenuPart; the uppermost has the buttons and says what is seen. When the last one
/// closes, so does the screen.
class MenuScreen : public HandheldScreen {
public:
    using Then = std::function<void()>;

    explicit MenuScreen(const MenuWorld& game);
    ~MenuScreen() override;

    /// Raised once. Whoever opened the screen drops it then.
    Signal<const MenuExit&> closed;

    std::string_view name() const override { return "menu"; }
    void advance_frame() override;
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override;
    bool claim_soft_reset() override { return game_.resumed != nullptr; } // else a game runs

    /// Whether a direction that is held counts as pressed again.
    bool repeats(Button direction) const;

    // For its parts

    template <typename Part, typename... Args>
    Part& open(Args&&... args) {
        auto part = std::make_unique<Part>(*this, std::forward<Args>(args)...);
        Part& opened = *part;
        parts_.push_back(std::move(part));
        redraw();
        return opened;
    }

    /// Takes a part away, with all that lies over it.
    void close(const MenuPart& part);
    void close_top() { close(*parts_.back()); }

    /// Ends the screen. Who opens one that ends at once hears of it in the next frame.
    void leave(const MenuExit& exit = {});
    const MenuPart* below(const MenuPart& part) const;

    const MenuWorld& game() const { return game_; }
    const GameData& data() const;
    Overworld& world() const;
    HostWorld host() const;
    const Palette& palette() const { return palette_; } ///< of texts: they fade with the map
    int frame_style() const;

    void redraw() { changed_ = true; }
    void party_changed(); ///< the world learns of it
    void play(int effect, bool waited = false);
    void play_own(int effect); ///< by the cartridge's own number, and always

    /// Nothing moves and no button counts until then. What follows may be nothing.
    void hold(int frames, Then then);
    void hold_for_sound(Then then, int frames_more = 0);
    void close_when_silent(const MenuPart& part, Then then); ///< it stands there meanwhile

    /// The same, but who reads on before the sound has ended need not press again.
    void hold_for_jingle(Then then = {});

    // Across the fades with which an edition opens and leaves a full page
    void fade_to_page(Then open);
    void clear_to_page(Then open); ///< the storage pages of a PC come after a white screen instead
    void fade_from_page(Then done = {});

private:
    struct Hold {
        int frames = 0;
        Then then;
        std::optional<SoundWatch> sound;     ///< that is waited for first
        bool reads_on = false, read = false; ///< A and B count afterwards; one was pressed
    };
    void advance_waiting();
    bool hold_is_over();
    Then unless_closed(Then then) const;
    void follow_fade();

    void tell_exit();

    const MenuWorld game_;
    std::vector<std::unique_ptr<MenuPart>> parts_;
    std::unique_ptr<Hold> hold_;
    std::shared_ptr<bool> alive_ = std::make_shared<bool>(true); ///< for what outlives the screen
    std::optional<MenuExit> exit_;
    bool exit_told_ = false;

    Palette palette_;
    int fade_order_ = -1; ///< for which the palette was made
    bool changed_ = true;
    std::vector<Layer> layers_;
};

} // namespace tavrel
