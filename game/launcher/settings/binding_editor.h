#pragma once

#include <optional>
#include <string>

#include "game/launcher/settings/control_list.h"

namespace tavrel {

/// Edits what presses one handheld button or one control of a mod, and catches new bindings from
/// the devices themselves.
///
/// A binding is made when its input is let go: whoever holds it instead gives up.
class BindingEditor {
public:
    /// `all` are the controls that there are, for what happens to them.
    BindingEditor(Gen2Options& options, const InputLabels& labels, Control control,
                  std::vector<Control> all = {});

    const std::string& title() const { return control_.title; }
    const Bindings& bindings() const { return list(); }

    /// A handheld button keeps one binding at least.
    bool can_remove() const;
    void remove(int index);

    bool can_add() const;

    /// Listens for the next key, pad button or stick.
    void capture();
    bool capturing() const { return capturing_; }

    /// What to do, or how the last capture ended.
    const std::string& prompt() const { return prompt_; }

    /// Whether it used the event: while it listens it takes all but pointers.
    bool handle_event(const InputEvent& event);

    /// An input is down that will be bound when it is let go.
    bool holding() const { return pending_.has_value(); }

    /// Forgets it and listens no longer.
    void give_up();

private:
    Bindings& list() const;
    bool is_release(const InputEvent& event) const;
    void finish();

    Gen2Options& options_;
    const InputLabels& labels_;
    const Control control_;
    const std::vector<Control> all_;
    std::string prompt_;
    bool capturing_ = false;
    std::optional<Binding> pending_;
    int pending_pad_ = 0;
};

} // namespace tavrel
