#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

class QJSEngine;
class QProcess;
class QQmlEngine;

namespace tavrel {

struct BatteryReading {
    int percent = 0;
    bool charging = false; ///< or full and on mains
    bool operator==(const BatteryReading&) const = default;
};

/// What the systems tell about the battery; nothing where they tell none.
namespace battery {

/// The power supplies' files of Linux and the BSDs.
std::optional<BatteryReading> read_supplies(const std::filesystem::path& folder);

/// The answer of macOS's own command.
std::optional<BatteryReading> parse_pmset(std::string_view output);

/// Charge and status in numbers, as Windows gives them.
std::optional<BatteryReading> parse_windows(std::string_view output);

} // namespace battery

/// The device's battery for all indicators, as `Battery`. It is read once a minute at most, and
/// only while somebody asks.
class BatteryModel : public QObject {
    Q_OBJECT
    QML_NAMED_ELEMENT(Battery)
    QML_SINGLETON
    Q_PROPERTY(bool known READ known NOTIFY changed)
    Q_PROPERTY(int level READ level NOTIFY changed)
    Q_PROPERTY(bool charging READ charging NOTIFY changed)

public:
    static constexpr int POLL_SECONDS = 60;

    explicit BatteryModel(std::filesystem::path supplies);
    ~BatteryModel() override;
    static BatteryModel* create(QQmlEngine* engine, QJSEngine*);

    Q_INVOKABLE void poll();

    bool known() const { return reading_.has_value(); }
    int level() const { return reading_ ? reading_->percent : 0; }
    bool charging() const { return reading_ && reading_->charging; }

Q_SIGNALS:
    void changed();

private:
    using Parse = std::optional<BatteryReading> (*)(std::string_view output);

    void ask(const QString& program, const QStringList& arguments, Parse parse);
    void set(std::optional<BatteryReading> reading);

    const std::filesystem::path supplies_;
    std::optional<BatteryReading> reading_;
    std::optional<std::int64_t> polled_; ///< seconds of a steady clock
    std::unique_ptr<QProcess> command_;
};

} // namespace tavrel
