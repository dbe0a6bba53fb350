-- The settings that hide kinds of actors. The framework reads them only before it builds a model, so a change would not affect
-- actors that are already visible. This module requests their models again.

local display = {}

local player, monster = 1, 3

local function is_other_player(actor) return actor.ActData.ActorType == player and not actor.IsUnderPlayControl end

local function is_common_monster(actor) return actor.ActData.ActorType == monster and not actor.ActData:IsBoss() end

local function rebuild_models(is_affected)
  local manager, actors = ActorManager.Instance, {}
  -- A copy, because a rider's model takes its mount and wings out of the list.
  for i, actor in ipairs(manager:GetAllActor()) do actors[i] = actor end
  for _, actor in ipairs(actors) do
    if is_affected(actor) then
      manager:DestroyEntity(actor, false, false)
      manager:CreateEntity(actor, false)
    end
  end
end

-- Returns a getter and a setter that take 1 for on and 0 for off, like the other settings.
local function switch(get, set, is_affected)
  local function change(value)
    set(value == 1)
    -- Once the setting is on again, the framework serves the requests that it has refused.
    if value ~= 1 then rebuild_models(is_affected) end
  end
  return { get = function() return get() and 1 or 0 end, set = change }
end

display.players = switch(GameSetting.GetDisplayOtherPlayers, GameSetting.SetDisplayOtherPlayers, is_other_player)
display.wild_players = switch(GameSetting.GetDisplayWildPlayers, GameSetting.SetDisplayWildPlayers, is_other_player)
display.monsters = switch(GameSetting.GetDisplayEnemise, GameSetting.SetDisplayEnemise, is_common_monster)
-- The framework drops the models of companions by itself.
display.followers = { get = GameSetting.GetDisplayOthersFollower, set = GameSetting.SetDisplayOthersFollower }

return display
