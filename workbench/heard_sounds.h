#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "game/audio/sound_desk.h"
#include "game/core/log.h"
#include "game/options/options.h"
#include "workbench/command.h"

namespace tavrel::workbench {

/// Listens to what a command plays: "--heard OUT.wav" writes it as it sounds in the window, and
/// tells what was asked for in which frame. Without it nothing is rendered and nobody waits for a
/// sound.
///
///     HeardSounds heard(call);
///     TestServices services(heard.port());
///     ...                                  heard.end_frame() after every frame
///     heard.tell(answer);
class HeardSounds {
public:
    explicit HeardSounds(const Call& call);
    ~HeardSounds();

    SoundPort& port();
    void end_frame();
    bool keeps_waiting() const { return keeps_waiting_; } ///< somebody, in the frame that has ended
    void tell(Record& answer) const;

private:
    class Ear;
    class Stream;

    const std::filesystem::path file_;
    Gen2Options options_;
    Log log_;
    SilentPort silence_;
    std::vector<std::int32_t> samples_; ///< left and right in turn
    int frame_ = 0;
    bool waits_ = false, keeps_waiting_ = false;
    List asked_;
    std::unique_ptr<Ear> ear_;
    SoundDesk* desk_ = nullptr; ///< behind the ear
};

} // namespace tavrel::workbench
