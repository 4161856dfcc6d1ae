#pragma once

#include <string_view>

#include "game/core/one_of.h"
#include "game/core/record.h"
#include "game/data/records/map_place.h"
#include "game/world/script/events/battle_events.h"
#include "game/world/script/events/map_events.h"
#include "game/world/script/events/map_replies.h"
#include "game/world/script/events/object_events.h"
#include "game/world/script/events/screen_events.h"
#include "game/world/script/events/value_events.h"

namespace tavrel {

/// Something that a script did or wants to be done, told once and in order. The overworld carries
/// out what concerns the map, the screen the rest; a mod may change it before.
struct ScriptEvent {
    using What = OneOf<
        // objects
        events::PlayerMovement, events::ObjectMovement, events::PlayerFacing,
        events::PlayerFaceObject, events::ObjectFacing, events::ObjectFacePlayer,
        events::ObjectFaceObject, events::ObjectPosition, events::ObjectWritePosition,
        events::ObjectVisibility, events::ObjectEventFlag, events::ObjectDeleted,
        events::ObjectEmote, events::EmoteLoaded, events::ObjectFollow, events::ObjectStopFollow,
        events::VariableSpriteChanged,
        // the map
        events::MapBlockChanged, events::MapBlocks, events::MapReload, events::MapRefresh,
        events::WarpCheckRequested, events::MapEntryMethod, events::WarpRequested,
        events::BackupWarpChanged, events::BlackoutDestinationChanged, events::WarpToSpawnPoint,
        events::CommandQueueWritten, events::CommandQueueDeleted, events::WildEncountersChanged,
        events::AutoInput, events::RivalNameChanged, events::FieldMoveConfirmed,
        events::BugContestStarted, events::BugContestantsSelected, events::ContestMonsDroppedOff,
        events::ContestMonsReturned, events::BugContestJudged,
        // the overworld's replies
        events::WarpCheck, events::Warped, events::MapReloaded, events::MapRefreshed,
        events::MapChangeFailed, events::ObjectChangeFailed, events::ObjectPositionWritten,
        events::VariableSpriteChangeFailed, events::MovementBlocked, events::MovementFailed,
        events::MovementCommand, events::ScreenShake, events::TreeShake, events::RockSmashEffect,
        // values
        events::ItemChanged, events::ItemChangeRejected, events::MoneyChanged, events::CoinsChanged,
        events::ScriptMemoryChanged, events::SwarmChanged, events::PhoneContactChanged,
        events::PhoneNumberResult, events::PhoneCallStarted, events::PhoneHangup,
        events::SpecialPhoneCallChanged, events::PhoneSpecial, events::TextBufferChanged,
        events::TextValueRequested, events::MenuLoaded, events::TextClosed, events::StateChanged,
        events::WorldClockChanged, events::DstChanged, events::RoamingMonsInitialized,
        // battles and the party
        events::BattleSetupChanged, events::BattleMapReload, events::TrainerFlagAction,
        events::TrainerTalkAfter, events::TrainerApproachCompleted, events::CatchTutorialCompleted,
        events::BattleCompleted, events::BattleCaptured, events::BattleLost, events::Blackout,
        events::PartyMailGiven, events::PartyMemberRemoved, events::PartyHappinessChanged,
        events::RequestCompleted,
        // the screen
        events::Presentation, events::MirelkPicture, events::MirelkPictureClosed,
        events::MoneyWindowOpened, events::HallOfFame, events::Credits, events::SoftReset,
        events::BattleTowerOpponent, events::MapMusicRestartDisabled, events::MusicFadeout,
        events::ScriptTiming, events::DecorationsApplied>;

    What what;
    MapId map; ///< of the script; the overworld applies events to no other map

    /// The event if it is of that kind, else null.
    template <typename T>
    const T* as() const {
        return what.as<T>();
    }

    std::string_view type() const; ///< "object_emote"
    Record to_record() const;      ///< "type", the map and the event's own fields

    /// An event that a mod may have changed. Nothing for a type that nobody knows.
    static std::optional<ScriptEvent> from_record(const Record& record);
};

} // namespace tavrel
