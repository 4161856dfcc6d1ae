-- How dark an hour is, and the light that the player carries.

local light = {}

local NIGHT = {0.04, 0.05, 0.22}
local RINGS = 4

-- From 0 by day to 1 at night, over two hours each way.
function light.darkness(hour)
    if hour >= 19 or hour < 4 then
        return 1
    elseif hour >= 17 then
        return (hour - 17) / 2
    elseif hour < 6 then
        return (6 - hour) / 2
    end
    return 0
end

-- Rows of four pixels, each darker the further it lies from the middle.
function light.draw(canvas, strength)
    local size = canvas:size()
    local width, height = size[1], size[2]
    local middle_x, middle_y = width // 2 - 8, height // 2
    local function shade(x, y, w, h, part)
        if w > 0 and h > 0 then
            canvas:fill(x, y, w, h, {NIGHT[1], NIGHT[2], NIGHT[3], strength * part})
        end
    end
    for y = 0, height - 1, 4 do
        for ring = 1, RINGS do
            local radius = 16 + 14 * ring
            local inside = radius * radius - (y + 2 - middle_y) ^ 2
            local half = inside > 0 and math.floor(math.sqrt(inside) / 4) * 4 or 0
            shade(0, y, middle_x - half, 4, 0.35)
            shade(middle_x + half, y, width - middle_x - half, 4, 0.35)
        end
    end
end

return light
