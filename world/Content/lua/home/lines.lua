-- The lines of an outdoor map: a button that names the current one, and a list to change it.

local screen = require("ui/screen")
local server = require("core/server")
local bus = require("core/bus")
local tip = require("ui/tip")
local tr = require("core/tr")

local lines = {}

-- The rows of the panel.
local max_lines = 2

-- Nil in a dungeon.
local current

local function open(list)
  screen.open("lines_view", function(self)
    self:on_tap("close", function() self:close() end)
    for i = 1, max_lines do
      local line = list[i]
      self:set_visible("line_" .. i, line ~= nil)
      if line then
        self:set_text("line_" .. i, tr("lines.row", line.index, line.playerNum))
        self.panel:GetButtonViewByID("line_" .. i):SetButtonStatus(line.index == current and 1 or 0)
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
    for _, counter in ipairs(response.prop.playCount) do
      if counter.key == "lineIndex" then
        announced = counter.value
        StaticModuleFunc.SetDupPlayCount(counter.key, counter.value)
        bus.post_command("UPDATE_LINE_INDEX")
      end
    end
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
