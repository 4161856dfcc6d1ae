#pragma once

#include <array>
#include <functional>
#include <vector>

#include "game/data/world/gen3_field_data.h"
#include "game/gen3/field/events/event_data.h"
#include "game/gen3/field/request.h"

namespace tavrel {

/// Runs one event script at a time.
///
/// What concerns only the script (jumps, comparisons, flags, variables, delays) happens here; what
/// changes the field goes to a handler. A command that the field does not know stops the script
/// with a fault, and what it has done before stays done.
class Gen3ScriptContext {
public:
    enum class State {
        STOPPED,
        RUNNING,
        DELAY,
        WAITING,     ///< for resume()
        NATIVE_WAIT, ///< until the field has done what it was told
        FAULT
    };

    static constexpr int BUDGET = 10000; ///< instructions in one frame; more are a fault

    /// The types of map scripts that are tables: the first condition that holds chooses one.
    static constexpr int FRAME_TABLE = 2, ARRIVAL_TABLE = 4;

    /// Carries out a command that concerns the field; fail() stops the script.
    using Handler = std::function<void(const Gen3Instruction& command)>;

    /// All three have to outlive the context. Its faults, and that it waits for resume(), are added
    /// to the requests.
    Gen3ScriptContext(const Gen3FieldData& data, Gen3EventData& events, Gen3Requests& requests)
        : data_(data), events_(events), requests_(requests) {}

    State state() const { return state_; }
    bool has_ended() const { return state_ == State::STOPPED || state_ == State::FAULT; }

    void start(int script);

    /// Starts what a map does by itself; false if there is nothing of the type to do now.
    bool start_map_script(const Gen3Map& map, int type);

    /// One frame. `done` says that the field has done what the script waits for: the script then
    /// goes on in the next frame.
    void tick(bool done = false, const Handler& handler = {});

    void resume();
    void stop() { state_ = State::STOPPED; }

    /// Stops the script at a command that cannot be done or, without one, where it is now.
    void fail(std::string_view reason, const Gen3Instruction* command = nullptr);

    /// Whether a script waits until the field has done the command.
    static bool is_waited_for(Gen3Command command);

private:
    bool execute(const Gen3Instruction& row, const Handler& handler);
    bool execute_on_variable(const Gen3Instruction& row);
    bool execute_on_locals(const Gen3Instruction& row);
    bool branch(const Gen3Instruction& row);
    void run_on_field(Gen3Instruction row, const Handler& handler);

    template <typename Number>
    bool compare(Number left, Number right) {
        comparison_ = left < right ? 0 : left == right ? 1 : 2;
        return true;
    }

    const Gen3FieldData& data_;
    Gen3EventData& events_;
    Gen3Requests& requests_;
    State state_ = State::STOPPED;
    int offset_ = -1;    ///< of the next instruction; the script ends at -1
    int comparison_ = 0; ///< 0 less, 1 equal, 2 greater
    std::array<std::uint32_t, 4> locals_{};
    std::vector<int> stack_; ///< where calls return to
};

} // namespace tavrel
