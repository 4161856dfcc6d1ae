#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/signal.h"
#include "game/render/host/handheld_screen.h"
#include "game/render/menu/menu_page.h"
#include "game/render/menu/world_menu.h"

namespace tavrel {

struct Services;

/// Names that the professor proposes. The first entry asks for another one.
std::vector<std::string> name_choices(const GameData& data, bool female, bool rival);

/// The menu of these names, in a corner of the speech.
class NameChoiceScreen : public HandheldScreen {
public:
    /// Null without a font or names.
    static std::unique_ptr<NameChoiceScreen> open(const Services& services, const GameData& data,
                                                  bool female, bool rival);

    const Gen2WorldMenu& menu() const { return menu_; }
    void set_colors(const Palette& colors); ///< while its owner fades

    void advance_frame() override {}
    bool handle_button(Button button) override;
    void show(ScreenHost& host) override { host.display(layer_); }
    std::string_view name() const override { return "name choices"; }

    Signal<const std::string&> closed; ///< the name, or nothing to ask for another

private:
    NameChoiceScreen(const Services& services, std::shared_ptr<const Gen2MenuPage> page,
                     std::vector<std::string> names, int title_indent);

    void draw();

    std::shared_ptr<const Gen2MenuPage> page_;
    std::vector<std::string> names_;
    int title_indent_;
    Gen2WorldMenu menu_;
    Palette colors_;
    Layer layer_;
};

} // namespace tavrel
