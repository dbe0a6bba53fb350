-- The small map at the top right of the main screen, and the list of maps that tells the framework which of them are open.

local bus = require("core/bus")
local read_table = require("core/read_table")
local tr = require("core/tr")
local screen = require("ui/screen")

local small_map = {}

local small_map_kind = 0

-- The framework renders half the requested size. Asking for four times the element's size smooths the outlines.
local oversize = 4

-- The text id of each map's name.
local names = {}

local view

function small_map.map_name() return tr(names[StaticModuleFunc.CurrentDupID()] or "map.arena") end

-- Both maps share one texture, so the small map stops rendering while the big map is open.
function small_map.set_rendering(is_rendering)
  if not screen.is_open(view) then return end
  local chart = view:element("RawImage", "chart")
  local size = chart:GetSize()
  view:set_visible("chart", is_rendering)
  chart:SetRawImageProp(is_rendering and { size.x * oversize // 1, size.y * oversize // 1, small_map_kind } or nil)
  view:set_text("name", small_map.map_name())
end

function small_map.attach(home)
  view = home:attach("small_map", function(self)
    view = self
    self:on_tap("open", function() require("pages/big_map").open() end)
    self:block_taps("plate")
    small_map.set_rendering(true)
  end)
end

function small_map.register_handlers()
  bus.on_command("SetMapSizeVO", function()
    require("pages/big_map").close()
    small_map.set_rendering(true)
  end)
  -- The framework keeps its list when the game returns to the login.
  if next(names) then return end
  read_table("MapUnlockECont", function(rows)
    local list = {}
    for i, row in ipairs(rows) do
      names[row.id] = row.name
      list[i] = MapItem()
      list[i].mapid, list[i].openLevel, list[i].taskId = row.id, row.level, row.task
    end
    StaticModuleFunc.GetMapManager():SetMapList(list)
  end)
end

return small_map
