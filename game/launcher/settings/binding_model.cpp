#include "game/launcher/settings/binding_model.h"

namespace tavrel {

namespace {
constexpr int TICK_MS = 16;
}

BindingModel::BindingModel(InputChain& chain, Gen2Options& options, const InputLabels& labels,
                           const Control& control, std::function<void()> edited)
    : labels_(labels),
      editor_(options, labels, control),
      edited_(std::move(edited)),
      // Newer than the page's own way to its controls, so that even "accept" can be bound.
      events_(chain.attach(InputStage::FOCUS,
                           [this](const InputEvent& event) { return handle_event(event); })) {
    time_.start();
}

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
    ticks_.start(TICK_MS, this);
    Q_EMIT changed();
}

void BindingModel::end() {
    events_.end();
    ticks_.stop();
}

bool BindingModel::handle_event(const InputEvent& event) {
    const bool capturing = editor_.capturing();
    const std::size_t before = editor_.bindings().size();
    const bool used = editor_.handle_event(event, now());
    if (capturing && !editor_.capturing()) {
        ticks_.stop();
        Q_EMIT changed();
        if (editor_.bindings().size() != before) {
            edited_();
        }
    }
    return used;
}

void BindingModel::timerEvent(QTimerEvent*) {
    if (!editor_.advance(now())) {
        ticks_.stop();
        Q_EMIT changed();
        Q_EMIT givenUp();
    }
}

} // namespace tavrel
