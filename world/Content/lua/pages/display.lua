-- The settings that hide kinds of actors. The framework reads them only before it builds a model, so a change would not affect
-- actors that are already visible. This module requests their models again.

local display = {}

local player, monster = 1, 3
local companions = { [8] = true, [9] = true, [17] = true, [33] = true }

local function is_other_player(actor) return actor.ActData.ActorType == player and not actor.IsUnderPlayControl end

local function is_common_monster(actor) return actor.ActData.ActorType == monster and not actor.ActData:IsBoss() end

local function rebuild_models(is_on, is_affected)
  local manager, actors = ActorManager.Instance, {}
  -- A copy, because a rider's model takes its mount and wings out of the list.
  for i, actor in ipairs(manager:GetAllActor()) do actors[i] = actor end
  for _, actor in ipairs(actors) do
    if not is_on and is_affected and is_affected(actor) then
      manager:DestroyEntity(actor, false, false)
      manager:CreateEntity(actor, false)
    elseif is_on and companions[actor.ActData.ActorType] and not actor.IsEntityCreated then
      -- The framework has dropped the models of companions by itself, but never asks for them again.
      manager:CreateEntity(actor, false)
    end
  end
end

-- Returns a getter and a setter that take 1 for on and 0 for off, like the other settings.
local function switch(get, set, is_affected)
  local function change(value)
    set(value == 1)
    rebuild_models(value == 1, is_affected)
  end
  return { get = function() return get() and 1 or 0 end, set = change }
end

display.players = switch(GameSetting.GetDisplayOtherPlayers, GameSetting.SetDisplayOtherPlayers, is_other_player)
display.wild_players = switch(GameSetting.GetDisplayWildPlayers, GameSetting.SetDisplayWildPlayers, is_other_player)
display.monsters = switch(GameSetting.GetDisplayEnemise, GameSetting.SetDisplayEnemise, is_common_monster)
display.followers = switch(
  function() return GameSetting.GetDisplayOthersFollower() == 1 end,
  function(is_on) GameSetting.SetDisplayOthersFollower(is_on and 1 or 0) end)

return display
