#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/log.h"
#include "game/core/ports/sample_stream.h"
#include "game/options/options.h"

class QJSEngine;
class QQmlEngine;

namespace tavrel {

/// Plays the six sounds of the interface, as `Sounds`: "hover", "click", "insert", "eject", "power"
/// and "error".
///
/// The sound device is opened by the first request, which is not heard itself, nor is any other of
/// that moment: a page that has just opened is quiet.
class Gen2LauncherAudio : public QObject {
    Q_OBJECT
    QML_NAMED_ELEMENT(Sounds)
    QML_SINGLETON
public:
    using OpenStream = std::function<std::unique_ptr<SampleStream>()>;

    static constexpr int VOICES = 6;

    Gen2LauncherAudio(const Gen2Options& options, Log& log, OpenStream open_stream);
    static Gen2LauncherAudio* create(QQmlEngine* engine, QJSEngine*);

    /// With all voices in use, the new sound cuts the oldest.
    Q_INVOKABLE void play(const QString& sound);
    Q_INVOKABLE void set_muted(bool on) { muted_ = on; }

    /// Once in every tick of the display.
    void tick();

private:
    void read_sounds();

    using Samples = std::vector<float>;
    struct Voice {
        const Samples* sound = nullptr;
        std::size_t at = 0;
        float gain = 0;
    };

    const Gen2Options& options_;
    Log& log_;
    OpenStream open_stream_;
    std::unique_ptr<SampleStream> stream_;
    std::map<QString, Samples> sounds_;
    std::array<Voice, VOICES> voices_;
    int next_ = 0;
    int capacity_ = 0; ///< of the stream's queue
    int unheard_ticks_ = 0;
    bool muted_ = false, awake_ = false;
};

/// The samples of a WAV file in the interface's own form (one channel, 16 bits,
/// SampleStream::RATE), from -1 to 1; none if it is anything else.
std::vector<float> read_interface_sound(ByteView file);

} // namespace tavrel
