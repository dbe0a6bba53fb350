-- The skill buttons with their cooldowns, and the buttons for the next target and for automatic battle.
-- The framework reads the number keys itself: key 1 presses slot 0.

local careers = require("config/careers")
local bus = require("core/bus")
local server = require("core/server")
local screen = require("ui/screen")

local skill_bar = {}

local auto_battle_changed = 2

-- Icons by skill id: the fox's bite, and the skills of all classes. The framework puts a morph's skills into the slots itself.
local icons = { [9001] = "tex_fight/bite" }
for _, each in ipairs(careers) do
  for _, skill in ipairs(each.skills) do icons[skill.id] = skill.icon end
end

-- Seconds for which a ring spreads from a skill that is ready again, and degrees per second of the automatic battle's ring.
local ready_time, ring_speed = 0.35, -240

local career, is_auto_battle

local function give_skills(lists)
  local unlocked, is_unlocked = {}, {}
  for _, list in ipairs(lists) do
    for _, block in ipairs(list.skillIds) do
      unlocked[#unlocked + 1], is_unlocked[block.skillId] = block.skillId, true
    end
  end
  local manager = StaticModuleFunc.GetSkillsOnPlayerMangager()
  manager:UpdateUnlockSkills(unlocked)
  for i, skill in ipairs(career.skills) do manager:SetSingleSkillID(i - 1, is_unlocked[skill.id] and skill.id or 0) end
end

-- Returns the function that animates the cooldown of the skill in the slot. Its length is the most that has remained since it
-- began.
local function create_cooldown(self, i)
  local sweep, set_ring = self:element("Image", "sweep_" .. i), self:fader("ring_" .. i)
  local length, ready_end, last_skill = 0, 0, nil
  local set_seconds = screen.on_change(function(seconds)
    self:set_text("seconds_" .. i, seconds > 0 and tostring(seconds) or "")
    self:set_visible("sweep_" .. i, seconds > 0)
  end)
  return function(now, skill)
    -- A morph's skill must not continue the cooldown of the skill that it replaces.
    if skill ~= last_skill then last_skill, length, ready_end = skill, 0, 0 end
    local remaining = math.max(StaticModuleFunc.GetSkillRemainCD(i - 1), 0)
    if remaining == 0 and length > 0 then ready_end = now + ready_time end
    length = remaining > 0 and math.max(length, remaining) or 0
    set_seconds(math.ceil(remaining))
    if remaining > 0 then sweep:SetFillAmount(remaining / length) end
    local ring = (ready_end - now) / ready_time
    set_ring(ring * 2)
    if ring > 0 then self.panel:SetScaleByID("ring_" .. i, { x = 1.35 - 0.35 * ring, y = 1.35 - 0.35 * ring }) end
  end
end

local function setup_slot(self, i)
  local manager = StaticModuleFunc.GetSkillsOnPlayerMangager()
  self:set_text("key_" .. i, tostring(i))
  self:on_press("skill_" .. i, function() PlayerIToAController.Instance:PressButtonDown(i - 1) end)
  local show_skill = screen.on_change(function(skill)
    self:set_visible("skill_" .. i, icons[skill] ~= nil)
    if icons[skill] then self:set_image("icon_" .. i, icons[skill]) end
  end)
  -- The basic attack has no cooldown.
  local animate = i > 1 and create_cooldown(self, i)
  self:each_frame(function(now)
    local skill = manager:GetSkillIDByIndex(i - 1)
    show_skill(skill)
    if animate then animate(now, skill) end
  end)
end

local function setup_auto_battle(self)
  local ring = self:element("Image", "auto_ring")
  local show = screen.on_change(function(is_on)
    self:set_selected("auto", is_on)
    self:set_visible("auto_ring", is_on)
  end)
  self:on_tap("auto", function() PlayerIToAController.Instance:AIButtonPress() end)
  self:each_frame(function(now)
    show(is_auto_battle)
    if is_auto_battle then ring:SetAngle(now * ring_speed % 360) end
  end)
end

function skill_bar.attach(home)
  home:attach("skill_bar", function(self)
    for i in ipairs(career.skills) do setup_slot(self, i) end
    setup_auto_battle(self)
    self:on_press("target", function() PlayerIToAController.Instance:TabButtonPress() end)
  end)
end

function skill_bar.register_handlers()
  server.on("RoleInitRsp", function(role) career, is_auto_battle = careers.of(role.roleType), false end)
  server.on("GetAllSkillListRsp", function(response) give_skills(response.list) end)
  bus.on_message(auto_battle_changed, function(is_on) is_auto_battle = is_on end)
end

return skill_bar
