#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "game/core/one_of.h"
#include "game/world/script/requests.h"
#include "game/world/script/runtime_answer.h"
#include "game/world/script/script_request.h"

namespace tavrel {

/// A script's question to the rest of the game, with what it needs to know.
struct RuntimeRequest {
    using Values =
        OneOf<requests::Battle, requests::CatchTutorial, requests::TrainerApproach, requests::Audio,
              requests::Gift, requests::ContestMon, requests::SerpeltMoveset, requests::Trade,
              requests::PartyHeal, requests::DayCare, requests::PartySelection, requests::Mart,
              requests::Elevator, requests::PhoneCall, requests::SpecialPhoneCall, requests::Pc,
              requests::TownMap, requests::NutrelleSelection, requests::MomBankDial,
              requests::FarellePrize, requests::Vending, requests::Prize, requests::ScriptMenu,
              requests::ScriptList, requests::Nickname, requests::DayCareMon, requests::Printer,
              requests::SlotMachine, requests::CardFlip, requests::Surfing, requests::Swarm,
              requests::RivalName, requests::NameRater, requests::MoveDeleter, requests::MoveTutor,
              requests::GlyvanePuzzle, requests::GlyvanePrinter, requests::MapRadio,
              requests::VelldexEntry, requests::Diploma, requests::PartyPrint, requests::QuickSave,
              requests::HallOfFame, requests::MagnetTrain, requests::LinkRecord,
              requests::LinkRoom>;

    Values values;
    int special = 0; ///< the routine that asks, 0 for a command

    /// What started the script: the object that talks, the bank, the map.
    std::shared_ptr<const ScriptRequest> source;

    /// The values if the request is of that kind, else null.
    template <typename T>
    const T* as() const {
        return values.as<T>();
    }

    std::string_view kind() const; ///< "mart_requested"
    Record values_record() const;
};

/// One row for each kind of request, in the order of RuntimeRequest::Values.
struct RequestForm {
    std::string_view kind;
    std::string_view reads;   ///< the fields of the answer that the script reads
    std::string_view failure; ///< its reason when the answer fails without one; empty: no answer

    /// The answer of a player who wins, keeps what is there and wants nothing.
    RuntimeAnswer (*usual)(const RuntimeRequest&);

    /// Whoever answers has changed the save by then.
    bool changes_save = false;
};
std::span<const RequestForm> request_forms();

inline const RequestForm& form_of(const RuntimeRequest& request) {
    return request_forms()[request.values.index()];
}

} // namespace tavrel
