#include "game/mods/host/event_channels.h"

#include "game/core/text.h"
#include "game/import/text/gen2_text.h"

namespace tavrel {

namespace {

constexpr const char* NAMES[] = {"world", "battle"};
constexpr const char* KIND_KEYS[] = {"status", "type"};

/// A changed event may tell anything, but not of another kind.
bool same_kind(const Record& a, const Record& b, const char* key) {
    return has(a, key) == has(b, key) && value_of(a, key) == value_of(b, key);
}

} // namespace

ModChannels::Listeners* ModChannels::find(const std::string& channel) {
    const auto* const name = std::ranges::find(NAMES, channel);
    return name == std::end(NAMES) ? nullptr : &channels_[name - NAMES];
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
    for (const char* const channel : NAMES) {
        unsubscribe(channel, mod);
        unregister_event_mutator(channel, mod);
    }
}

bool ModChannels::is_heard(Channel channel) const {
    const Listeners& listeners = channels_[static_cast<int>(channel)];
    return listeners.mutator || !listeners.subscribers.entries.empty();
}

Record ModChannels::publish(Channel channel, Record event) {
    const int number = static_cast<int>(channel);
    if (const ModObject mutator = channels_[number].mutator) {
        Value changed = mutator.call(NAMES[number], {event});
        if (changed.is_object() && same_kind(event, changed.get_object(), KIND_KEYS[number])) {
            event = std::move(changed.get_object());
        }
    }
    const auto subscribers = channels_[number].subscribers.entries; // they may come and go
    for (const auto& subscriber : subscribers) {
        if (channels_[number].subscribers.find(subscriber.id)) {
            subscriber.what.call(NAMES[number], {event});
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
