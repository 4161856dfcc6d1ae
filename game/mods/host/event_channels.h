#pragma once

#include <deque>
#include <map>
#include <optional>

#include "game/core/mods/mod_events.h"
#include "game/mods/host/mod_desk.h"
#include "game/mods/lua/mod_object.h"

namespace tavrel {

/// Who listens to the running game, who may change what is told, and what mods have to say in a
/// battle.
class ModChannels : public ModEvents {
public:
    static constexpr int MAX_MESSAGE_CELLS = 18;
    static constexpr int MAX_MESSAGES = 100; ///< that wait

    explicit ModChannels(ModDesk& desk) : desk_(desk) {}

    Result subscribe(const std::string& channel, const std::string& mod, const ModObject& handler);
    void unsubscribe(const std::string& channel, const std::string& mod);

    /// One mod at most may change what a channel tells.
    Result register_event_mutator(const std::string& channel, const std::string& mod,
                                  const ModObject& handler);
    void unregister_event_mutator(const std::string& channel, const std::string& mod);

    Result request_battle_message(const std::string& mod, const std::string& text);
    void drop_mod(const std::string& mod);

    bool is_heard(Channel channel) const override;
    Record publish(Channel channel, Record event) override;
    void set_battle_messages_open(bool open) override;
    std::string take_battle_message() override;

private:
    struct Listeners {
        ModRegistry<ModObject> subscribers; ///< by their mod
        std::string mutator_mod;
        ModObject mutator;
    };
    Listeners* find(const std::string& channel); ///< null if there is no such channel

    ModDesk& desk_;
    std::map<Channel, Listeners> channels_;
    bool messages_open_ = false;
    std::deque<std::string> messages_;
};

} // namespace tavrel
