-- What the player can set. The game saves it by itself.

local screen = require("screen")

local settings = {}

local function percent(value) return math.floor(value * 100 + 0.5) .. "%" end

local levels = { "流畅", "标准", "精细", "高清", "极致" }

-- Each with its words, the way to read and write it, its ends, one step, and how a value is shown.
local ranges = {
  { "音乐", GameSetting.GetBGMVolume, GameSetting.SetBGMVolume, 0, 1, 0.1, percent },
  { "音效", GameSetting.GetSFXVolume, GameSetting.SetSFXVolume, 0, 1, 0.1, percent },
  { "画质", GameSetting.GetDisplayLevel, GameSetting.SetDisplayLevel, 1, #levels, 1, function(level) return levels[level] end },
}

-- Settings that are on (1) or off.
local switches = {
  { "显示自己的特效", GameSetting.GetShowOwnFX, GameSetting.SetShowOwnFX },
  { "显示他人的特效", GameSetting.GetShowFX, GameSetting.SetShowFX },
  { "显示称号", GameSetting.GetShowTitle, GameSetting.SetShowTitle },
}

local function show_range(self, i, words, read, write, least, most, step, describe)
  local function show() self:text("value_" .. i, describe(read())) end
  local function change(by)
    write(math.max(least, math.min(most, read() + by)))
    show()
  end
  self:text("label_" .. i, words)
  self:tap("less_" .. i, function() change(-step) end)
  self:tap("more_" .. i, function() change(step) end)
  show()
end

local function show_switch(self, i, words, read, write)
  local function show() self.panel:GetButtonViewByID("check_" .. i):SetButtonStatus(read()) end
  self:text("name_" .. i, words)
  self:tap("check_" .. i, function()
    write(1 - read())
    show()
  end)
  show()
end

function settings.open()
  screen.open("settings_view", function(self)
    for i, range in ipairs(ranges) do show_range(self, i, table.unpack(range)) end
    for i, switch in ipairs(switches) do show_switch(self, i, table.unpack(switch)) end
    self:tap("leave", StaticModuleFunc.ReEnterLoginScene)
    self:tap("close", function() self:close() end)
  end)
end

return settings
