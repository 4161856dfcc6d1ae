/*
 * Reads the battery's charge from the operating system and keeps it for QML. poll() picks the
 * source by kernel: a command's output on macOS and Windows, files elsewhere. The files are read
 * on the spot, while ask() starts a process and parses its output once it has ended, so the window
 * does not wait. Both ways end in set(), which signals only a reading that differs from the last.
 * A source without a usable number gives an empty reading, and the model then counts as not known.
 */
#include "game/launcher/shell/battery.h"

#include <QProcess>
#include <QSysInfo>
#include <QTimer>
#include <algorithm>
#include <charconv>
#include <chrono>

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/launcher/kit/launcher_kit.h"

namespace tavrel {

namespace {

constexpr int FULL = 100;
// Tried in this order; the first with a numeric capacity is the one reported, and later ones are
// not added to it.
constexpr const char* SUPPLIES[] = {"BAT0", "BAT1", "BAT2", "battery"};
constexpr int COMMAND_MS = 10'000; // one that hangs must keep nobody waiting

// The number must fill the whole text: "85" gives 85, while "", "85%" and "8 5" give nothing.
std::optional<int> whole_number(std::string_view text) {
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number)
                                                                    : std::nullopt;
}

// A charge above 100 is cut, so 104 reads as 100; a missing or negative one makes the whole
// reading empty.
std::optional<BatteryReading> reading(std::optional<int> percent, bool charging) {
    return percent && *percent >= 0
               ? std::optional(BatteryReading{std::min(*percent, FULL), charging})
               : std::nullopt;
}

std::string first_line(const std::filesystem::path& file) {
    const std::optional<std::string> text = read_text_file(file);
    return text ? trimmed(split_text(*text, '\n').front()) : "";
}

} // namespace

namespace battery {

std::optional<BatteryReading> read_supplies(const std::filesystem::path& folder) {
    for (const char* const supply : SUPPLIES) {
        if (const auto percent = whole_number(first_line(folder / supply / "capacity"))) {
            const std::string status = first_line(folder / supply / "status");
            // A negative capacity counts as 0 here, as reading() would otherwise drop it.
            return reading(std::max(*percent, 0), status == "Charging" || status == "Full");
        }
    }
    return {};
}

std::optional<BatteryReading> parse_pmset(std::string_view output) {
    const std::size_t sign = output.find('%');
    if (sign == std::string_view::npos) {
        return {};
    }
    // Walks back over the digits before the sign: for "85%" start ends on the 8. With no digit
    // there the piece is empty, and whole_number() turns it down.
    std::size_t start = sign;
    while (start > 0 && output[start - 1] >= '0' && output[start - 1] <= '9') {
        --start;
    }
    const std::string all = lower_case(std::string(output));
    // The words are sought with their leading "; ", since "discharging" contains "charging" as
    // well.
    const auto says = [&](const char* words) { return all.find(words) != std::string::npos; };
    return reading(whole_number(output.substr(start, sign - start)),
                   says("; charging") || says("; charged") || says("; finishing charge"));
}

std::optional<BatteryReading> parse_windows(std::string_view output) {
    std::vector<std::string> fields = split_text(trimmed(std::string(output)), ' ');
    // Blanks in a row leave empty fields, which would shift the status away from index 1.
    std::erase(fields, "");
    if (fields.size() < 2) {
        return {};
    }
    constexpr int ON_MAINS[] = {2, 6, 7, 8, 9};
    // A status that is no number becomes 0, which is not in the list: the charge still counts, as
    // not charging.
    const int status = whole_number(fields[1]).value_or(0);
    return reading(whole_number(fields[0]),
                   std::ranges::find(ON_MAINS, status) != std::end(ON_MAINS));
}

} // namespace battery

BatteryModel::BatteryModel(std::filesystem::path supplies) : supplies_(std::move(supplies)) {}

// Defined here because the header only declares QProcess, and the unique_ptr needs the complete
// type to delete it.
BatteryModel::~BatteryModel() = default;

BatteryModel* BatteryModel::create(QQmlEngine* engine, QJSEngine*) {
    return LauncherKit::lend(LauncherKit::of(*engine).battery());
}

void BatteryModel::set(std::optional<BatteryReading> reading) {
    if (reading_ != reading) {
        reading_ = reading;
        Q_EMIT changed();
    }
}

void BatteryModel::poll() {
    using namespace std::chrono;
    const std::int64_t now = duration_cast<seconds>(steady_clock::now().time_since_epoch()).count();
    if (command_ || (polled_ && now - *polled_ < POLL_SECONDS)) {
        return;
    }
    // Noted before the answer is known, so a source that fails is also left alone for a minute.
    polled_ = now;
    const QString system = QSysInfo::kernelType();
    if (system == "darwin") {
        ask("/usr/bin/pmset", {"-g", "batt"}, battery::parse_pmset);
    } else if (system == "winnt") {
        ask("powershell",
            {"-NoProfile", "-NonInteractive", "-Command",
             "$b = Get-CimInstance Win32_Battery | Select-Object -First 1; "
             "if ($b) { \"$($b.EstimatedChargeRemaining) $($b.BatteryStatus)\" }"},
            battery::parse_windows);
    } else {
        set(battery::read_supplies(supplies_));
    }
}

void BatteryModel::ask(const QString& program, const QStringList& arguments, Parse parse) {
    command_ = std::make_unique<QProcess>();
    QProcess* const command = command_.get();
    const auto finish = [this, command, parse] {
        // Once a command is dealt with, command_ no longer points to it, so a second call for the
        // same process ends here.
        if (command != command_.get()) {
            return;
        }
        // QProcess reports UnknownError as long as no error has occurred. A killed command fails
        // this test, and the battery becomes unknown.
        const bool answered = command->error() == QProcess::UnknownError &&
                              command->exitStatus() == QProcess::NormalExit &&
                              command->exitCode() == 0;
        set(answered ? parse(command->readAllStandardOutput().toStdString()) : std::nullopt);
        command_.release()->deleteLater(); // it is speaking
    };
    connect(command, &QProcess::finished, this, finish);
    connect(command, &QProcess::errorOccurred, this, [finish](QProcess::ProcessError error) {
        // No finished signal follows a failed start. Without this call command_ would stay set,
        // and poll() would return early from then on.
        if (error == QProcess::FailedToStart) {
            finish();
        }
    });
    // The process is the timer's context, so the timer lapses when the process is deleted.
    QTimer::singleShot(COMMAND_MS, command, &QProcess::kill);
    command->start(program, arguments);
}

} // namespace tavrel
