#pragma once

#include <string>

namespace tavrel {

/// A phone call, as its script and the screen know it.
struct PhoneCall {
    int contact_id = -1;
    int caller_id = -1;
    std::string role; ///< "incoming", "caller", "special" or "outgoing"
    int special_call_id = 0;
    bool same_map = false, out_of_area = false;

    static void fields(auto& self, auto&& field) {
        field("contact_id", self.contact_id), field("caller_id", self.caller_id);
        field("role", self.role), field("special_call_id", self.special_call_id);
        field("same_map", self.same_map), field("out_of_area", self.out_of_area);
    }
};

} // namespace tavrel
