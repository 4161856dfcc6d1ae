#pragma once

namespace tavrel {

/// The number that the third generation gives to a type of our country's files.
int wide_type(int type);

} // namespace tavrel
