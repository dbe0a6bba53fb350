-- The settings screen. GameSetting saves changes automatically.

local language = require("core/language")
local tr = require("core/tr")
local avatar = require("pages/avatar")
local display = require("pages/display")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")

local settings = {}

local function percent(value) return math.floor(value * 100 + 0.5) .. "%" end

local qualities = { "quality.low", "quality.medium", "quality.high", "quality.very_high", "quality.ultra" }

local function quality(level) return tr(qualities[level]) end

-- Numeric settings: label, getter, setter, minimum, maximum, step, formatter.
local ranges = {
  { "settings.music", GameSetting.GetBGMVolume, GameSetting.SetBGMVolume, 0, 1, 0.1, percent },
  { "settings.sound", GameSetting.GetSFXVolume, GameSetting.SetSFXVolume, 0, 1, 0.1, percent },
  { "settings.graphics", GameSetting.GetDisplayLevel, GameSetting.SetDisplayLevel, 1, #qualities, 1, quality },
}

-- Toggles (1 is on, 0 is off): label, getter, setter.
local toggles = {
  { "settings.own_effects", GameSetting.GetShowOwnFX, GameSetting.SetShowOwnFX },
  { "settings.other_effects", GameSetting.GetShowFX, GameSetting.SetShowFX },
  { "settings.titles", GameSetting.GetShowTitle, GameSetting.SetShowTitle },
  { "settings.players", display.players.get, display.players.set },
  { "settings.wild_players", display.wild_players.get, display.wild_players.set },
  { "settings.followers", display.followers.get, display.followers.set },
  { "settings.monsters", display.monsters.get, display.monsters.set },
  { "settings.dynamic_view", GameSetting.GetUseDynamicView, GameSetting.SetUseDynamicView },
}

local function setup_range(self, i, label, get, set, min, max, step, format)
  local function refresh() self:set_text("value_" .. i, format(get())) end
  local function change(delta)
    -- Round to whole steps, or ten steps down would leave a volume just above 0.
    local steps = math.floor((get() + delta) / step + 0.5)
    set(math.max(min, math.min(max, steps * step)))
    -- These buttons have no sound of their own, and the player should hear the new volume.
    play_sound("audio_sys_tap")
    refresh()
  end
  self:set_text("label_" .. i, tr(label))
  self:on_tap("less_" .. i, function() change(-step) end)
  self:on_tap("more_" .. i, function() change(step) end)
  refresh()
end

local function setup_toggle(self, i, label, get, set)
  local function refresh() self:set_selected("check_" .. i, get() == 1) end
  self:set_text("name_" .. i, tr(label))
  self:on_tap("check_" .. i, function()
    set(1 - get())
    refresh()
  end)
  refresh()
end

-- The framework starts with other players' effects hidden. Shows them once; after that the choice is the player's.
function settings.apply_defaults()
  if StaticModuleFunc.GetPlayerPrefs("defaults_applied") == "1" then return end
  StaticModuleFunc.SetPlayerPrefs("defaults_applied", "1")
  GameSetting.SetShowFX(1)
end

function settings.open()
  screen.open("settings_view", function(self)
    for i, range in ipairs(ranges) do setup_range(self, i, table.unpack(range)) end
    for i, toggle in ipairs(toggles) do setup_toggle(self, i, table.unpack(toggle)) end
    language.setup_buttons(self, function()
      require("home/home").open()
      settings.open()
    end)
    avatar.show(self)
    self:on_tap("pick_photo", avatar.pick)
    self:on_tap("reset_photo", avatar.reset)
    self:on_tap("change_role", require("login/login").change_role)
    self:on_tap("leave", StaticModuleFunc.ReEnterLoginScene)
    self:close_on_tap("close")
  end)
end

return settings
