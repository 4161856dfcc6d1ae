#pragma once

#include <memory>
#include <optional>
#include <utility>

#include "game/gen3/field/events/event_data.h"

namespace tavrel {

/// The weather that the field remembers. It goes on through warps and changes from day to day; in
/// Thessol one kind of it changes between heat and downpours.
class Gen3SavedWeather {
public:
    explicit Gen3SavedWeather(std::shared_ptr<Gen3EventData> events) : events_(std::move(events)) {}

    /// As maps and scripts number it. What is no weather is none.
    void set(int number);
    void pass_days(int days);

    Gen3Weather saved() const { return events_->weather; }

    /// What is to be seen of it. From then on it changes by itself, if it does that.
    Gen3Weather shown();

    /// One frame; what the weather turns to now.
    std::optional<Gen3Weather> step();

private:
    Gen3Weather meaning_of(int number) const;

    std::shared_ptr<Gen3EventData> events_;
    bool alternates_ = false;
    Gen3Weather extreme_ = Gen3Weather::DOWNPOUR; ///< which of the two it is
    int delay_ = 0;
};

} // namespace tavrel
