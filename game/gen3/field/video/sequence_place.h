#pragma once

#include "game/core/bounded.h"
#include "game/gen3/world/sprite_program.h"

namespace tavrel {

/// Where a sprite is in a sequence of commands.
struct Gen3SequencePlace {
    Byte command;
    Byte loop_counter; ///< one for all loops of the sequence
    bool ended = false;

    /// Beyond its end a sequence reads as END.
    template <typename Command>
    static Command at(const std::vector<Command>& sequence, int index) {
        return index >= 0 && index < static_cast<int>(sequence.size())
                   ? sequence[static_cast<std::size_t>(index)]
                   : Command();
    }

    /// Goes on to the next command that is shown; false at the end, where it stays.
    template <typename Command>
    bool advance(const std::vector<Command>& sequence) {
        // Loops without anything to show between them would go round for ever.
        for (int loops = 0; loops < Byte::HIGH; ++loops) {
            command = command + 1;
            const Command next = at(sequence, command);
            switch (next.control()) {
                case Gen3Control::SHOW:
                    return true;
                case Gen3Control::JUMP:
                    command = next.value();
                    return true;
                case Gen3Control::LOOP:
                    loop_counter = loop_counter == 0 ? next.value() : loop_counter - 1;
                    if (loop_counter != 0) {
                        go_to_loop_top(sequence);
                    }
                    break;
                case Gen3Control::END:
                    command = command - 1;
                    ended = true;
                    return false;
            }
        }
        return false;
    }

private:
    /// Just before the first command behind the previous loop or, without one, before the first of
    /// all.
    template <typename Command>
    void go_to_loop_top(const std::vector<Command>& sequence) {
        command = command - 1;
        while (command != 0 && at(sequence, command - 1).control() != Gen3Control::LOOP) {
            command = command - 1;
        }
        command = command - 1;
    }
};

} // namespace tavrel
