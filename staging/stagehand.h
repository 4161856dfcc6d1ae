#pragma once

#include <string_view>

namespace tavrel::staging {

/// A mod that brings what other mods could: somebody on the map, creatures in sight, another view.
/// Each thing appears when it is asked for.
inline constexpr std::string_view STAGEHAND = R"(
local hand = {}

function hand:register(host)
    self.host = host
end

-- Wild creatures in sight: for grass and water one each, as near to the player as can be.

local SHINY = 0x2AAA
local DIRECTIONS = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}}
local wild = {rows = {}}

local function same(a, b)
    return a[1] == b[1] and a[2] == b[2]
end

local function nearest(cells, place)
    local found, least
    for _, cell in ipairs(cells) do
        local x, y = cell[1] - place[1], cell[2] - place[2]
        local away = x * x + y * y
        if away > 0 and (not least or away < least) then
            found, least = cell, away
        end
    end
    return found
end

local function way_from(cell, cells, player)
    for _, direction in ipairs(DIRECTIONS) do
        local to = {cell[1] + direction[1], cell[2] + direction[2]}
        for _, other in ipairs(cells) do
            if same(to, other) and not same(to, player) then
                return direction
            end
        end
    end
end

function wild:place()
    self.rows = {}
    for method, cells in pairs(self.context.eligible) do
        local player = self.context.player.cell
        local cell, lives = nearest(cells, player), self.context.tables[method]
        if cell and lives and lives.slots[1] then
            local row = {id = "staged_" .. method, cell = cell, species = lives.slots[1].species,
                         level = lives.slots[1].min_level, dvs = SHINY, pulse = true}
            if self.glows then
                row.dvs, row.pulse = 0, false
                row.glow = {color = {1.0, 0.87, 0.35}, amount = 0.5}
            end
            row.step = self.walks and way_from(cell, cells, player) or nil
            table.insert(self.rows, row)
        end
    end
end

function wild:set_context(context)
    local first = not self.context
    self.context = context
    if first then self:place() end
end

function wild:advance_frame() end
function wild:encounters() return self.rows end
function wild:battle_finished() end

function hand:show_wild(glows, walks)
    wild.glows, wild.walks = glows, walks
    if wild.context then wild:place() end
    self.host:register_visible_encounters("staged", wild)
end

function hand:wild_cell()
    return wild.rows[1] and wild.rows[1].cell
end

-- A pet in front of the player, who may stroke it.

local HEART = 4
local FACED = {[0] = {0, 1}, {0, -1}, {-1, 0}, {1, 0}}
local pet = {asks = {}}

function pet:set_world(world) self.world = world end
function pet:advance_frame() end

function pet:cell()
    local player = self.world:player()
    local faced = FACED[player.facing]
    return {player.cell[1] + faced[1], player.cell[2] + faced[2]}
end

function pet:sprites()
    local cell = self:cell()
    local row = {id = "pet", icon = self.icon, facing = self.world:player().facing,
                 position_cells = cell, emote = self.stroked and HEART or nil}
    if self.progress >= 0 then
        row.span = {from = {cell[1], cell[2] + 1}, to = {cell[1], cell[2] - 1},
                    progress = self.progress, kind = "jump_step"}
    end
    return {row}
end

function pet:interact(cell)
    if same(cell, self:cell()) then
        self.stroked = true
        self.asks = {{kind = "cry", species = self.species}}
        return true
    end
end

function pet:take_requests()
    local asks = self.asks
    self.asks = {}
    return asks
end

function hand:show_pet(species, icon, progress)
    pet.world = self.host:world()
    pet.species, pet.icon, pet.progress = species, icon, progress
    self.host:register_world_actor("staged", pet)
end

-- What the pack can do for the player.

function hand:lend_moves()
    self.host:register_field_move_source("staged", {allows_field_move = function() return true end})
end

function hand:renew_repels()
    self.host:register_repel_renewal("staged", {repel_to_use = function(_, context)
        local found, least = 0, nil
        for item, steps in pairs(context.repels) do
            if (context.inventory[item] or 0) > 0 and (not least or steps < least) then
                found, least = item, steps
            end
        end
        return found
    end})
end

-- Another view of the map: the program's own picture in the evening.

function hand:offer_view()
    self.host:register_world_renderer("staged", function()
        local view = {}
        function view:set_world() end
        function view:set_time_of_day() end
        function view:refresh() end
        function view:refresh_animation() end
        function view:draw(canvas)
            local size = canvas:size()
            canvas:built_in(0, 0)
            canvas:fill(0, 0, size[1], size[2], {0.1, 0.1, 0.4, 0.4})
        end
        return view
    end, "STAGED")
end

return hand
)";

} // namespace tavrel::staging
