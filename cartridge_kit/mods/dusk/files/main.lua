-- A view that darkens the program's own picture little by little, with a light around the player.

local light = require("light")

local function map_view(host)
    local view = {}

    function view:set_world(world) self.world = world end
    function view:set_time_of_day() end
    function view:refresh() end
    function view:refresh_animation() end

    function view:draw(canvas)
        canvas:built_in(0, 0)
        local time = self.world and self.world:alive() and self.world:time()
        local darkness = time and light.darkness(time.hour + time.minute / 60) or 0
        if darkness > 0 then
            local strength = darkness * host:option("strength") / 10
            light.draw(canvas, strength)
        end
    end

    return view
end

local dusk = {}

function dusk:register(host)
    host:register_option({key = "strength", label = "DARKNESS", kind = "number",
                          minimum = 1, maximum = 10, default = 6})
    host:register_world_renderer("dusk", function() return map_view(host) end, "DUSK")
end

return dusk
