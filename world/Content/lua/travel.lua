-- The list of places to travel to.

local screen = require("screen")
local tr = require("tr")

local travel = {}

-- A place is a map, one of its nodes, and the distance in metres at which travel stops.
local places = {
  { name = "travel.elder", goal = { 1001, 30, 2 } },
  { name = "travel.meadow", goal = { 1001, 1, 1 } },
  { name = "travel.waterfall", goal = { 1001, 5, 1 } },
  { name = "travel.cave", goal = { 2001, 10, 1 } },
}

function travel.open()
  screen.open("travel_view", function(self)
    self:on_tap("close", function() self:close() end)
    for i, place in ipairs(places) do
      self:set_text("place_" .. i, tr(place.name))
      self:on_tap("place_" .. i, function()
        self:close()
        StaticModuleFunc.AddNavigationTask(place.goal, nil, 0, false)
      end)
    end
  end)
end

return travel
