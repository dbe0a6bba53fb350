-- The 3D scene behind the login screens. The framework's login stage places the figures and the camera.

local careers = require("config/careers")
local bus = require("core/bus")

local terrace = {}

local play_story_message, select_role_message = 51, 52
local title_story = 10

-- The career whose story is showing, if any.
local shown_career

-- Set while the terrace loads: called when it can be seen, or has failed.
local on_loaded

local function finish_loading()
  local callback = on_loaded
  on_loaded = nil
  if callback then callback() end
end

-- True if the terrace could not be loaded. The framework then returns to the login, which must not try again at once.
local has_failed = false

-- Enters the login map behind the loading screen and shows the title story. The stage stores the session, so this must
-- happen before signing in.
function terrace.open(callback)
  shown_career = nil
  if has_failed then
    has_failed = false
    return callback()
  end
  on_loaded = callback
  bus.post_command("OPEN_LOGIN")
  bus.post_message(play_story_message, { 1, title_story })
end

function terrace.show_career(career)
  shown_career = career
  bus.post_message(play_story_message, { career, careers[career].story })
end

-- `index` is a position in the last role list, from 1.
function terrace.show_role(index)
  shown_career = nil
  StaticModuleFunc.StopStory()
  bus.post_message(select_role_message, index - 1)
end

-- The stage reuses its actors, the uids 1 to `count`, with the looks that they have. Call this when the roles have moved up.
function terrace.forget_roles(count)
  for uid = 1, count do StaticModuleFunc.GetActorManager():DestroyActor(uid) end
end

function terrace.register_handlers()
  bus.on_command("StoryModelLoaded", finish_loading)
  bus.on_command("ReEnterLoginScene", function() has_failed, on_loaded = on_loaded ~= nil, nil end)
  -- For an account without roles, the stage stops the first story as soon as its figure has loaded.
  bus.on_command("LoginStageSceneLoaded", function()
    if shown_career then terrace.show_career(shown_career) end
  end)
end

return terrace
