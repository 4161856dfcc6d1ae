/*
 * Turns the texts and buttons of a sheet into lists that QML can read, and runs the callback of
 * the button chosen there by its index.
 */
#include "game/launcher/root/question_sheet.h"

namespace tavrel {

QVariantList QuestionSheet::text_list() const {
    QVariantList list;
    for (const Text& text : content.texts) {
        list << QVariantMap{{"words", QString::fromStdString(text.words)}, {"faint", text.faint}};
    }
    return list;
}

QVariantList QuestionSheet::list(const std::vector<Button>& buttons) {
    QVariantList list;
    for (const Button& button : buttons) {
        list << QVariantMap{{"label", QString::fromStdString(button.label)},
                            {"glyph", QString::fromStdString(button.glyph)},
                            {"variant", static_cast<int>(button.variant)},
                            {"tip", QString::fromStdString(button.tip)},
                            {"stays", button.stays},
                            {"apart", button.apart}};
    }
    return list;
}

void QuestionSheet::run(const std::vector<Button>& buttons, int index) {
    // An index outside the list does nothing.
    if (index >= 0 && index < static_cast<int>(buttons.size())) {
        // The callback is copied before it runs: it may delete the sheet, and with it the button
        // that holds the original.
        const std::function<void()> run = buttons[static_cast<std::size_t>(index)].run;
        run();
    }
}

} // namespace tavrel
