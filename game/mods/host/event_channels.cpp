#include "game/mods/host/event_channels.h"

#include "game/core/text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

/// What mods call a channel, and the key by which its events are told apart.
struct ChannelRow {
    ModEvents::Channel channel;
    const char* name;
    const char* kind_key;
};
constexpr ChannelRow CHANNELS[] = {{ModEvents::Channel::WORLD, "world", "status"},
                                   {ModEvents::Channel::BATTLE, "battle", "type"}};

/// A changed event may tell anything, but not of another kind.
bool same_kind(const Record& a, const Record& b, const char* key) {
    return has(a, key) == has(b, key) && value_of(a, key) == value_of(b, key);
}

} // namespace

ModChannels::Listeners* ModChannels::find(const std::string& channel) {
    const auto* const row = std::ranges::find(CHANNELS, channel, &ChannelRow::name);
    return row == std::end(CHANNELS) ? nullptr : &channels_[row->channel];
}

Result ModChannels::subscribe(const std::string& channel, const std::string& mod,
                              const ModObject& handler) {
    Listeners* const listeners = find(channel);
    if (!listeners) {
        return Result::failure("unknown_channel", channel);
    }
    if (!handler.is_function()) {
        return Result::failure("invalid_subscriber_handler", mod);
    }
    if (listeners->subscribers.find(mod)) {
        return Result::failure("duplicate_subscriber", mod);
    }
    listeners->subscribers.add(mod, mod, handler);
    return {};
}

void ModChannels::unsubscribe(const std::string& channel, const std::string& mod) {
    if (Listeners* const listeners = find(channel)) {
        listeners->subscribers.drop_mod(mod);
    }
}

Result ModChannels::register_event_mutator(const std::string& channel, const std::string& mod,
                                           const ModObject& handler) {
    Listeners* const listeners = find(channel);
    if (!listeners) {
        return Result::failure("unknown_channel", channel);
    }
    if (!handler.is_function()) {
        return Result::failure("invalid_event_mutator_handler", mod);
    }
    if (listeners->mutator) {
        return Result::failure("duplicate_event_mutator",
                               channel + ": " + listeners->mutator_mod + " and " + mod);
    }
    listeners->mutator_mod = mod;
    listeners->mutator = handler;
    return {};
}

void ModChannels::unregister_event_mutator(const std::string& channel, const std::string& mod) {
    Listeners* const listeners = find(channel);
    if (listeners && listeners->mutator_mod == mod) {
        listeners->mutator = {};
        listeners->mutator_mod.clear();
    }
}

void ModChannels::drop_mod(const std::string& mod) {
    for (const ChannelRow& row : CHANNELS) {
        unsubscribe(row.name, mod);
        unregister_event_mutator(row.name, mod);
    }
}

bool ModChannels::is_heard(Channel channel) const {
    const auto found = channels_.find(channel);
    return found != channels_.end() &&
           (found->second.mutator || !found->second.subscribers.entries.empty());
}

Record ModChannels::publish(Channel channel, Record event) {
    const auto* const row = std::ranges::find(CHANNELS, channel, &ChannelRow::channel);
    if (row == std::end(CHANNELS)) {
        return event; // mods have no name for it
    }
    const Listeners& listeners = channels_[channel];
    if (const ModObject mutator = listeners.mutator) {
        Value changed = mutator.call(row->name, {event});
        if (changed.is_object() && same_kind(event, changed.get_object(), row->kind_key)) {
            event = std::move(changed.get_object());
        }
    }
    const auto subscribers = listeners.subscribers.entries; // they may come and go
    for (const auto& subscriber : subscribers) {
        if (listeners.subscribers.find(subscriber.id)) {
            subscriber.what.call(row->name, {event});
        }
    }
    return event;
}

Result ModChannels::request_battle_message(const std::string& mod, const std::string& text) {
    const std::string line = trimmed(text);
    if (line.empty()) {
        return Result::failure("empty_battle_message", mod);
    }
    if (!messages_open_) {
        return Result::failure("no_battle_showing_messages", mod);
    }
    if (line.find('\n') != std::string::npos ||
        Gen2Text::encoded_length(line) > MAX_MESSAGE_CELLS) {
        return desk_.refuse(mod, Result::failure("battle_message_too_long", mod + ": " + line));
    }
    if (messages_.size() >= MAX_MESSAGES) {
        return Result::failure("request_queue_full", mod);
    }
    messages_.push_back(line);
    return {};
}

void ModChannels::set_battle_messages_open(bool open) {
    messages_open_ = open;
    messages_.clear();
}

std::string ModChannels::take_battle_message() {
    if (messages_.empty()) {
        return {};
    }
    const std::string line = std::move(messages_.front());
    messages_.pop_front();
    return line;
}

} // namespace tavrel
