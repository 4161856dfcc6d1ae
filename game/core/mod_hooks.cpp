#include "game/core/mod_hooks.h"

namespace tavrel {

ModRefusal::ModRefusal(const Record& refusal)
    : mod(text_of(refusal, "directory", text_of(refusal, "id", "?"))),
      reason(text_of(refusal, "reason", "unknown")),
      detail(text_of(refusal, "detail")) {}

} // namespace tavrel
