/*
 * Shows texts over the map through stage.message and the shared text box. show_map_text puts one
 * up, advance_map_text runs each frame and reads on by itself where no press is awaited, and
 * read_map_text turns pages, takes the next text from the queue or closes the box. Each callback
 * is taken out of the stage before it runs, so it may put up new texts of its own.
 */
#include "game/world/screen/map/map_messages.h"

#include <utility>

#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

void show_map_text(WorldStage& stage, const MapText& text) {
    hide_place_sign(stage); // it would come back behind the text
    MapMessage& message = stage.message;
    message.shown = true;
    message.waits = text.waits;
    message.hold_frames = text.hold_frames;
    message.keeps_box = false;
    // Whoever wants a call at the last page sets at_end after this, as each new text clears it.
    message.at_end = {};
    stage.text_box.visible = !text.text.empty();
    if (!text.text.empty()) {
        stage.text_box.take_settings(stage.services.options);
        stage.text_box.show_text(text.text, text.waits && text.arrow);
    }
}

void show_map_texts(WorldStage& stage, std::vector<std::string> texts, Then after) {
    MapMessage& message = stage.message;
    message.next.assign(std::make_move_iterator(texts.begin()),
                        std::make_move_iterator(texts.end()));
    message.after = std::move(after);
    if (message.next.empty()) {
        if (const Then then = std::exchange(message.after, {})) {
            then();
        }
        return;
    }
    const std::string first = std::move(message.next.front());
    message.next.pop_front();
    show_map_text(stage, {first});
}

void read_map_text(WorldStage& stage) {
    MapMessage& message = stage.message;
    // While the box still has something to advance, the press is spent on that.
    if (!message.shown || (stage.text_box.visible && stage.text_box.advance())) {
        return;
    }
    if (!message.next.empty()) {
        const std::string next = std::move(message.next.front());
        message.next.pop_front();
        show_map_text(stage, {next});
        return;
    }
    message.shown = false;
    stage.text_box.visible = false;
    if (const Then then = std::exchange(message.after, {})) {
        then();
    } else {
        // A follow-up takes over this refresh too: it runs only where none was given.
        refresh_party(stage);
    }
}

void advance_map_text(WorldStage& stage) {
    MapMessage& message = stage.message;
    const Gen2TextBox& box = stage.text_box;
    if (message.shown && !box.has_pages_left()) {
        if (const Then then = std::exchange(message.at_end, {})) {
            then();
        }
    }
    if (!message.shown || message.waits || (box.visible && box.has_text_left())) {
        return;
    }
    // With hold_frames at 2, two frames count down and the third reads on.
    if (message.hold_frames > 0) {
        --message.hold_frames;
        return;
    }
    read_map_text(stage);
}

} // namespace tavrel
