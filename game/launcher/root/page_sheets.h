#pragma once

#include <functional>
#include <memory>

#include "game/launcher/files/file_picker.h"
#include "game/launcher/root/question_sheet.h"

namespace tavrel {

class Gen2InputRuntime;
class LauncherKit;
class Page;
class Platform;

// What the launcher's screens hand to their models, so that these can open sheets over the page.
// Everything handed in must live longer; the page may still be without its items.

std::function<void(std::unique_ptr<QuestionSheet>)> questions_over(Page& page);
Gen2LauncherFilePicker::Parts files_over(Page& page, Platform& platform, Gen2InputRuntime& input,
                                         LauncherKit& kit);

} // namespace tavrel
