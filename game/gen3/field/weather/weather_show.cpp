/*
 * Finds a sheet by its name, and treats having no graphics at all like a name that is missing.
 */
#include "game/gen3/field/weather/weather_show.h"

namespace tavrel {

ByteView Gen3WeatherStage::sheet(std::string_view name) const {
    if (!graphics) {
        return {};
    }
    const auto found = graphics->sheets.find(name);
    return found != graphics->sheets.end() ? found->second : ByteView();
}

} // namespace tavrel
