-- The framework runs the tutorial from exlfile/guideecont, and ends a step when its element is tapped. This module reports
-- the same for what a player does without that tap. A report is ignored unless its step is in progress.

local sitting = require("world/sitting")

local tutorial = {}

-- The heal has no motion, and so leaves LastCastSkillTime as it is.
local heal_slot = 4

local function is_walking(player, now)
  local stick = PlayerIToAController.Instance.JoyStrickInWorldDir
  return stick.x ~= 0 or stick.z ~= 0 or now - player.LastMoveTime < 0.1 and not sitting.is_idle(player)
end

local function has_just_cast(player, now)
  if StaticModuleFunc.GetSkillRemainCD(heal_slot) > 0 then return true end
  return now - player.LastCastSkillTime < 0.5 and not sitting.is_idle(player)
end

-- An element counts as tapped once `holds` has been true for that many seconds while one pointer shows.
local substitutes = {
  { element = "home_view|walk", holds = is_walking, seconds = 0.8 },
  { element = "skill_bar|skill_5", holds = has_just_cast, seconds = 0 },
  { element = "skill_bar|auto", holds = function() return StaticModuleFunc.IsAIActive() end, seconds = 8 },
}

function tutorial.attach(home)
  local last_step, last_time, totals
  home:each_frame(function(now)
    local step, player = GuideLogicManager.Instance.ShowingGuideId, ActorManager.Instance.Player
    if step ~= last_step then last_step, last_time, totals = step, now, {} end
    if not (step and player) then return end
    for i, substitute in ipairs(substitutes) do
      if substitute.holds(player, now) then
        totals[i] = (totals[i] or 0) + now - last_time
        if totals[i] >= substitute.seconds then GuideLogicManager.Instance:OnTriggerRelease(substitute.element) end
      end
    end
    last_time = now
  end)
end

return tutorial
