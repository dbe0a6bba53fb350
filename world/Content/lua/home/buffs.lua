-- The icons of the player's buffs, under the player's card. A shadow sweeps over each as its time runs out.

local bus = require("core/bus")
local server = require("core/server")
local play_sound = require("ui/play_sound")
local screen = require("ui/screen")

local buffs = {}

local icons = {
  [1] = "tex_fight/heal", [2] = "tex_fight/burn", [5] = "tex_fight/stun", [6] = "tex_fight/heal", [25001] = "tex_fight/shield",
}
local sounds = { [3] = "audio_heal", [4] = "audio_heal" }
local slot_count = 6
local buff_added, buff_updated, buff_removed = 61, 62, 63

-- The buffs that have an icon, in order of arrival: id, stacks, and start and end in milliseconds of server time.
local shown = {}
local is_stale

-- The server sends only when a buff ends, so its start is when that end was first seen.
local function read_buffs()
  local starts = {}
  for _, buff in ipairs(shown) do starts[buff.id .. "@" .. buff.end_time] = buff.start_time end
  shown = {}
  for _, info in ipairs(StaticModuleFunc.GetBuffInfoOnPlayer() or {}) do
    local id, end_time = info.buffId, info.buffEndTime
    if icons[id] then
      local start_time = starts[id .. "@" .. end_time] or StaticModuleFunc.GetCurrentTimeStamp()
      shown[#shown + 1] = { id = id, stacks = info.stackNum, start_time = start_time, end_time = end_time }
    end
  end
end

local function create_slot(self, i)
  local sweep = self:element("Image", "sweep_" .. i)
  self:block_taps("buff_" .. i)
  local set_icon = screen.on_change(function(id, stacks)
    self:set_visible("buff_" .. i, id ~= nil)
    if id then self:set_image("buff_" .. i, icons[id]) end
    self:set_text("stacks_" .. i, id and stacks > 1 and tostring(stacks) or "")
  end)
  return function(buff)
    set_icon(buff and buff.id, buff and buff.stacks)
    if not buff then return end
    local length = buff.end_time - buff.start_time
    sweep:SetFillAmount(length > 0 and (StaticModuleFunc.GetCurrentTimeStamp() - buff.start_time) / length or 0)
  end
end

function buffs.attach(home)
  home:attach("buff_row", function(self)
    local slots = {}
    for i = 1, slot_count do slots[i] = create_slot(self, i) end
    is_stale = true
    self:each_frame(function()
      if is_stale then read_buffs() end
      is_stale = false
      for i, show in ipairs(slots) do show(shown[i]) end
    end)
  end)
end

function buffs.register_handlers()
  local function mark_stale() is_stale = true end
  for _, id in ipairs({ buff_added, buff_updated, buff_removed }) do bus.on_message(id, mark_stale) end
  bus.on_command("BUFF_INIT", mark_stale)
  server.on("SyncCastBuffRsp", function(cast)
    local player = ActorManager.Instance.Player
    if sounds[cast.buffId] and player and cast.uid == player.GUID then
      play_sound(sounds[cast.buffId])
    end
  end)
end

return buffs
