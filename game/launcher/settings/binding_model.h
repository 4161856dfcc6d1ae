#pragma once

#include <QObject>
#include <QStringList>
#include <functional>

#include "game/input/input_chain.h"
#include "game/launcher/settings/binding_editor.h"

namespace tavrel {

/// The sheet in which the bindings of one control are listed, removed and caught.
class BindingModel : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString title READ title CONSTANT)
    Q_PROPERTY(QStringList lines READ lines NOTIFY changed)
    Q_PROPERTY(QString prompt READ prompt NOTIFY changed)
    Q_PROPERTY(bool capturing READ capturing NOTIFY changed)
    Q_PROPERTY(bool holding READ holding NOTIFY changed) ///< an input that is to be caught
    Q_PROPERTY(bool canAdd READ can_add NOTIFY changed)
    Q_PROPERTY(bool canRemove READ can_remove NOTIFY changed)

public:
    /// `edited` is called after every added or removed binding.
    BindingModel(InputChain& chain, Gen2Options& options, const InputLabels& labels,
                 const Control& control, std::vector<Control> all, std::function<void()> edited);

    Q_INVOKABLE void remove(int line);
    Q_INVOKABLE void capture();
    Q_INVOKABLE void giveUp(); ///< catching

    /// The sheet has closed: nothing is caught any longer.
    Q_INVOKABLE void end();

    QString title() const { return QString::fromStdString(editor_.title()); }
    QStringList lines() const;
    QString prompt() const { return QString::fromStdString(editor_.prompt()); }
    bool capturing() const { return editor_.capturing(); }
    bool holding() const { return editor_.holding(); }
    bool can_add() const { return editor_.can_add(); }
    bool can_remove() const { return editor_.can_remove(); }

Q_SIGNALS:
    void changed();

private:
    bool handle_event(const InputEvent& event);

    const InputLabels& labels_;
    BindingEditor editor_;
    std::function<void()> edited_;
    Connection events_;
};

} // namespace tavrel
