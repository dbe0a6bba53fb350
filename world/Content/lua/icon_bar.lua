-- The menu icons down the right edge of the main screen, and the list of places to travel to.

local tr = require("tr")

local icon_bar = {}

-- A place is a map, one of its nodes, and the distance in metres at which travel stops.
local places = {
  { name = "travel.elder", goal = { 1001, 30, 2 } },
  { name = "travel.meadow", goal = { 1001, 1, 1 } },
  { name = "travel.waterfall", goal = { 1001, 5, 1 } },
  { name = "travel.cave", goal = { 2001, 10, 1 } },
}

local function setup_travel(self)
  local is_open
  local function set_open(open)
    is_open = open
    for i = 1, #places do self:set_visible("place_" .. i, open) end
  end
  self:on_tap("travel", function() set_open(not is_open) end)
  for i, place in ipairs(places) do
    self:set_text("place_" .. i, tr(place.name))
    self:on_tap("place_" .. i, function()
      set_open(false)
      StaticModuleFunc.AddNavigationTask(place.goal, nil, 0, false)
    end)
  end
  set_open(false)
end

function icon_bar.setup(self)
  for _, name in ipairs({ "bag", "ranking", "chat", "settings" }) do
    self:on_tap(name, function() require(name).open() end)
  end
  setup_travel(self)
end

return icon_bar
