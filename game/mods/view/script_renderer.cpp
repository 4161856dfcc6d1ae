/*
 * Lets a script object draw the game through a shared ModCanvas. The constructor hands over the
 * things the renderer works with, tell passes on later operations, and draw lends the canvas for
 * one call and takes the picture back. If the script's draw gives no result, the built-in picture
 * is shown instead.
 */
#include "game/mods/view/script_renderer.h"

#include <algorithm>
#include <utility>

#include "game/data/game_data.h"
#include "game/mods/api/mod_apis.h"

namespace tavrel {

namespace {

/// The program's picture may be that of the handheld, and the size the window's.
Picture fitted(Picture picture, Size size) {
    // Returning here also keeps a picture of default size away from the divisions below.
    if (picture.size() == size || picture.size() == Size()) {
        return picture;
    }
    // The smaller ratio keeps the whole picture visible, centred: 240 by 160 in 800 by 600 is
    // scaled by 3.33 and starts at y 33.3.
    const double scale =
        std::min(double(size.width) / picture.width, double(size.height) / picture.height);
    Layer layer{.x = (size.width - picture.width * scale) / 2,
                .y = (size.height - picture.height * scale) / 2,
                .scale = scale};
    // Moved only now, because the scale and position above still read its size.
    layer.picture = share(std::move(picture));
    return flatten({.width = size.width, .height = size.height, .layers = {layer}});
}

} // namespace

ScriptRenderer::ScriptRenderer(ModObject renderer, std::shared_ptr<const GameData> data,
                               std::weak_ptr<WorldStage> stage, Handles handles)
    : renderer_(std::move(renderer)),
      handles_(std::move(handles)),
      hardware_(as_flag(renderer_.ask("uses_hardware_viewport"), true)) {
    canvas_->data = std::move(data);
    canvas_->stage = std::move(stage);
    for (const auto& [operation, thing] : handles_) {
        const Value answer = renderer_.ask(operation, {thing});
        ready_ = operation != "set_battle_data" || as_flag(answer, true);
    }
}

bool ScriptRenderer::offers(std::string_view operation) const {
    return renderer_.offers(std::string(operation));
}

Value ScriptRenderer::tell(std::string_view operation, const List& arguments) {
    const auto handed = std::ranges::find(handles_, operation, &Handles::value_type::first);
    // The caller's arguments are ignored here; the script gets the same handle as in the
    // constructor.
    if (handed != handles_.end()) { // the same world, on another map
        return renderer_.ask(handed->first, {handed->second});
    }
    return renderer_.ask(std::string(operation), ModArguments(arguments.begin(), arguments.end()));
}

SharedPicture ScriptRenderer::draw(Size size, const OwnPicture& built_in) {
    canvas_->picture = Picture(size.width, size.height, {0, 0, 0, 255});
    canvas_->built_in = built_in;
    const bool drawn = renderer_.try_ask("draw", {ModHandle{&MOD_CANVAS_API, canvas_}}).has_value();
    // The script may have kept its handle, so the canvas is emptied after each call, whether or
    // not drawing succeeded.
    canvas_->built_in = {};
    Picture picture = std::exchange(canvas_->picture, {});
    // Checked after the call, since drawing may have changed what renderer_ reports.
    if (!renderer_) {
        return nullptr;
    }
    return share(drawn ? std::move(picture) : fitted(built_in.whole(), size));
}

} // namespace tavrel
