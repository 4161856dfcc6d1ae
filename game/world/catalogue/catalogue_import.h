#pragma once

#include "game/import/job/import_run.h"

namespace tavrel {

class GameLibrary;

/// Catalogues the world of a cartridge as the last part of its import, so that no mod waits for it
/// while one plays. It works beside the window, which hears of each piece as the stage "catalogue".
/// The library must live longer.
AfterImport catalogue_import(GameLibrary& library);

} // namespace tavrel
