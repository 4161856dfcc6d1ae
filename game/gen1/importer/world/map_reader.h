#pragma once

#include <vector>

#include "game/gen1/importer/world/map_draft.h"
#include "game/gen1/importer/world/tileset_reader.h"

/// Maps as the dump holds them, one by one and then together: what one map's scripts write can
/// decide what happens on another.
namespace tavrel::Gen1Import {

using Gen1Layout::LayoutProfile;

struct MapRead : Result {
    MapDraft map;
};
MapRead read_map(ScriptTranslator& translator, const std::vector<Tileset>& tilesets, int number);

/// Adds the states that other maps' scripts set, once all maps are read.
void reach_states_set_elsewhere(ScriptTranslator& translator, std::vector<MapDraft>& maps);

/// The map as the cache keeps it. `script_end` is where its code ends.
Record finish_map(ScriptTranslator& translator, MapDraft map, int script_end);

/// Where the code of each map ends: at the next one's, or with the bank. By number; those without a
/// map have 0.
std::vector<int> script_ends(const RomFile& rom, const LayoutProfile& layout);

// map_events.cpp: warps, signs, objects and the border
Result read_events(const RomFile& rom, const LayoutProfile& layout, int offset, int blocks,
                   MapDraft& map);
void read_hidden_events(ScriptTranslator& translator, MapDraft& map);

// map_scripts.cpp
TextRow read_text(ScriptTranslator& translator, const MapDraft& map, int address, int number);
/// Texts from the one behind those that are there up to this number.
void read_texts(ScriptTranslator& translator, const MapDraft& map, int table, int last,
                TextRows& texts);
/// Translates the map's script and its states, and finds out which of them are reached.
void read_scripts(ScriptTranslator& translator, MapDraft& map);
/// Adds states to those that are reached, with whatever they lead to and the texts that they say.
void reach_states(ScriptTranslator& translator, MapDraft& map, std::vector<int> values);

// map_extras.cpp
Record alternate_texts(const MapDraft& map);
Record movement_scripts(const RomFile& rom, const LayoutProfile& layout, int map);
List card_key_doors(MapDraft& map); ///< takes their marks out of the map's callbacks
List dungeon_holes(const RomFile& rom, const LayoutProfile& layout, const MapDraft& map,
                   int script_end);

} // namespace tavrel::Gen1Import
