-- Somebody on the map who follows the player and can be spoken to.

local INSECTS = {7, 12} -- menu icons, one for each generation
local HAPPY = 2 -- an emote

local moth = {x = 0, y = 0, rest = 0, asks = {}}

function moth:set_world(world)
    self.world = world
    local cell = world:player().cell
    self.x, self.y = cell[1] + 1, cell[2] - 1
end

-- Always a little behind, and never quite still.
function moth:advance_frame()
    local cell = self.world:player().cell
    self.beat = ((self.beat or 0) + 1) % 120
    local sway = math.sin(self.beat / 120 * 2 * math.pi)
    self.x = self.x + (cell[1] + 1 + sway / 4 - self.x) / 24
    self.y = self.y + (cell[2] - 1 + sway / 3 - self.y) / 24
    self.rest = math.max(self.rest - 1, 0)
end

function moth:sprites()
    if self.host:option("company") ~= "ON" then
        return {}
    end
    return {{id = "moth", icon = INSECTS[self.host:generation()],
             position_cells = {self.x, self.y},
             emote = self.rest > 0 and HAPPY or nil}}
end

function moth:interact(cell)
    local near = math.abs(cell[1] - self.x) + math.abs(cell[2] - self.y) < 1
    if near and self.host:option("company") == "ON" then
        self.asks = {{kind = "yes_no", text = "Flutter?", tag = "flutter"}}
        return true
    end
end

function moth:take_requests()
    local asks = self.asks
    self.asks = {}
    return asks
end

function moth:request_completed(answer)
    if answer.accepted then
        self.rest = 90
    end
end

function moth:register(host)
    self.host = host
    host:register_option({key = "company", label = "MOTH", values = {"OFF", "ON"}})
    host:register_world_actor("moth", self)
end

return moth
