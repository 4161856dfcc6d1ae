/*
 * Runs the second display: a page above and a strip of tabs below, or an idle panel while there is
 * no world. refresh drives it, comparing gate() and facts() with what they were when the tabs and
 * the page were made and rebuilding only what has changed. It then advances the page and shows a
 * frame put together from the page's layers and the finished strip. A touch on the strip selects
 * another page. Pages run on the Quiet services, so they neither hear buttons nor make a sound.
 */
#include "game/world/second_screen/second_screen.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/input/input_gate.h"
#include "game/options/options.h"
#include "game/render/menu/menu_page.h"
#include "game/render/menu/party_page.h"
#include "game/render/picture/pic_image.h"
#include "game/save/save_data.h"
#include "game/world/gear/gear_screen.h"
#include "game/world/gear/town_map_screen.h"
#include "game/world/gear/trainer_card_screen.h"
#include "game/world/index/index_screen.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/world_api.h"
#include "game/world/second_screen/second_habits.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

using Page = SecondTab::Page;
constexpr int STRIP_HEIGHT = SecondScreen::CANVAS.height - SecondScreen::PAGE_HEIGHT;

/// A page that stands still.
class StillPage : public HandheldScreen {
public:
    // The layers never change after this. When the facts behind them do, open_selected makes a new
    // page.
    StillPage(const Gen2Options& options, std::vector<Layer> layers)
        : HandheldScreen(options), layers_(std::move(layers)) {}

    void advance_frame() override {}
    void show(ScreenHost& host) override {
        for (const Layer& layer : layers_) {
            host.display(layer);
        }
    }

private:
    std::vector<Layer> layers_;
};

/// The party without a cursor. Its icons move.
class PartyView : public HandheldScreen {
public:
    PartyView(const Gen2Options& options, const Overworld& world, const Gen2SaveData& save)
        : HandheldScreen(options),
          world_(world),
          save_(save),
          page_(Gen2PartyPage::from_data(world.data, options.textbox_frame)) {}

    void advance_frame() override {
        if (!page_) {
            return;
        }
        // During a battle the party there is the current one, and the save is read only outside
        // it.
        const auto& party = world_.party_in_battle ? *world_.party_in_battle : save_.party;
        // The rows are compared on each frame and the page updated only when they differ. That is
        // why facts() has nothing to add for the party.
        if (std::vector<PartyRow> rows = party_rows(party, world_.data); rows != rows_) {
            rows_ = std::move(rows);
            page_->update(rows_);
        }
        page_->advance(-1);
    }
    void show(ScreenHost& host) override {
        if (page_) {
            host.display({page_->render({.cancel = false})});
        }
    }

private:
    // Both are only referred to, so the view must go before the world or the save does; set_world
    // drops the page first for this reason.
    const Overworld& world_;
    const Gen2SaveData& save_;
    std::shared_ptr<Gen2PartyPage> page_;
    std::vector<PartyRow> rows_;
};

} // namespace

/// Services for pages that nobody plays: no sound, no buttons, and never the whole window.
struct SecondScreen::Quiet {
    // services is filled by position and hands out this object's own options, input and sound, so
    // those members must stay declared before it. Of the player's options only the textbox frame
    // is taken over; refresh keeps it up to date.
    explicit Quiet(const Services& game)
        : services{game.folders,  game.log,   game.clock, game.random, game.deferred, options,
                   game.settings, game.rules, input,      sound,       game.mods} {
        options.textbox_frame = game.options.textbox_frame;
        options.screen_fill = false;
    }

    Gen2Options options;
    InputChain chain;
    ActionMap actions;
    InputGate input{chain, actions};
    SilentPort sound;
    Services services;
};

SecondScreen::SecondScreen(const Services& services, std::unique_ptr<PictureWindow> window,
                           std::function<Picture()> idle_panel)
    : services_(services), window_(std::move(window)), idle_panel_(std::move(idle_panel)) {
    if (window_) {
        window_->pressed.listen([this](PointF at) { touch(at); });
    }
}

SecondScreen::~SecondScreen() = default;

// The page goes first, because it was built on the old world, save and quiet_. selected_ is kept
// on purpose: list_tabs opens the same page again if the new world offers it. A null world leaves
// the screen idle.
void SecondScreen::set_world(const GameData*, Gen2WorldAPI* world, Gen2SaveData* save) {
    page_.reset();
    panel_.reset();
    tabs_.clear();
    world_ = world ? &world->world() : nullptr;
    save_ = save;
    quiet_ = world_ ? std::make_unique<Quiet>(services_) : nullptr;
    if (world_) {
        list_tabs();
    }
}

// Gathers what decides the tabs and the look of the strip. The first member's species and egg
// belong to it because that member is the party tab's icon. Needs a world.
SecondScreen::Gate SecondScreen::gate() const {
    const Gen2WorldState& state = *world_->state;
    Gate now{.frame_style = services_.options.textbox_frame,
             .velldex = state.is_engine_flag_active(ENGINE_VELLDEX),
             .vellgear = state.is_engine_flag_active(ENGINE_VELLGEAR),
             .town_map = has_town_map_tab(*world_)};
    if (world_->party && !world_->party->members.empty()) {
        now.party = world_->party->count();
        now.lead = world_->party->members.front().species;
        now.egg = world_->party->members.front().egg;
    }
    return now;
}

// The numbers that the selected page depends on; refresh opens the page anew when one differs. A
// page that shows something more has to add it here, or it will go stale. Needs a world and a
// selected page.
std::vector<int> SecondScreen::facts() const {
    const Gen2WorldState& state = *world_->state;
    const WorldValues& values = state.values();
    // Stands first for each page, so a new frame style also reopens the page, which list_tabs
    // alone would leave open.
    std::vector<int> facts{quiet_->options.textbox_frame};
    switch (*selected_) {
        case Page::VELLDEX:
            facts.insert(facts.end(), {values.seen_species.size(), values.caught_species.size(),
                                       values.last_dex_mode});
            break;
        case Page::PACK:
            for (const auto& [item, quantity] : values.items) {
                facts.insert(facts.end(), {item, quantity});
            }
            break;
        case Page::VELLGEAR:
        case Page::TOWN_MAP:
            facts.insert(facts.end(),
                         {landmark_backup(*world_), map_time_of_day(*world_), hall_of_fame(state),
                          state.is_engine_flag_active(ENGINE_MAP_CARD),
                          state.is_engine_flag_active(ENGINE_PHONE_CARD),
                          state.is_engine_flag_active(ENGINE_RADIO_CARD)});
            break;
        case Page::PLAYER:
            facts.insert(facts.end(), {state.money(), values.caught_species.size(),
                                       state.is_engine_flag_active(ENGINE_VELLDEX),
                                       badge_mask(state, world_->data.is_quenloe_profile())});
            break;
        case Page::PARTY:
            break;
    }
    return facts;
}

void SecondScreen::refresh(double seconds) {
    if (!world_) {
        // frame() makes panel_ on the first call, so the idle panel is shown once and not again
        // until set_world clears it.
        if (window_ && !panel_) {
            window_->show(frame());
        }
        return;
    }
    // The tabs come before the facts, since list_tabs may select another page. It takes new facts
    // when it does, so the page is not opened twice.
    if (!(gate() == seen_)) {
        // Has to be copied before list_tabs, as draw_strip and new pages read the quiet options.
        quiet_->options.textbox_frame = services_.options.textbox_frame;
        list_tabs();
    }
    if (selected_ && facts() != facts_) {
        open_selected();
    }
    // The clock turns the time passed into whole frames, which may be none or several.
    for (int frames = clock_.tick(seconds, services_.options.speed_scale()); page_ && frames > 0;
         --frames) {
        page_->advance_frame();
    }
    if (window_) {
        window_->show(frame());
    }
}

/// The chosen page stays open while it is offered.
void SecondScreen::list_tabs() {
    seen_ = gate();
    tabs_ = second_tabs(*world_);
    const bool offered =
        std::ranges::any_of(tabs_, [&](const SecondTab& tab) { return tab.page == selected_; });
    // An open page that is still offered keeps its state, and only the strip is drawn again. If it
    // could not be opened before, select tries once more; if its tab is gone, the first tab takes
    // over.
    if (page_ && offered) {
        draw_strip();
    } else if (!tabs_.empty()) {
        select(offered ? *selected_ : tabs_.front().page);
    }
}

void SecondScreen::select(Page page) {
    selected_ = page;
    open_selected();
    draw_strip();
}

void SecondScreen::open_selected() {
    // Taken together with the page, so that the next refresh compares against what the page was
    // built from.
    facts_ = facts();
    page_ = open_page(*selected_);
}

// Returns whether the page changed. Touches above the strip or outside the canvas, and on the tab
// already chosen, give false.
bool SecondScreen::touch(PointF at) {
    if (at.x < 0 || at.x >= CANVAS.width || at.y < PAGE_HEIGHT || at.y >= CANVAS.height) {
        return false;
    }
    // Goes from the right, so the first tab that begins at or before the touch is the one hit.
    // Without tabs the loop does not run, which also keeps tab_left from dividing by zero.
    for (int tab = static_cast<int>(tabs_.size()) - 1; tab >= 0; --tab) {
        if (at.x >= tab_left(tab)) {
            const Page page = tabs_[static_cast<std::size_t>(tab)].page;
            const bool changes = page != selected_;
            if (changes) {
                select(page);
            }
            return changes;
        }
    }
    return false;
}

// Pages

std::unique_ptr<HandheldScreen> SecondScreen::open_page(Page page) const {
    const Services& services = quiet_->services;
    const GameData& data = world_->data;
    switch (page) {
        case Page::VELLDEX: {
            auto index = IndexScreen::open(services, data, *world_->state);
            if (index) {
                index->read_only = true;
            }
            return index;
        }
        case Page::PARTY:
            return save_ ? std::make_unique<PartyView>(quiet_->options, *world_, *save_) : nullptr;
        case Page::PACK:
            return open_pack();
        case Page::VELLGEAR:
            // With the map card the gear opens straight on its map, otherwise on the gear's own
            // screen.
            if (world_->state->is_engine_flag_active(ENGINE_MAP_CARD)) {
                return TownMapScreen::open(services, *world_, TownMapScreen::Kind::GEAR_CARD);
            }
            return GearScreen::open(services, *world_);
        case Page::TOWN_MAP:
            return TownMapScreen::open(services, *world_);
        case Page::PLAYER:
            return save_ ? TrainerCardScreen::open(services, data, *save_, *world_) : nullptr;
    }
    return nullptr;
}

std::unique_ptr<HandheldScreen> SecondScreen::open_pack() const {
    using namespace Gen2WorldPack;
    const std::vector<PocketRows> pockets = build(world_->data, world_->state->values().items);
    if (pockets.empty()) {
        return nullptr;
    }
    // Only the first pocket is shown, and its rows are fixed here; a changed item alters the facts
    // and brings a new page.
    std::vector<Layer> layers = SecondHabits::of(world_->data)
                                    .pack(*world_, pockets.front(), quiet_->options.textbox_frame);
    return std::make_unique<StillPage>(quiet_->options, std::move(layers));
}

// Pictures

int SecondScreen::tab_left(int tab) const {
    // Multiplies before dividing, so the rounding never adds up. A width of 100 with 3 tabs gives
    // edges at 0, 33 and 66, and tab 3 gives exactly 100, the right end of the last tab. Needs at
    // least one tab.
    return tab * CANVAS.width / static_cast<int>(tabs_.size());
}

// Draws the strip once into strip_, which frame() then only copies. It marks selected_, so it has
// to run after every change of that, of the tabs or of the frame style.
void SecondScreen::draw_strip() {
    constexpr int INK = 3, UNDERLINE = 2, INSET = 4;
    const auto font = Gen2Font::from_data(&world_->data);
    PixelBuffer strip(CANVAS.width, STRIP_HEIGHT);
    // Without a font the frame is left out, but underline and icons are still drawn.
    if (font) {
        const int style = quiet_->options.textbox_frame, right = CANVAS.width - TILE,
                  bottom = STRIP_HEIGHT - TILE;
        const auto piece = [&](int code, int x, int y) {
            font->draw_frame_code(style, code, strip, {x, y});
        };
        // The edges stop one tile short at both ends, leaving the corners to the four pieces
        // below.
        for (int x = TILE; x < right; x += TILE) {
            piece(CellMap::HORIZONTAL, x, 0);
            piece(CellMap::HORIZONTAL, x, bottom);
        }
        for (int y = TILE; y < bottom; y += TILE) {
            piece(CellMap::VERTICAL, 0, y);
            piece(CellMap::VERTICAL, right, y);
        }
        piece(CellMap::TOP_LEFT, 0, 0);
        piece(CellMap::TOP_RIGHT, right, 0);
        piece(CellMap::BOTTOM_LEFT, 0, bottom);
        piece(CellMap::BOTTOM_RIGHT, right, bottom);
    }

    std::vector<Layer> icons;
    for (int tab = 0; tab < std::ssize(tabs_); ++tab) {
        const SecondTab& shown = tabs_[static_cast<std::size_t>(tab)];
        const int left = tab_left(tab), width = tab_left(tab + 1) - left;
        if (shown.page == selected_) {
            const int from = std::max(left + INSET, TILE), // the frame's own lines stay clear
                to = std::min(left + width - INSET, CANVAS.width - TILE);
            strip.fill({from, STRIP_HEIGHT - TILE - UNDERLINE, to - from, UNDERLINE}, INK);
        }
        Layer icon = second_tab_icon(*world_, shown.page);
        // A tab without an icon shows its name instead, one tile for each encoded character. An
        // empty name still gets one tile, so the buffer has a width.
        if (!icon.picture && font) {
            const int cells = static_cast<int>(font->encode(shown.label).size());
            PixelBuffer label(std::max(cells, 1) * TILE, TILE);
            font->draw_text(shown.label, label, {});
            icon.picture = share(Gen2PicImage::from_indices(label, Gen2MenuPage::ink()));
        }
        if (icon.picture) {
            const int icon_width = static_cast<int>(icon.picture->width * icon.scale),
                      icon_height = static_cast<int>(icon.picture->height * icon.scale),
                      room = STRIP_HEIGHT - 2 * TILE - UNDERLINE;
            // A long name at either end begins inside the frame.
            icon.x = std::clamp(left + (width - icon_width) / 2, TILE,
                                std::max(CANVAS.width - TILE - icon_width, TILE));
            // Centred in the room between the frame's top line and the underline. An icon taller
            // than that starts at the top line's lower edge rather than reaching into it.
            icon.y = PAGE_HEIGHT + TILE + std::max((room - icon_height) / 2, 0);
            icons.push_back(std::move(icon));
        }
    }
    // The frame goes first and the icons after it, so that they lie on top.
    strip_ = {{share(Gen2PicImage::from_indices(strip, Gen2MenuPage::ink())), 0, PAGE_HEIGHT}};
    strip_.insert(strip_.end(), icons.begin(), icons.end());
}

ScreenFrame SecondScreen::frame() {
    constexpr int PAGE_LEFT = (CANVAS.width - PAGE_WIDTH) / 2;
    if (idle()) {
        if (!panel_) {
            // Made once and kept. Without a function to draw it, an empty picture of the window's
            // size stands in.
            panel_ = share(idle_panel_ ? idle_panel_() : Picture(WINDOW.width, WINDOW.height));
        }
        return {.width = WINDOW.width, .height = WINDOW.height, .layers = {{panel_}}};
    }
    ScreenFrame frame{.width = CANVAS.width, .height = CANVAS.height};
    // The page is narrower than the canvas; this black shows at its sides and wherever no page is
    // open.
    frame.layers.push_back(
        Layer::solid(BLACK, {0, 0, double{CANVAS.width}, double{CANVAS.height}}));
    if (page_) {
        for (Layer layer : page_->frame({PAGE_WIDTH, PAGE_HEIGHT}).layers) {
            // The page draws as if it began at 0, so its layers are moved to the middle. The clip
            // has to move along, or it would cut the moved picture at the old place.
            layer.x += PAGE_LEFT;
            layer.clip.x += PAGE_LEFT;
            frame.layers.push_back(std::move(layer));
        }
    }
    frame.layers.insert(frame.layers.end(), strip_.begin(), strip_.end());
    return frame;
}

} // namespace tavrel
