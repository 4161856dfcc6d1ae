/*
 * Derives the whole ringing sequence, and the hang-up after a call, from a count of frames. Phase,
 * ring number and box text are worked out from that count on demand, so they cannot drift apart.
 */
#include "game/world/phone/phone_ring.h"

#include "game/data/world/facility_data.h"

namespace tavrel {

namespace {

constexpr Cell PHONE_AT{1, 1}, NAME_AT{3, 1};
// In the order of the Phase enum, whose value is the index.
constexpr std::string_view PHASE_NAMES[] = {"pre_ring", "ringing", "caller_name", "caller_box"};

} // namespace

bool Gen2WorldPhoneRing::opens_ring() const {
    const int next = elapsed_ + 1 - lead_;
    // Looks one frame ahead: with a lead of 5 it is true at 4 and 64. Without a lead nothing comes
    // before frame 0, so that frame is its own case.
    return (lead_ == 0 && elapsed_ == 0) ||
           (next >= 0 && next < TOTAL_FRAMES && next % RING_FRAMES == 0);
}

Gen2WorldPhoneRing::Phase Gen2WorldPhoneRing::phase() const {
    constexpr Phase PHASES[] = {Phase::RINGING, Phase::CALLER_NAME, Phase::CALLER_BOX};
    // The finished test must come before the table, where frame 120 would wrap round to RINGING.
    return elapsed_ < lead_ ? Phase::PRE_RING
           : is_finished()  ? Phase::CALLER_NAME
                            : PHASES[(elapsed_ - lead_) % RING_FRAMES / WAIT_FRAMES];
}

int Gen2WorldPhoneRing::ring() const {
    // The limit keeps the finished state at ring 2, where the division gives 3.
    return elapsed_ < lead_ ? 0 : std::min((elapsed_ - lead_) / RING_FRAMES + 1, RING_COUNT);
}

std::vector<Gen2WorldPhone::NameRow> Gen2WorldPhoneRing::caller_box_text(
    const GameData& data, const PhoneContact& contact) const {
    if (phase() != Phase::CALLER_NAME) {
        return {};
    }
    std::vector<Gen2WorldPhone::NameRow> rows = Gen2WorldPhone::caller_name_rows(data, contact);
    for (auto& row : rows) {
        row.offset += NAME_AT;
    }
    // Added after the shift, so the sign stays at its own cell.
    rows.insert(rows.begin(), {PHONE_AT, "☎"});
    return rows;
}

Record Gen2WorldPhoneRing::to_record() const {
    return {{"ring", ring()},
            {"rings", RING_COUNT},
            {"phase", PHASE_NAMES[static_cast<int>(phase())]},
            {"elapsed_frames", elapsed_},
            {"total_frames", total_frames()},
            {"finished", is_finished()}};
}

PhoneHangUp::Phase PhoneHangUp::phase_at(int elapsed) {
    // Frames 0 to 19 are the click; then ellipse and clear alternate every 20 frames, and from 120
    // on it stays clear.
    const int wait = std::clamp(elapsed / Gen2WorldPhoneRing::WAIT_FRAMES, 0, 6);
    return wait == 0 ? Phase::CLICK : wait % 2 == 1 ? Phase::ELLIPSE : Phase::CLEAR;
}

std::string PhoneHangUp::line(const PhoneInfo& phone, Phase phase) {
    return phase == Phase::CLICK     ? phone.hang_up_click
           : phase == Phase::ELLIPSE ? phone.hang_up_ellipse
                                     : "";
}

} // namespace tavrel
