/*
 * Connects the launcher's models to the page they are shown on, by building the callbacks with
 * which they open sheets. Each callback passes its sheet on to open_sheet() with the QML file that
 * draws it.
 */
#include "game/launcher/root/page_sheets.h"

#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/open_sheet.h"
#include "platform/page.h"
#include "platform/platform.h"
#include "services/input_runtime.h"

namespace tavrel {

std::function<void(std::unique_ptr<QuestionSheet>)> questions_over(Page& page) {
    // The page's item is fetched when a question comes, not when this callback is made, so the
    // callback may be built before the page has its items.
    return [&page](std::unique_ptr<QuestionSheet> question) {
        open_sheet(*page.item(), "tavrel/launcher/root/QuestionSheet.qml", std::move(question));
    };
}

Gen2LauncherFilePicker::Parts files_over(Page& page, Platform& platform, Gen2InputRuntime& input,
                                         LauncherKit& kit) {
    return {.system = platform.file_dialogs(),
            .desktop = platform.desktop(),
            .pad_in_use = [&input] { return input.device() == DeviceKind::GAMEPAD; },
            .show =
                [&page](std::unique_ptr<Gen2BrowseSheet> sheet) {
                    open_sheet(*page.item(), "tavrel/launcher/files/Gen2BrowseSheet.qml",
                               std::move(sheet));
                },
            .browsed = kit.browsed};
}

} // namespace tavrel
