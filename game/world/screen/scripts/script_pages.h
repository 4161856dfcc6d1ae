#pragma once

namespace tavrel {

struct RuntimeRequest;
struct WorldStage;

/// People and machines that a script asks for and that have a page or a talk of their own: the name
/// rater, the day care, lifts, mom's bank... False for all others, and where nothing can open.
bool open_script_page(WorldStage& stage, const RuntimeRequest& request);

} // namespace tavrel
