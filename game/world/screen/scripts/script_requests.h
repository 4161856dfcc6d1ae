#pragma once

namespace tavrel {

struct PartyAnswer;
struct RuntimeRequest;
struct WorldStage;

/// Answers the request that the running script waits with: at once, by a screen that opens, or once
/// a sound or a scene has ended. True if the script has gone on and its results were shown.
bool answer_request(WorldStage& stage);

/// Goes on with what the script has done since its request was carried out. If that could not be,
/// the script hears of it: else it would ask for ever.
void show_answer(WorldStage& stage, const PartyAnswer& answer);

/// Opens the screen on which a request is answered, whether or not a script waits with it. False if
/// there is none.
bool open_page_for(WorldStage& stage, const RuntimeRequest& request);

} // namespace tavrel
