/*
 * Ties a page's layers and action keys to the launcher's input. enter() and leave() open and close
 * a layer there, and a key is known there from its completion to its end.
 */
#include "game/launcher/kit/modal_layer.h"

#include <QQmlEngine>

#include "game/launcher/kit/launcher_input.h"
#include "game/launcher/kit/launcher_kit.h"
#include "game/launcher/kit/pressable.h"

namespace tavrel {

void ModalLayer::enter() {
    // A set kit_ marks the layer as entered, so a second enter() cannot overwrite before_.
    if (!kit_) {
        kit_ = &LauncherKit::of(*qmlEngine(this));
        before_ = kit_->input().focused_control();
        kit_->input().open(*this);
    }
}

void ModalLayer::leave() {
    if (kit_) {
        kit_->input().close(*this);
        if (before_) {
            kit_->input().focus(before_);
        }
        kit_ = nullptr;
    }
}

void ActionKey::componentComplete() {
    QQuickItem::componentComplete();
    kit_ = &LauncherKit::of(*qmlEngine(this));
    kit_->input().add(*this);
}

ActionKey::~ActionKey() {
    if (kit_) {
        kit_->input().forget(*this);
    }
}

} // namespace tavrel
