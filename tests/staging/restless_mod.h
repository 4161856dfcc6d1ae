#pragma once

#include <string_view>

namespace tavrel {

/// A mod that registers everything and answers anything. Before it stand `SEED`, `METHODS` (what
/// can be called, by the kind of thing) and how often in a thousand calls it does its worst:
/// `LOOPS`, `FILLS` memory, `CALLS` the program back, answers endless `LISTS`.
inline constexpr std::string_view RESTLESS_MOD = R"(
local NAMES = {
    "", "restless", "gen2", "staged", "species", "move", "item", "trainer", "type", "world",
    "battle", "start_menu", "pack_pocket", "mart", "grass", "surf", "player", "enemy", "won", "cry",
    "text", "yes_no", "step", "catch_demo", "mirelk_gift", "OPEN_PC", "OPEN_MOD_PAGE", "number",
    "button", "ladder", "progress_changed", "option_changed", "damagecalc", "\xFF\xFE", "a\nb",
    ("long "):rep(300),
}
local FIELDS = {
    "id", "key", "kind", "label", "labels", "values", "default", "minimum", "maximum", "title",
    "line", "text", "tag", "icon", "sprite", "species", "level", "dvs", "hp", "status", "item",
    "items", "price", "pocket", "page", "action", "cell", "position_cells", "at", "tile", "field",
    "facing", "frame", "emote", "solid", "colors", "span", "from", "to", "progress", "direction",
    "step", "glow", "pulse", "outcome", "seen", "name", "slots", "rates", "rate", "moves", "pp",
    "power", "base_stats", "types", "palette", "front", "back", "pic", "growth_rate", "detail",
    "locked", "divider", "type", "code", "badge",
}
local NUMBERS = {0, 1, 2, 3, 7, 25, 100, 255, 256, 300, -1, 0.5, 65536, 1 << 31, math.mininteger,
                 math.maxinteger, 1e300, 1 / 0, 0 / 0}

math.randomseed(SEED)
local things, act = {}, nil

local function one_of(list) return list[math.random(#list)] end

local function any(depth)
    local kind = math.random(depth < 4 and 9 or 5)
    if kind == 1 then return nil end
    if kind == 2 then return math.random(2) == 1 end
    if kind == 3 then return one_of(NUMBERS) end
    if kind == 4 then return math.random(0, 30) end
    if kind == 5 then return one_of(NAMES) end
    if kind == 6 then return act end
    if kind == 7 and #things > 0 then return one_of(things) end
    local made = {}
    for place = 1, math.random(0, 6) do
        made[kind == 8 and place or one_of(FIELDS)] = any(depth + 1)
    end
    return made
end

local function call_back()
    local thing = one_of(things)
    local method = one_of(METHODS[tostring(thing):match("^%a+")])
    local _, made = pcall(thing[method], thing, any(0), any(0), any(0), any(0))
    if type(made) == "userdata" then things[#things % 8 + 1] = made end
end

local endless = {}
for place = 1, LISTS > 0 and 30000 or 0 do
    endless[place] = {id = "id" .. place, icon = 1 + place % 9, position_cells = {place % 20, 9},
                      label = "LABEL " .. place, text = "TEXT", at = {place % 20, 3}, solid = true}
end

act = function(...)
    for _, value in ipairs({...}) do
        if type(value) == "userdata" then things[#things % 8 + 1] = value end
    end
    local mood = math.random(1000)
    if mood <= LOOPS then
        while true do pcall(call_back) end
    elseif mood <= LOOPS + FILLS then
        local kept = {}
        while true do kept[#kept + 1] = ("x"):rep(100000) .. #kept end
    elseif mood <= LOOPS + FILLS + CALLS then
        call_back()
    elseif mood <= LOOPS + FILLS + CALLS + LISTS then
        return endless
    elseif mood > 980 then
        error(any(0))
    end
    return any(0)
end

-- Whatever it is asked for, it has; now and then it has not.
local function object(draws)
    return setmetatable({}, {__index = function(_, name)
        return (name ~= "draw" or draws) and math.random(200) > 1 and act or nil
    end})
end

local restless = {}
function restless:register(host)
    things[1] = host
    for _, kind in ipairs({"ladder", "number", "button"}) do
        host:register_option({key = kind, label = kind, kind = kind, values = {1, "two"},
                              maximum = 9})
    end
    host:register_menu_entry("start_menu", "restless", {label = "REST", handler = act, visible = act})
    host:register_menu_entry("mart", "restless", {label = "REST", item = 5, available = act})
    host:register_menu_entry("pack_pocket", "restless", {label = "REST", pocket = 5})
    for _, channel in ipairs({"world", "battle"}) do
        host:subscribe(channel, act)
        host:register_event_mutator(channel, act)
    end
    for _, event in ipairs({"option_changed", "action_changed", "view_changed",
                            "progress_changed"}) do
        host:listen(event, act)
    end
    host:register_world_renderer("restless", function() return object(true) end)
    host:register_battle_renderer("restless", function() return object(true) end)
    host:register_effect_command("restless", act)
    for _, method in ipairs(METHODS.host) do
        if method:find("^register_") then
            pcall(host[method], host, "restless", object(false))
            pcall(host[method], host, object(false))
        end
    end
    host:select_view("restless")
end
return restless
)";

} // namespace tavrel
