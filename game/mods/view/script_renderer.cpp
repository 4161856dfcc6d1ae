#include "game/mods/view/script_renderer.h"

#include <algorithm>
#include <utility>

#include "game/data/game_data.h"
#include "game/mods/api/mod_apis.h"

namespace tavrel {

ScriptRenderer::ScriptRenderer(ModObject renderer, std::shared_ptr<const GameData> data,
                               Handles handles)
    : renderer_(std::move(renderer)),
      handles_(std::move(handles)),
      hardware_(as_flag(renderer_.ask("uses_hardware_viewport"), true)) {
    canvas_->data = std::move(data);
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
    if (handed != handles_.end()) { // the same world, on another map
        return renderer_.ask(handed->first, {handed->second});
    }
    return renderer_.ask(std::string(operation), ModArguments(arguments.begin(), arguments.end()));
}

SharedPicture ScriptRenderer::draw(Size size, const std::function<Picture()>& built_in) {
    canvas_->picture = Picture(size.width, size.height, {0, 0, 0, 255});
    canvas_->built_in = built_in;
    renderer_.ask("draw", {ModHandle{&MOD_CANVAS_API, canvas_}});
    canvas_->built_in = nullptr;
    Picture picture = std::exchange(canvas_->picture, {});
    return renderer_ ? share(std::move(picture)) : nullptr;
}

} // namespace tavrel
