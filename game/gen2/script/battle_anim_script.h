#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/sound/sound.h"

namespace tavrel {

/// Runs one of the second generation's battle animations, frame by frame.
///
/// An animation is a program of the cartridge's own. The script keeps its place in it and carries
/// out what steers it: waits, jumps, loops, calls. Everything that draws or sounds is only handed
/// back: advance_frame() answers the commands of that frame, and the player acts on them.
class Gen2BattleAnimScript {
public:
    /// A command's name is its opcode. All bytes below the first command are waits.
    // clang-format off
    enum Name : std::uint8_t {
        WAIT = 0,
        OBJ = 0xD0, GFX_1, GFX_2, GFX_3, GFX_4, GFX_5, INC_OBJ, SET_OBJ,
        INC_BG_EFFECT, BATTLER_GFX_1ROW, BATTLER_GFX_2ROW, CHECK_VELLBALL,
        TRANSFORM, RAISE_SUB, DROP_SUB, RESET_OBP0,
        SOUND = 0xE0, CRY, MINIMIZE_OPP, OAM_ON, OAM_OFF, CLEAR_OBJS, BEAT_UP, E7,
        UPDATE_ACTOR_PIC, MINIMIZE, EA, EB, EC, ED, IF_PARAM_AND, JUMP_UNTIL,
        BG_EFFECT = 0xF0, BGP, OBP0, OBP1, KEEP_SPRITES, F5, F6, F7,
        IF_PARAM_EQUAL, SET_VAR, INC_VAR, IF_VAR_EQUAL, JUMP, LOOP, CALL, RET
    };
    // clang-format on

    static constexpr int FIRST_COMMAND = 0xD0;
    static constexpr int MAX_COMMANDS_PER_FRAME = 256;

    /// What happens to a thrown ball: a wobble, or how it ends.
    static constexpr int WOBBLE_NEXT = 0, WOBBLE_CAUGHT = 1, WOBBLE_ESCAPED = 2;

    struct Command {
        bool ok = false;
        Name name = WAIT;
        std::uint8_t byte = 0;
        std::array<std::uint8_t, 5> operands{}; ///< of a wait: its frames
        int size = 0;                           ///< in the program
        int target = -1;                        ///< of a jump or call
    };

    /// The region begins at the address `base` and must outlive the script. `parameter` is what the
    /// caller tells the animation, such as a number of hits; `wobbles` are answered one by one.
    Gen2BattleAnimScript(ByteView region, int base, int start, int parameter = 0,
                         std::deque<int> wobbles = {});

    /// Runs a frame and answers its commands in order.
    std::vector<Command> advance_frame();

    bool finished() const { return stopped_; } ///< ended, failed or never started
    bool failed() const { return failed_; }
    int delay() const { return delay_; } ///< frames still to wait
    int address() const { return address_; }
    int variable() const { return variable_; }

    /// Not ok outside the region, or if the operands would end outside.
    static Command decode_command(ByteView region, int base, int address);

    /// The stereo mask of a `sound` command's first operand: left bits for the player's side, right
    /// bits for the enemy's, swapped on the enemy's turn.
    static int sound_panning(int selector, bool enemy_turn);

    /// The cry to play for a `cry` command: the same one, or a longer one.
    static Sound cry_with_offsets(Sound cry, int variant);

private:
    bool run(const Command& command); ///< false if the frame ends here
    void stop(bool failed);

    ByteView region_;
    int base_;
    int address_;
    int parent_ = 0; ///< where a subroutine returns to; there is only one such place
    bool in_subroutine_ = false;
    int passes_left_ = 0; ///< of the loop; there is only one counter
    bool in_loop_ = false;
    int delay_ = 0;
    std::uint8_t variable_ = 0;
    std::uint8_t parameter_;
    std::deque<int> wobbles_;
    bool stopped_ = false, failed_ = false;
};

} // namespace tavrel
