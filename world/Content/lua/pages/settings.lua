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

-- Numeric settings: row of the panel, label, getter, setter, minimum, maximum, step, formatter.
local ranges = {
  { "music", "settings.music", GameSetting.GetBGMVolume, GameSetting.SetBGMVolume, 0, 1, 0.1, percent },
  { "sound", "settings.sound", GameSetting.GetSFXVolume, GameSetting.SetSFXVolume, 0, 1, 0.1, percent },
  { "graphics", "settings.graphics", GameSetting.GetDisplayLevel, GameSetting.SetDisplayLevel, 1, #qualities, 1, quality },
}

-- Toggles (1 is on, 0 is off): row of the panel, label, getter, setter.
local toggles = {
  { "own_effects", "settings.own_effects", GameSetting.GetShowOwnFX, GameSetting.SetShowOwnFX },
  { "other_effects", "settings.other_effects", GameSetting.GetShowFX, GameSetting.SetShowFX },
  { "titles", "settings.titles", GameSetting.GetShowTitle, GameSetting.SetShowTitle },
  { "players", "settings.players", display.players.get, display.players.set },
  { "wild_players", "settings.wild_players", display.wild_players.get, display.wild_players.set },
  { "followers", "settings.followers", display.followers.get, display.followers.set },
  { "monsters", "settings.monsters", display.monsters.get, display.monsters.set },
  { "dynamic_view", "settings.dynamic_view", GameSetting.GetUseDynamicView, GameSetting.SetUseDynamicView },
}

local function setup_range(self, row, label, get, set, min, max, step, format)
  local function refresh() self:set_text("value_" .. row, format(get())) end
  local function change(delta)
    -- Round to whole steps, or ten steps down would leave a volume just above 0.
    local steps = math.floor((get() + delta) / step + 0.5)
    set(math.max(min, math.min(max, steps * step)))
    -- These buttons have no sound of their own, and the player should hear the new volume.
    play_sound("audio_sys_tap")
    refresh()
  end
  self:set_text("label_" .. row, tr(label))
  self:on_tap("less_" .. row, function() change(-step) end)
  self:on_tap("more_" .. row, function() change(step) end)
  refresh()
end

local function setup_toggle(self, row, label, get, set)
  local function refresh() self:set_selected("check_" .. row, get() == 1) end
  self:set_text("name_" .. row, tr(label))
  self:on_tap("check_" .. row, function()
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
    for _, range in ipairs(ranges) do setup_range(self, table.unpack(range)) end
    for _, toggle in ipairs(toggles) do setup_toggle(self, table.unpack(toggle)) end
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
