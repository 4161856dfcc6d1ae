/*
 * Takes the request that a script waits on and sends it to whoever can serve it, then lets the
 * script go on. complete_request() tries the party, the nutrelles and the rival's name first; for
 * the rest Readiness tells whether the cartridge has what the page needs. A request that is not
 * ready returns its reason without the script being resumed. mart_of() and elevator_of() serve
 * both that check and the screens, so the two work from the same stock and floors.
 */
#include "game/world/hosts/requests_host.h"

#include "game/data/game_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/map_data.h"
#include "game/gen2/layout/texts/service_texts.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/import/text/gen2_text.h"
#include "game/world/hosts/shop.h"
#include "game/world/script/script_result.h"

namespace tavrel {

namespace {

// One empty text is enough to fail. The reason is built from the run: "day_care" gives
// "day_care_text_unavailable".
Result texts_ready(const GameData& data, std::string_view run,
                   std::span<const std::string_view> names) {
    const bool ready = std::ranges::none_of(
        names, [&](std::string_view name) { return data.texts().text(run, name).empty(); });
    return ready ? Result() : Result::failure(std::string(run) + "_text_unavailable");
}

/// Whether what a page needs for a request is there; nothing for requests that need none of the
/// cartridge's texts or lists.
struct Readiness {
    using Answer = std::optional<Result>;
    const HostWorld& host;

    // Keeps just the Result of the opening; the stock itself is dropped here, and a screen calls
    // mart_of() again for it.
    Answer operator()(const requests::Mart& mart) const { return mart_of(host, mart); }
    Answer operator()(const requests::Elevator& elevator) const {
        return elevator_of(host, elevator);
    }
    Answer operator()(const requests::NameRater&) const {
        return texts_ready(host.data(), "name_rater", Gen2Layout::NAME_RATER_TEXT_ORDER);
    }
    Answer operator()(const requests::MoveDeleter&) const {
        return texts_ready(host.data(), "move_deleter", Gen2Layout::MOVE_DELETER_TEXT_ORDER);
    }
    Answer operator()(const requests::DayCare&) const {
        return texts_ready(host.data(), "day_care",
                           Gen2Layout::names_of_runs(Gen2Layout::DAY_CARE_TEXT_RUNS));
    }
    // A good Result instead of nullopt marks a request with a page of its own that needs nothing
    // checked. The difference matters in complete_request(), which resets the answer's Result for
    // these.
    Answer operator()(const requests::MoveTutor&) const { return Result(); }
    Answer operator()(const requests::MapRadio&) const { return Result(); }
    Answer operator()(const requests::VelldexEntry&) const { return Result(); }
    Answer operator()(const requests::Pc&) const { return Result(); }
    Answer operator()(const requests::Audio&) const { return Result(); }

    // Being a template, this is chosen only for kinds without an exact overload above. With
    // nullopt their answer reaches the script as it came in.
    Answer operator()(const auto&) const { return std::nullopt; }
};

/// Lets the script go on, whatever it makes of the answer.
PartyAnswer pass_on(const HostWorld& host, const RuntimeAnswer& answer) {
    // The outer Result stays good even if the script's own results report a failure; a caller who
    // cares has to look into `results`, as name_rival() does.
    return {{{}, host.resume(answer, host.save)}};
}

PartyAnswer name_rival(const HostWorld& host, const requests::RivalName& request,
                       RuntimeAnswer answer) {
    if (!answer.name) {
        answer.name = request.default_name;
    }
    PartyAnswer done = pass_on(host, answer);
    // No result at all counts as a failure too. Just the first one is looked at, and the results
    // are kept beside the failure.
    if (done.results.empty() || !done.results.front().ok()) {
        static_cast<Result&>(done) = Result::failure("rival_name_request_failed");
    }
    return done;
}

} // namespace

PartyAnswer complete_request(const HostWorld& host, RuntimeAnswer answer, const GiftAnswer& gift) {
    if (!host.request) {
        return {{Result::failure("runtime_request_not_pending")}};
    }
    const RuntimeRequest request = *host.request; // the script drops its own when it goes on
    // These are answered from `gift`; `answer` plays no part in them.
    if (is_party_request(request)) {
        return complete_party_request(host, gift);
    }
    if (request.as<requests::NutrelleSelection>()) {
        // A missing item becomes 0, with which hand_over_nutrelles() resumes the script and takes
        // nothing.
        return {hand_over_nutrelles(host, answer.item.value_or(0), answer.quantity.value_or(0))};
    }
    if (const auto* rival = request.as<requests::RivalName>()) {
        return name_rival(host, *rival, std::move(answer));
    }
    if (const auto ready = request.values.visit(Readiness{host})) {
        // Asked before the general check, so that a closed shop lets the script go on with 0
        // instead of leaving it waiting.
        if (ready->reason == Gen2WorldMart::CLOSED_TODAY) {
            return pass_on(host, RuntimeAnswer::of(0)); // as whoever leaves without buying
        }
        if (!*ready) {
            return {{*ready}};
        }
        static_cast<Result&>(answer) = {}; // a page that was left counts as served
    }
    return pass_on(host, answer);
}

Gen2WorldMart::Opening mart_of(const HostWorld& host, const requests::Mart& request) {
    // Keeps the low byte of the address as the mart's number: 0x4105 gives 0x05.
    constexpr int NUMBER = 0xFF;
    std::vector<MartItem> stock;
    // A request without items gives an empty stock, and an item without an entry in `prices` goes
    // in with no price of its own.
    for (const int item : request.items.value_or(std::vector<int>())) {
        const auto price = request.prices.find(item);
        stock.push_back(
            {item, price == request.prices.end() ? std::nullopt : std::optional(price->second)});
    }
    return Gen2WorldMart::resolve_mart(host.data(), host.state(), request.dialog,
                                       request.address & NUMBER, std::move(stock));
}

ElevatorPanel elevator_of(const HostWorld& host, const requests::Elevator& request) {
    const ElevatorFloors decoded = Gen2WorldScript::decode_elevator_floors(
        host.data().maps().world_script_at(request.bank, request.address));
    // The Result comes from the decoding, so a script that cannot be decoded makes the panel a
    // failure as well.
    ElevatorPanel panel{decoded, decoded.floors};
    const auto here = std::ranges::find_if(panel.floors, [&](const ElevatorFloor& floor) {
        return MapId{floor.map_group, floor.map_number} == host.entered_from;
    });
    // The index of the first floor whose map is the one the player came from: a match on the third
    // floor gives 2.
    panel.current = here == panel.floors.end() ? -1 : static_cast<int>(here - panel.floors.begin());
    return panel;
}

std::string caller_of(const GameData& data, const requests::PhoneCall& call) {
    // Mostly a plain string, unlike what scripts say.
    const ByteView codes = data.maps().world_text(call.bank, call.address);
    const DecodedText text = data.maps().world_text_string(call.bank, call.address);
    // If the plain reading fails, the same bytes are decoded over their whole length with the
    // cartridge's words.
    return text.ok ? text.text : Gen2Text::decode(codes, 0, codes.size(), data.words());
}

} // namespace tavrel
