/*
 * Turns HP and EXP into lit pixels, and moves both bars towards new values a frame at a time. The
 * HP animation converts its two ends with bar_pixels at the start, then walks between them by the
 * pixel, and hp() derives the number from that progress. The EXP animation takes targets that are
 * pixels already and treats each as a segment, pausing between two until resume is called. Delays
 * are counted in calls, so advance_frame has to be called once a frame.
 */
#include "game/render/battle/bars.h"

#include <algorithm>
#include <cstdint>

#include "game/growth/experience.h"

namespace tavrel {

int bar_pixels(int current, int maximum, int length) {
    if (maximum <= 0 || current <= 0) {
        return 0;
    }
    if (current >= maximum) {
        return length;
    }
    // Only a byte can be divided by, as on the handheld.
    const int shift = maximum > 255 ? 2 : 0;
    // Both sides lose the same two bits, which brings a maximum of up to 1023 into a byte: 100 of
    // 300 over 48 pixels is 1200 / 75 = 16. For 1 of 300 it is 12 / 75 = 0, which is raised to 1.
    return std::max((current * length >> shift) / (maximum >> shift), 1);
}

int exp_bar_pixels(int growth_rate, int level, int exp, const Gen2Rules& rules) {
    const int next = Gen2Experience::total_exp_at(growth_rate, level + 1, rules, true);
    const int base = Gen2Experience::total_exp_at(growth_rate, level, rules, true);
    // 16 bits to divide by, 24 to divide, 8 for the answer.
    int divisor = (next - base) & 0xFFFF;
    std::int64_t owed = std::int64_t{(next - exp) & 0xFFFFFF} * EXP_BAR_PIXELS;
    // Halving both sides roughly keeps their ratio. With levels at 1000 and 1331 and 1200 earned,
    // 331 becomes 165 and 131 * 64 becomes 4192, so 25 pixels are missing and 39 lit.
    while (divisor > 255) {
        divisor >>= 1;
        owed >>= 1;
    }
    if (divisor == 0) {
        return EXP_BAR_PIXELS;
    }
    const int missing = static_cast<int>(owed / divisor) & 0xFF;
    return std::min((EXP_BAR_PIXELS - missing) & 0xFF, EXP_BAR_PIXELS);
}

Gen2HpBarAnimation::Gen2HpBarAnimation(int from, int to, int maximum, bool off_by_one)
    : from_(from),
      to_(to),
      maximum_(maximum),
      off_by_one_(off_by_one),
      pixels_(bar_pixels(from, maximum)),
      target_(bar_pixels(to, maximum)),
      walked_(from) {}

bool Gen2HpBarAnimation::advance_frame() {
    if (finished()) {
        return false;
    }
    second_frame_ = !second_frame_;
    if (second_frame_) {
        return false;
    }
    pixels_ += pixels_ < target_ ? 1 : -1;
    // Takes the HP along until they would light as many pixels as are shown. If no value on the
    // way does, the walk ends at to_.
    while (walked_ != to_) {
        walked_ += walked_ < to_ ? 1 : -1;
        if (bar_pixels(walked_, maximum_) == pixels_) {
            break;
        }
    }
    return true;
}

int Gen2HpBarAnimation::hp() const {
    if (finished()) {
        return to_;
    }
    if (maximum_ >= HP_BAR_PIXELS) {
        return walked_;
    }
    const int scaled = maximum_ * pixels_;
    // Rounding down and adding one differs from rounding up just where the division is exact: half
    // a bar of 24 HP reads 13 with the quirk and 12 without.
    const int hp = pixels_ >= HP_BAR_PIXELS ? maximum_
                   : off_by_one_            ? scaled / HP_BAR_PIXELS + 1
                                            : (scaled + HP_BAR_PIXELS - 1) / HP_BAR_PIXELS;
    return std::clamp(pixels_ <= 0 ? 0 : hp, std::min(from_, to_), std::max(from_, to_));
}

Gen2ExpBarAnimation::Gen2ExpBarAnimation(int from, std::vector<int> targets)
    : targets_(std::move(targets)), pixels_(std::clamp(from, 0, EXP_BAR_PIXELS)) {
    for (int& target : targets_) {
        target = std::clamp(target, 0, EXP_BAR_PIXELS);
    }
    start_segment();
}

void Gen2ExpBarAnimation::start_segment() {
    lead_ = 10;
    delay_ = 3;
    steps_ = frames_ = 0;
}

bool Gen2ExpBarAnimation::advance_frame() {
    segment_finished_ = false;
    if (finished() || paused_) {
        return false;
    }
    if (lead_ > 0) {
        // After resume the full bar stays in sight for the lead, and is emptied in its tenth
        // frame.
        if (--lead_ > 0 || !empties_) {
            return false;
        }
        empties_ = false;
        pixels_ = 0;
        return true;
    }
    if (++frames_ < delay_) {
        return false;
    }
    frames_ = 0;
    const int target = targets_[segment_];
    const bool moves = pixels_ != target;
    pixels_ += moves ? (pixels_ < target ? 1 : -1) : 0;
    // Two steps wait 3 frames, the next two wait 2, and from then on the bar moves in every frame.
    delay_ = ++steps_ % 2 == 0 ? std::max(delay_ - 1, 1) : delay_;
    // A target that equals the present length gets here too, without a move, so its segment still
    // ends. The last segment does not pause.
    if (pixels_ == target) {
        segment_finished_ = true;
        ++segment_;
        paused_ = !finished();
    }
    return moves;
}

void Gen2ExpBarAnimation::resume() {
    if (paused_) {
        paused_ = false;
        empties_ = true;
        start_segment();
    }
}

} // namespace tavrel
