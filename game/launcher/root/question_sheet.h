#pragma once

#include <QObject>
#include <QVariantList>
#include <functional>
#include <string>
#include <vector>

#include "game/launcher/look/theme.h"

namespace tavrel {

/// What a simple sheet says and offers: sentences, buttons below them, and its actions at the foot.
class QuestionSheet : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QVariantList texts READ text_list CONSTANT)
    Q_PROPERTY(QVariantList buttons READ button_list CONSTANT)
    Q_PROPERTY(QVariantList actions READ action_list CONSTANT)
    Q_PROPERTY(bool careful READ careful CONSTANT)
    Q_PROPERTY(QString dismissal READ dismissal CONSTANT)
    Q_PROPERTY(bool closed MEMBER closed)

public:
    struct Text {
        std::string words;
        bool faint = false;
    };
    struct Button {
        std::string label, glyph;
        Gen2LauncherTheme::Variant variant = Gen2LauncherTheme::NEUTRAL;
        std::function<void()> run;
        std::string tip = {};
        bool stays = false; ///< the sheet does not close
        bool apart = false; ///< acts at once, and so keeps its distance from the others
    };
    struct Content {
        std::string title;
        std::vector<Text> texts;
        std::vector<Button> buttons = {};
        std::vector<Button> actions;
        bool careful = false; ///< the focus starts on Close: a second Enter takes nothing away
        std::string dismissal = "Close"; ///< what closing it means
    };

    explicit QuestionSheet(Content content) : content(std::move(content)) {}

    const Content content;
    bool closed = false; ///< answered or dismissed; it is gone once it has faded

    // For the page, which closes the sheet first if the button does not say "stays".
    Q_INVOKABLE void press(int button) { run(content.buttons, button); }
    Q_INVOKABLE void act(int action) { run(content.actions, action); }

    QString title() const { return QString::fromStdString(content.title); }
    QString dismissal() const { return QString::fromStdString(content.dismissal); }
    QVariantList text_list() const;
    QVariantList button_list() const { return list(content.buttons); }
    QVariantList action_list() const { return list(content.actions); }
    bool careful() const { return content.careful; }

private:
    static QVariantList list(const std::vector<Button>& buttons);
    static void run(const std::vector<Button>& buttons, int index);
};

} // namespace tavrel
