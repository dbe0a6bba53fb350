-- The big map: a tap starts a travel, and the map shows the route until the player has arrived.

local tr = require("core/tr")
local small_map = require("home/small_map")
local screen = require("ui/screen")

local big_map = {}

local big_map_kind, oversize = 4, 3

-- By map: half the height of the view in metres, and the nodes that are labelled.
local charts = {
  [1001] = {
    size = 45,
    places = {
      { 30, "place.village" }, { 5, "place.waterfall" }, { 2, "map.meadow" }, { 3, "map.wood" }, { 20, "map.cave" },
      { 6, "place.bandit" }, { 22, "map.summit" },
    },
  },
  [2001] = { size = 28, places = { { 20, "map.valley" } } },
}
local plain_chart = { size = 17, places = {} }

local label_count = 7

-- Labels are this far below their nodes, as a fraction of the view.
local label_drop = 0.045

-- Paths are narrow, so a tap that misses is retried on circles with these radii around it.
local tap_radii = { 0, 0.02, 0.04, 0.06 }

local view

local function travel(x, y)
  StaticModuleFunc.CancelJumpTask()
  for _, radius in ipairs(tap_radii) do
    for step = 1, radius > 0 and 8 or 1 do
      local angle = step * math.pi / 4
      StaticModuleFunc.NavToBigMapPos({ x + radius * math.cos(angle), y + radius * math.sin(angle) }, nil)
      if StaticModuleFunc.IsNav() then return true end
    end
  end
  return false
end

local function place_label(self, id, place, area)
  local point = place and StaticModuleFunc.GetPercentInBigMapByNodeID(place[1])
  local is_shown = point ~= nil and point.x > 0
  self:set_visible(id, is_shown)
  if not is_shown then return end
  self:set_text(id, tr(place[2]))
  self.panel:SetPosByID(id, { area.x + point.x * area.width, area.y + (point.y - label_drop) * area.height }, false)
end

local function setup(self)
  local chart, image = charts[StaticModuleFunc.CurrentDupID()] or plain_chart, self:element("RawImage", "chart")
  local size, is_travelling = image:GetSize(), false
  self.on_close = function()
    StaticModuleFunc.CloseMapCam()
    small_map.set_rendering(true)
  end
  small_map.set_rendering(false)
  StaticModuleFunc.CreateFullMapCam()
  image:SetRawImageProp({ size.x * oversize // 1, size.y * oversize // 1, big_map_kind })
  StaticModuleFunc.SetBigMapCameraSize(chart.size)
  self:set_text("title", small_map.map_name())
  self:on_tap("close", big_map.close)
  self:on_tap_at("touch", function(position)
    local area = image:GetRect(true)
    is_travelling = travel((position.x - area.x) / area.width, (position.y - area.y) / area.height)
  end)

  -- Positions on the map change when the camera gets its texture, and with it its aspect ratio.
  local place_labels = screen.on_change(function()
    for i = 1, label_count do place_label(self, "place_" .. i, chart.places[i], image:GetRect(true)) end
  end)
  local last_place = chart.places[#chart.places]
  self:each_frame(function()
    place_labels(last_place and StaticModuleFunc.GetPercentInBigMapByNodeID(last_place[1]).x)
    if is_travelling and not StaticModuleFunc.IsNav() then big_map.close() end
  end)
end

function big_map.open() view = screen.open("big_map", setup) end

function big_map.close()
  if view then view:close() end
end

return big_map
