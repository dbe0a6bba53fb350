-- The settings screen. GameSetting saves changes automatically.

local screen = require("screen")

local settings = {}

local function percent(value) return math.floor(value * 100 + 0.5) .. "%" end

local levels = { "流畅", "标准", "精细", "高清", "极致" }

-- Numeric settings: label, getter, setter, minimum, maximum, step, formatter.
local ranges = {
  { "音乐", GameSetting.GetBGMVolume, GameSetting.SetBGMVolume, 0, 1, 0.1, percent },
  { "音效", GameSetting.GetSFXVolume, GameSetting.SetSFXVolume, 0, 1, 0.1, percent },
  { "画质", GameSetting.GetDisplayLevel, GameSetting.SetDisplayLevel, 1, #levels, 1, function(level) return levels[level] end },
}

-- Toggles (1 is on, 0 is off): label, getter, setter.
local toggles = {
  { "显示自己的特效", GameSetting.GetShowOwnFX, GameSetting.SetShowOwnFX },
  { "显示他人的特效", GameSetting.GetShowFX, GameSetting.SetShowFX },
  { "显示称号", GameSetting.GetShowTitle, GameSetting.SetShowTitle },
}

local function setup_range(self, i, label, get, set, min, max, step, format)
  local function refresh() self:set_text("value_" .. i, format(get())) end
  local function change(delta)
    set(math.max(min, math.min(max, get() + delta)))
    refresh()
  end
  self:set_text("label_" .. i, label)
  self:on_tap("less_" .. i, function() change(-step) end)
  self:on_tap("more_" .. i, function() change(step) end)
  refresh()
end

local function setup_toggle(self, i, label, get, set)
  local function refresh() self.panel:GetButtonViewByID("check_" .. i):SetButtonStatus(get()) end
  self:set_text("name_" .. i, label)
  self:on_tap("check_" .. i, function()
    set(1 - get())
    refresh()
  end)
  refresh()
end

function settings.open()
  screen.open("settings_view", function(self)
    for i, range in ipairs(ranges) do setup_range(self, i, table.unpack(range)) end
    for i, toggle in ipairs(toggles) do setup_toggle(self, i, table.unpack(toggle)) end
    self:on_tap("leave", StaticModuleFunc.ReEnterLoginScene)
    self:on_tap("close", function() self:close() end)
  end)
end

return settings
