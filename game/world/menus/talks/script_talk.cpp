/*
 * Supplies the steps from which talks are built, and a naming keyboard that can be part of a menu.
 * Each step opens a part on the menu and leaves a continuation with it, so a talk goes on only
 * when that part reports back. The text of the last say() or question is shared by all copies of a
 * talk, which lets listen() show it again during a sound. The closing calls report a changed party
 * before they leave the menu.
 */
#include "game/world/menus/talks/script_talk.h"

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/text_layout.h"
#include "game/data/world/sound_data.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/text_filling.h"
#include "game/save/save_data.h"
#include "game/world/menus/menu_talk.h"
#include "game/world/menus/party/party_menu.h"
#include "game/world/overworld/overworld.h"

namespace tavrel {

std::string ScriptTalk::text(std::string_view name, std::string_view named) const {
    // Holds one value or none, so an empty name adds no filling.
    const std::vector<Filling> values(named.empty() ? 0 : 1, named);
    return filled(menu.data().texts().text(run, name), values,
                  {{"<PLAYER>", menu.world().player.name}});
}

void ScriptTalk::say(std::string_view name, Then then, std::string_view filled) const {
    *said = text(name, filled);
    menu.open<MenuMessage>(*said, std::move(then), LetterSpeed::OPTION);
}

void ScriptTalk::tell(std::string_view name, Then then, std::string_view filled) const {
    menu.open<MenuMessage>(text(name, filled), LetterSpeed::OPTION)
        .show_arrow(false)
        .when_printed(std::move(then));
}

void ScriptTalk::ask(std::string_view name, std::function<void(bool)> answered,
                     std::string_view filled) const {
    ask_text(text(name, filled), std::move(answered));
}

void ScriptTalk::ask_text(const std::string& text, std::function<void(bool)> answered) const {
    *said = text;
    menu.open<MenuQuestion>(text, std::move(answered));
}

void ScriptTalk::choose_member(std::function<void(int)> chosen, bool given_away) const {
    MenuScreen& screen = menu;
    // Cancelling answers through the same function as a choice, with -1, so callers must check the
    // index before they use it.
    PartyMenu::Ask ask{.prompt = party_prompt(screen, "normal", PROMPT_CHOOSE),
                       .cancelled = [chosen] { chosen(-1); }};
    if (given_away) {
        ask.quality = [&screen](const Gen2SaveMon& mon) {
            return gender_quality(screen.data(), mon);
        };
    }
    menu.open<PartyMenu>(std::move(ask), [&screen, chosen](PartyMenu& party, int index) {
        // The party closes before the answer is passed on, so what the answer opens does not lie
        // above it.
        screen.close(party);
        chosen(index);
    });
}

// This is the creature in the save itself, so changes through the reference last. The index must
// be that of a party member, not the -1 of a cancelled choice.
Gen2SaveMon& ScriptTalk::member(int index) const {
    return menu.game().save->party[static_cast<std::size_t>(index)];
}

std::string ScriptTalk::name_of(const Gen2SaveMon& mon) const {
    return display_name(mon, menu.data());
}

void ScriptTalk::cry(const Gen2SaveMon& mon) const {
    menu.game().services.sound.play(menu.data().sounds().cry(mon.species));
}

void ScriptTalk::listen(Then then) const {
    // Only the page that was left standing is shown again, and at once, so the text does not seem
    // to be printed a second time.
    const std::string page = Gen2TextLayout::standing_page(*said, Lettering::of(menu.data()));
    const auto& words = menu.open<MenuMessage>(page, LetterSpeed::INSTANT).show_arrow(false);
    menu.close_when_silent(words, std::move(then));
}

void ScriptTalk::end(int script_value) const {
    menu.party_changed();
    menu.leave({.script_value = script_value});
}

void ScriptTalk::end_with(std::string_view name, std::string_view filled, int script_value) const {
    menu.party_changed();
    menu.leave({.script_value = script_value, .last_text = text(name, filled)});
}

std::unique_ptr<MenuScreen> open_talk(const MenuWorld& game) {
    auto opened = std::make_unique<MenuScreen>(game);
    opened->open<MenuGround>();
    return opened;
}

NamingPart::NamingPart(MenuScreen& menu, const NamingRequest& request, Named named)
    : MenuPart(menu),
      named_(std::move(named)),
      keyboard_(NamingScreen::open(menu.game().services, menu.data(), request)) {
    // Without a keyboard there is nothing to connect to. The part then draws no layers, and the
    // next button closes it with an empty entry.
    if (keyboard_) {
        closed_ = keyboard_->closed.connect([this](const std::string&) { close(); });
    }
}

void NamingPart::close() {
    // The function and the entry are taken into locals first, because no member may be needed once
    // the menu has closed this part. The function runs last and can open the next part.
    const Named named = std::move(named_);
    const Entry entry =
        keyboard_ ? Entry{keyboard_->keyboard().text(), keyboard_->keyboard().codes()} : Entry{};
    menu().close(*this);
    named(entry);
}

bool NamingPart::press(Button button) {
    if (!keyboard_) {
        close();
        return true;
    }
    return keyboard_->handle_button(button);
}

std::vector<Layer> NamingPart::layers(const MenuOver& /*over*/) const {
    return keyboard_ ? std::vector<Layer>{keyboard_->layer()} : std::vector<Layer>{};
}

} // namespace tavrel
