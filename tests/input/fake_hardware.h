/*
 * Answers each hardware question from plain fields that a test may change between calls, so no
 * real device is needed.
 */
#pragma once

#include <map>

#include "game/input/input_hardware.h"

namespace tavrel {

/// The devices that a test says are there: none at first.
struct FakeHardware : InputHardware {
    std::string key_label(int key) const override {
        // A key without an entry gives an empty string; find also leaves the map as it was, which
        // this const method requires.
        const auto label = labels.find(key);
        return label == labels.end() ? std::string() : label->second;
    }
    std::vector<std::string> pad_names() const override { return pads; }
    bool pads_have_makers_letters() const override { return makers_letters; }
    bool has_touchscreen() const override { return touchscreen; }
    bool is_handheld() const override { return handheld; }

    std::map<int, std::string> labels;
    std::vector<std::string> pads;
    bool touchscreen = false, handheld = false, makers_letters = false;
};

} // namespace tavrel
