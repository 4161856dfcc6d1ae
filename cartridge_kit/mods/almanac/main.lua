-- A page in the START menu: the hour, the party and what was achieved so far.

local DAYS = {[0] = "SUNDAY", "MONDAY", "TUESDAY", "WEDNESDAY", "THURSDAY", "FRIDAY", "SATURDAY"}
local TIMES = {[0] = "Morning", "Day", "Night"}

local almanac = {}

local function of_today(world)
    local time = world:time()
    return {
        label = string.format("%s %d:%02d", DAYS[time.day] or "", time.hour, time.minute),
        detail = TIMES[time.time_of_day],
        icon = {badge = 0},
    }
end

local function of_progress(progress)
    return {
        label = progress.badge_count .. (progress.badge_count == 1 and " BADGE" or " BADGES"),
        detail = progress.caught_count .. " of " .. progress.seen_count .. " caught",
        icon = {badge = 1},
    }
end

function almanac:rows()
    local world = self.host:world()
    if not world then
        return {}
    end
    local rows = {of_today(world), of_progress(world:progress())}
    for _, member in ipairs(world:party()) do
        local species = self.host:data():species(member.species)
        rows[#rows + 1] = {
            label = member.is_egg and "EGG" or species.name,
            detail = not member.is_egg and "Level " .. member.level or nil,
            icon = {species = member.species},
            locked = member.is_egg,
        }
    end
    return rows
end

function almanac:register(host)
    self.host = host
    self.title = "ALMANAC"
    host:register_page("almanac", self)
    host:register_menu_entry("start_menu", "almanac", {label = "ALMANAC", action = "OPEN_MOD_PAGE"})
end

return almanac
