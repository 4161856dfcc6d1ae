#include "game/main/program.h"
#include "workbench/command.h"

namespace tavrel::workbench {

namespace {

/// The real window, drawn in memory. The first pictures may still lack fonts and textures.
Record window(const Call& call) {
    constexpr int PICTURES = 3;
    Platform::hide();
    Program program(call.launch, call.folders);
    program.platform().run_pictures(PICTURES);
    return write_picture(program.platform().snapshot(), call.arguments[0]);
}

const Registered COMMAND{{"window", "OUT.png", "Takes a picture of the program's window", window}};

} // namespace

} // namespace tavrel::workbench
