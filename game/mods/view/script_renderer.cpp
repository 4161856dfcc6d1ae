#include "game/mods/view/script_renderer.h"

#include <utility>

#include "game/data/game_data.h"
#include "game/mods/api/mod_apis.h"

namespace tavrel {

ScriptRenderer::ScriptRenderer(ModObject renderer, std::shared_ptr<const GameData> data,
                               ModHandle world)
    : renderer_(std::move(renderer)),
      world_(std::move(world)),
      hardware_(as_flag(renderer_.ask("uses_hardware_viewport"), true)) {
    canvas_->data = std::move(data);
    if (world_.api != nullptr) {
        renderer_.ask("set_world", {world_});
    } else {
        renderer_.ask("set_battle_data",
                      {ModHandle{&MOD_DATA_API, std::const_pointer_cast<GameData>(canvas_->data)}});
    }
}

bool ScriptRenderer::offers(std::string_view operation) const {
    return renderer_.offers(std::string(operation));
}

Value ScriptRenderer::tell(std::string_view operation, const List& arguments) {
    if (operation == "set_world") { // the same world, on another map
        return renderer_.ask("set_world", {world_});
    }
    return renderer_.ask(std::string(operation), ModArguments(arguments.begin(), arguments.end()));
}

SharedPicture ScriptRenderer::draw(Size size, const std::function<Picture()>& built_in) {
    canvas_->picture = Picture(size.width, size.height, {0, 0, 0, 255});
    canvas_->built_in = built_in;
    renderer_.ask("draw", {ModHandle{&MOD_CANVAS_API, canvas_}});
    canvas_->built_in = nullptr;
    return share(std::exchange(canvas_->picture, {}));
}

} // namespace tavrel
