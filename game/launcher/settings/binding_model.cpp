/*
 * Brings a BindingEditor to the sheet. Removing, catching and giving up are passed to the editor,
 * then changed() lets the page read its properties again. Device events come in through the input
 * chain and reach the same editor.
 */
#include "game/launcher/settings/binding_model.h"

namespace tavrel {

BindingModel::BindingModel(InputChain& chain, Gen2Options& options, const InputLabels& labels,
                           const Control& control, std::vector<Control> all,
                           std::function<void()> edited)
    : labels_(labels),
      editor_(options, labels, control, std::move(all)),
      edited_(std::move(edited)),
      // Newer than the page's own way to its controls, so that even "accept" can be bound.
      events_(chain.attach(InputStage::FOCUS,
                           [this](const InputEvent& event) { return handle_event(event); })) {}

QStringList BindingModel::lines() const {
    QStringList lines;
    for (const Binding& binding : editor_.bindings()) {
        lines.push_back(QString::fromStdString(labels_.describe(binding)));
    }
    return lines;
}

void BindingModel::remove(int line) {
    editor_.remove(line);
    Q_EMIT changed();
    edited_();
}

void BindingModel::capture() {
    editor_.capture();
    Q_EMIT changed();
}

void BindingModel::giveUp() {
    editor_.give_up();
    Q_EMIT changed();
}

void BindingModel::end() {
    events_.end();
}

bool BindingModel::handle_event(const InputEvent& event) {
    // The editor doesn't say whether a capture added anything, so the length of the list tells.
    // From 2 to 3 edited_ is called; a refused duplicate leaves 2, and only the prompt is new.
    const std::size_t before = editor_.bindings().size();
    const bool used = editor_.handle_event(event);
    if (used) {
        Q_EMIT changed();
        if (editor_.bindings().size() != before) {
            edited_();
        }
    }
    return used;
}

} // namespace tavrel
