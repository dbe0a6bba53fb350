-- A conversation with an NPC, line by line, at the bottom of the screen. The world stays visible above it.

local items = require("config/items")
local npc_rows = require("config/tables")[9]
local tr = require("core/tr")
local errand = require("tasks/errand")
local portrait = require("ui/portrait")
local screen = require("ui/screen")

local dialogue = {}

local reward_cells = 5

-- In metres: the dialogue closes when the player walks further away.
local leave_distance = 7

-- The panels of the main screen that lie under the dialogue.
local covered_panels = { skill_bar = true, mount_button = true, gather_button = true }

local page

local function rewards_of(task)
  local rewards = {}
  local function add(sprite, name, count)
    if count > 0 then rewards[#rewards + 1] = { sprite = sprite, name = name, count = count } end
  end
  add("rtex_item/experience", "dialogue.experience", task.exp)
  add("rtex_item/coin", "dialogue.coins", task.coins)
  for _, item in ipairs(task.items) do
    local row = items[item.kind]
    -- Items that can't be shown are left out, as in the bag.
    if row and row.name then add(row.sprite, row.name, item.count) end
  end
  return rewards
end

local function show_rewards(self, rewards)
  for i = 1, reward_cells do
    local reward = rewards[i]
    self:set_visible("reward_" .. i, reward ~= nil)
    if reward then
      self:set_image("icon_" .. i, reward.sprite)
      self:set_text("count_" .. i, reward.count > 1 and tostring(reward.count) or "")
      self:set_text("label_" .. i, tr(reward.name))
    end
  end
end

local function setup(self, talk, offer)
  local index = 1
  local set_speaker = screen.on_change(function(is_player)
    self:set_text("speaker", is_player and StaticModuleFunc.GetUserData().Name or tr(npc_rows[talk.npc].txt))
    portrait.show(self, "portrait", is_player and 0 or talk.npc)
  end)
  local function show_line()
    local line, is_last = talk.lines[index], index == #talk.lines
    set_speaker(line.isPlayer)
    self:set_text("line", tr(line.text))
    self:set_text("next", tr(not is_last and "dialogue.next" or offer and offer.button or "dialogue.leave"))
    show_rewards(self, is_last and offer and rewards_of(offer.task) or {})
  end
  self:set_text("topic", offer and tr(offer.task.title) or "")
  self:close_on_tap("close")
  self:on_tap("next", function()
    index = index + 1
    if talk.lines[index] then return show_line() end
    self:close()
    if offer then offer.confirm() end
  end)
  show_line()
  self:each_frame(function()
    if errand.distance_to(talk.place) > leave_distance then self:close() end
  end)
end

-- Call it after the covered panels have been attached.
function dialogue.attach(home)
  local set_covered = screen.on_change(function(covered)
    for _, part in ipairs(home.parts) do
      if covered_panels[part.name] then part:set_hidden("dialogue", covered) end
    end
    -- The player's name, and the tutorial's box beside an icon, could lie over whom the player talks to.
    StaticModuleFunc.ShowOwnName(not covered)
    MainIconManager.Instance:ShowBar(not covered)
  end)
  home:each_frame(function() set_covered(dialogue.is_open()) end)
end

function dialogue.is_open() return page ~= nil and not page.closed end

local function turn_to_each_other(row)
  local player, npc = ActorManager.Instance.Player, ActorManager.Instance:GetNPCByNPCType(row)
  if not (player and npc) then return end
  player:TurnTo(npc.Pos)
  npc:TurnTo(player.Pos)
end

-- Returns a function for each_frame that turns them when the NPC stops. One whom the player has led here may still be walking.
local function face_to_face(row)
  local last_x, last_z
  local set_standing = screen.on_change(function(is_standing) if is_standing then turn_to_each_other(row) end end)
  return function()
    local npc = ActorManager.Instance:GetNPCByNPCType(row)
    if not npc then return end
    local position = npc.Pos
    set_standing(position.x == last_x and position.z == last_z)
    last_x, last_z = position.x, position.z
  end
end

-- `talk` has the NPC's row, its place and the lines. With an `offer`, the last line shows the rewards of `offer.task`, and its
-- button, labelled with the text `offer.button`, calls `offer.confirm`.
function dialogue.open(talk, offer)
  if dialogue.is_open() then return end
  -- A page that was opened during the travel would show around the dialogue, with dead buttons.
  screen.close_pages()
  page = screen.open("dialogue_view", function(self)
    setup(self, talk, offer)
    self:each_frame(face_to_face(talk.npc))
  end, { undimmed = true })
end

return dialogue
