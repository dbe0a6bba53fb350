-- The lines of an outdoor map: a button that names the current one, and a list to change it.

local bus = require("core/bus")
local server = require("core/server")
local tr = require("core/tr")
local screen = require("ui/screen")
local tip = require("ui/tip")

local lines = {}

-- The rows of the panel.
local max_lines = 2

-- Nil in a dungeon.
local current

local function open(list)
  screen.open("lines_view", function(self)
    self:close_on_tap("close")
    for i = 1, max_lines do
      local line = list[i]
      self:set_visible("line_" .. i, line ~= nil)
      if line then
        self:set_text("line_" .. i, tr("lines.row", line.index, line.playerNum))
        self:set_selected("line_" .. i, line.index == current)
        self:on_tap("line_" .. i, function()
          self:close()
          if line.index ~= current then server.send("SwitchLineReq", { index = line.index }) end
        end)
      end
    end
  end)
end

function lines.attach(home)
  home:attach("line_button", function(self)
    local show = screen.on_change(function(line)
      self:set_visible("line", line ~= nil)
      if line then self:set_text("line", tr("lines.name", line)) end
    end)
    self:on_tap("line", function() server.send("GetDupLineReq", { dupId = StaticModuleFunc.CurrentDupID() }) end)
    self:each_frame(function() show(current) end)
  end)
end

function lines.register_handlers()
  -- An outdoor map's counters arrive just before the map itself.
  local announced
  server.on("DupPropInitRsp", function(response)
    local index = server.counters(response.prop.playCount).lineIndex
    if not index then return end
    announced = index
    StaticModuleFunc.SetDupPlayCount("lineIndex", index)
    bus.post_command("UPDATE_LINE_INDEX")
  end)
  server.on("TransferSceneRsp", function(response)
    if response.errCode == 0 then current, announced = announced, nil end
  end)
  server.on("GetDupLineRsp", function(response)
    if response.errCode == 0 then open(response.lines) end
  end)
  server.on("SwitchLineRsp", function(response)
    if response.errCode == 0 then tip("lines.name", response.index) else tip("lines.refused") end
  end)
end

return lines
