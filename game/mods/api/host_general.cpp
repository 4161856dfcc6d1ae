/*
 * Answers a script's general questions: which edition is played, which mods run, what a file of
 * its own holds. For the world, the cartridge and the save it gives a ModHandle, a shared pointer
 * with the table of methods that the script may call on it.
 */
#include "game/data/game_data.h"
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/mod_host.h"
#include "game/mods/lua/mod_files.h"
#include "game/save/save_data.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

// None of the handles is tested for an empty pointer here; one that is empty is what the script
// sees as nil.
constexpr ModMethod GENERAL[] = {
    {"target_game", "() -> id",
     "The edition that is played or selected, empty for none. A mod that asks this in register() "
     "is loaded anew for every edition.",
     [](ModCall& call) { call.answer(host(call).read_target_game()); }},
    {"generation", "() -> number",
     "The generation of that edition, 0 for none. A mod that asks this in register() is loaded "
     "anew for the other generation.",
     [](ModCall& call) { call.answer(host(call).read_generation()); }},
    {"world", "() -> world", "The running game, nil while none is played.",
     [](ModCall& call) {
         call.answer(ModHandle{&MOD_WORLD_API, host(call).world.stage()});
     }},
    {"data", "() -> data", "What the cartridge holds; nil if none is selected.",
     [](ModCall& call) {
         // The host holds the data as const, but a handle takes a pointer without it. The cast
         // changes only the type, so methods of MOD_DATA_API must not write through it.
         call.answer(
             ModHandle{&MOD_DATA_API, std::const_pointer_cast<GameData>(host(call).data())});
     }},
    {"save", "() -> save", "The save that is played, nil for none.",
     [](ModCall& call) {
         call.answer(ModHandle{&MOD_SAVE_API, host(call).saves.active()});
     }},
    {"register_save_lifecycle", "(provider) -> result",
     "provider: an object with save_created(save), save_activated(save) and save_deactivated(). "
     "save is nil in save_activated when none is played any more. "
     "Before another save is activated, this mod's patches of rows and texts are taken back; what "
     "it added in register() stays.",
     [](ModCall& call) {
         // The provider is kept under the mod's id, having no id of its own.
         answer_result(call, told(call, host(call).saves.add(call.mod(), call.object(1))),
                       call.mod());
     }},
    {"read_file", "(path) -> text", "A file that came with this mod; nil if it has no such file.",
     [](ModCall& call) {
         // Path and content are handled as bytes. The size is passed along, so a zero byte does
         // not cut the content short; without a file nothing is answered, which is nil to the
         // script.
         const auto bytes = call.machine().files().read(call.bytes(1));
         if (bytes) {
             call.answer_bytes({reinterpret_cast<const char*>(bytes->data()), bytes->size()});
         }
     }},
    {"loaded_mods", "() -> list", "\"id\" and \"version\" of every mod that runs.",
     [](ModCall& call) {
         // Built anew for each call, so a script may change its list freely.
         List mods;
         for (const auto& [id, version] : host(call).loaded()) {
             mods.push_back(Record{{"id", id}, {"version", version}});
         }
         call.answer(mods);
     }},
    {"ask_mod", "(id, operation, value) -> value",
     "Calls an operation that another mod's entry offers; nil if there is none. Values are copied.",
     [](ModCall& call) {
         // The value is wrapped in a list of arguments that holds just this one.
         call.answer(host(call).ask_mod(call.text(1), call.text(2), {call.value(3)}));
     }},
};

} // namespace

constinit const std::span<const ModMethod> HOST_GENERAL{GENERAL};

} // namespace tavrel
