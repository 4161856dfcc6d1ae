/*
 * Writes the readable text that heads a report and, on player launches, goes to the log. summary()
 * reads the clock, then lets each add function append its section to the same string, in a fixed
 * order. Cartridges, mods and settings are left out where their source is null, so the text can be
 * made before start() has handed over the sources. The error and warning counts are read under the
 * diagnostics' lock, so a caller must not hold it.
 */
#include <algorithm>
#include <chrono>
#include <cstdlib>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/data/game_library.h"
#include "game/import/cache/rom_cache.h"
#include "game/input/debug_keys.h"
#include "services/app_version.h"
#include "services/diagnostics.h"
#include "services/game_runtime.h"

namespace tavrel {

namespace {

// Zero takes the plural as well: "0 errors", "1 error", "2 errors".
const char* plural(int count) {
    return count == 1 ? "" : "s";
}

// The result may point into `text`, which therefore has to outlive the use of the pointer.
const char* or_else(const std::string& text, const char* otherwise) {
    return text.empty() ? otherwise : text.c_str();
}

/// Minutes that the user's clock is ahead of universal time.
int zone_minutes(const LocalTime& t, std::int64_t now) {
    using namespace std::chrono;
    // The local date and time are counted as if they were universal time, so that subtracting the
    // true seconds leaves the offset. Local 14:30 at 12:30 universal time gives 7200 seconds, or
    // 120 minutes.
    const auto days = sys_days(year(t.year) / month(static_cast<unsigned>(t.month)) /
                               day(static_cast<unsigned>(t.day)));
    const auto local = days + hours(t.hour) + minutes(t.minute) + seconds(t.second);
    const std::int64_t ahead = duration_cast<seconds>(local.time_since_epoch()).count() - now;
    // Rounded, as a second may pass between the two readings of the clock.
    return static_cast<int>(std::lround(static_cast<double>(ahead) / 60));
}

} // namespace

std::string Gen2Diagnostics::summary() const {
    std::string text = "tavrel diagnostics\n";
    // Both readings are taken side by side, as the zone is worked out from their difference.
    const LocalTime now = clock_.local_time();
    const std::int64_t seconds = clock_.unix_seconds();
    const int zone = zone_minutes(now, seconds);
    // The sign is printed apart from the digits, since whole hours would lose it: -30 minutes
    // divided by 60 is 0, yet this gives "UTC-00:30". Likewise -210 gives "UTC-03:30".
    text += format_text("Generated  %04d-%02d-%02d %02d:%02d:%02d UTC%s%02d:%02d\n", now.year,
                        now.month, now.day, now.hour, now.minute, now.second, zone < 0 ? "-" : "+",
                        std::abs(zone) / 60, std::abs(zone) % 60);
    add_machine(text);
    // The system's clock may be set back during a session, and the time up must not turn negative.
    // 8100 seconds make 135 minutes, shown as "2h 15m".
    const std::int64_t up = std::max<std::int64_t>(seconds - started_, 0) / 60;
    const int errors = error_count();
    const int warnings = warning_count();
    text += format_text("Session    up %lldh %02lldm, %d error%s, %d warning%s%s\n",
                        static_cast<long long>(up / 60), static_cast<long long>(up % 60), errors,
                        plural(errors), warnings, plural(warnings),
                        crashed_ ? ", the previous session ended unexpectedly" : "");
    add_cartridges(text);
    add_mods(text);
    add_settings(text);
    return text;
}

void Gen2Diagnostics::add_machine(std::string& text) const {
    const MachineFacts machine = sources_.desktop ? sources_.desktop->machine() : MachineFacts();
    text +=
        format_text("Build      %s (%s), %s, %s\n", version_.c_str(), VellAppVersion::CHANNEL,
                    or_else(machine.toolkit, "?"), VellDebugKeys::enabled() ? "debug" : "release");
    text += format_text("Machine    %s, %s, %s\n", or_else(machine.system, "?"),
                        or_else(machine.architecture, "?"), or_else(machine.locale, "?"));
    text += format_text("Video      %s, %s\n", or_else(machine.renderer, "?"),
                        or_else(machine.adapter, "no adapter"));
    // An empty std::function throws when it is called, hence the test.
    text += "Files      " + (sources_.file_picker ? sources_.file_picker() : "?") + "\n";
}

void Gen2Diagnostics::add_cartridges(std::string& text) const {
    if (sources_.library == nullptr) {
        return;
    }
    text += "\nCartridges\n";
    // Goes through all registered editions, so that one without a usable cache is listed too, with
    // its state.
    for (const Edition& edition : RomRegistry::editions()) {
        const CacheState state = sources_.library->state(edition.id);
        const bool selected =
            sources_.session != nullptr && sources_.session->selected_game_id() == edition.id;
        // The widths only pad. A title of more than nine characters is printed whole and moves the
        // columns behind it.
        text += format_text("  %-9s %-11s%s\n", std::string(edition.title).c_str(), name_of(state),
                            selected ? "  (selected)" : "");
    }
}

void Gen2Diagnostics::add_mods(std::string& text) const {
    if (sources_.mods == nullptr) {
        return;
    }
    const std::vector<ModStatus> installed = sources_.mods->manifests();
    const std::vector<std::string> running =
        sources_.session ? sources_.session->loaded_mods() : std::vector<std::string>{};
    text += format_text("\nMods  %zu installed, %zu running\n", installed.size(), running.size());
    for (const ModStatus& mod : installed) {
        // What the session has loaded outranks the switch: a mod that was turned off but is still
        // loaded shows "running", and one that is enabled but not loaded shows "on".
        const bool runs = std::ranges::find(running, mod.id) != running.end();
        text += format_text("  %-24s %-10s api %-3d %s\n", mod.id.c_str(), mod.version.c_str(),
                            mod.api_version,
                            runs          ? "running"
                            : mod.enabled ? "on"
                                          : "off");
    }
    for (const Value& value : sources_.mods->failures()) {
        const ModRefusal refusal(as_record(value));
        text += format_text("  refused %s: %s (%s)\n", refusal.mod.c_str(), refusal.reason.c_str(),
                            refusal.detail.c_str());
    }
}

void Gen2Diagnostics::add_settings(std::string& text) const {
    if (sources_.settings == nullptr) {
        return;
    }
    const Gen2Options& o = sources_.settings->current();
    text += "\nSettings\n";
    text +=
        format_text("  display    %s, %d fps, zoom %d, %s, %s\n", o.video_mode.c_str(), o.max_fps,
                    o.zoom_step, o.screen_fill ? "screen fill" : "framed", o.ui_theme.c_str());
    text += format_text("  play       speed %s, text %d, %s, touch %s\n", o.game_speed.c_str(),
                        o.text_speed, o.stereo ? "stereo" : "mono", o.touch_mode.c_str());
    text += format_text("  volume     music %d, effects %d\n", o.music_volume, o.sfx_volume);
    if (sources_.rules == nullptr) {
        return;
    }
    const Gen2Rules& rules = *sources_.rules->active();
    std::vector<std::string> changed;
    for (const Gen2Rules::Flag& flag : Gen2Rules::FLAGS) {
        // Lists a flag only where the active rules depart from its `in_current` value, in either
        // direction: true there and not reproduced is listed, and so is false there but
        // reproduced.
        if (rules.reproduces(flag.quirk) != flag.in_current) {
            changed.emplace_back(flag.name);
        }
    }
    text += "  rules      " + std::string(rules.mode_of());
    // With nothing changed both pieces are empty and the line ends after the mode. Two changed
    // flags A and B add ", changed: A, B".
    text += (changed.empty() ? "" : ", changed: ") + join_texts(changed, ", ") + "\n";
}

} // namespace tavrel
