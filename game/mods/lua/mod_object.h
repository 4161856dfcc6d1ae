#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/core/record.h"

namespace tavrel {

class LuaMachine;
struct ModApi;

/// One of the game's things that a mod may hold on to. It goes dead with the thing: calling it then
/// is an error of the mod's.
struct ModHandle {
    const ModApi* api = nullptr; ///< all that can be done with it
    std::weak_ptr<void> thing;
};

/// What is handed to a mod: a copy of some data, or a handle.
struct ModValue {
    ModValue(Value data) : value(std::move(data)) {}
    ModValue(Record data) : value(std::move(data)) {}
    ModValue(List data) : value(std::move(data)) {}
    ModValue(std::string_view text) : value(text) {}
    ModValue(const std::string& text) : value(text) {}
    ModValue(std::nullptr_t) {}
    ModValue(const char* text) : value(text) {}
    ModValue(int number) : value(number) {}
    ModValue(double number) : value(number) {}
    ModValue(std::same_as<bool> auto flag) : value(flag) {}
    ModValue(ModHandle thing) : handle(std::move(thing)) {}

    Value value;
    ModHandle handle;
};
using ModArguments = std::vector<ModValue>;

/// A function of a mod's, or an object whose operations are called by name.
///
/// Every call ends: a script that fails or runs for too long is stopped, the mod's host hears of
/// it, and the answer is null, as it is once the mod is gone. Read answers with a fallback.
class ModObject {
public:
    ModObject() = default;

    /// Takes the value on top of the machine's stack.
    static ModObject take(LuaMachine& machine);

    /// Whether there is something to call; false once the mod is gone.
    explicit operator bool() const;

    bool is_function() const;
    bool offers(const std::string& operation) const;

    /// Those of the operations that it lacks.
    std::vector<std::string> missing(const std::vector<std::string>& operations) const;

    /// Calls a function. `name` tells the user where it failed.
    Value call(const std::string& name, const ModArguments& arguments = {}) const;

    /// Calls an operation of an object; null if it lacks it.
    Value ask(const std::string& operation, const ModArguments& arguments = {}) const;

    /// The same for those who must know whether it was done: nothing if it failed, or is gone
    /// because the mod has put something else in its place.
    std::optional<Value> try_ask(const std::string& operation,
                                 const ModArguments& arguments = {}) const;

    /// The same for a list; the game goes through it, so no more than its first rows count. The
    /// host hears of an answer that is no list, too.
    List ask_list(const std::string& operation, const ModArguments& arguments = {}) const;
    static constexpr std::size_t MAX_ROWS = 1000;

    /// The same for functions that answer an object or a function.
    ModObject make(const std::string& name, const ModArguments& arguments = {}) const;
    ModObject ask_object(const std::string& operation, const ModArguments& arguments = {}) const;

    bool operator==(const ModObject&) const = default;

private:
    struct Reference;

    /// False if it was not done. `operation`: the name is that of an operation, else only for
    /// reports.
    bool invoke(const std::string& name, bool operation, const ModArguments& arguments,
                const std::function<void(LuaMachine&)>& take_answer) const;

    std::shared_ptr<Reference> reference_;
};

} // namespace tavrel
