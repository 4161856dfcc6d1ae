#pragma once

#include "game/render/host/screen_host.h"
#include "game/render/screen.h"

namespace tavrel {

class Gen2Options;

/// A screen that shows the handheld's picture.
///
/// Alone in the window it has a host of its own. Opened over another such screen it is shown by
/// that one, which calls show() with its host after its own layers, so both share zoom and place.
class HandheldScreen : public Screen {
public:
    explicit HandheldScreen(const Gen2Options& options) : options_(options) {}

    /// Puts what it shows into the host's layers.
    virtual void show(ScreenHost& host) = 0;

    ScreenFrame frame(Size area) override;

protected:
    ScreenHost& host() { return host_; }

private:
    const Gen2Options& options_;
    ScreenHost host_;
};

} // namespace tavrel
