-- The entry point. The framework calls the global functions defined here and in config/queries.lua.

require("config/queries")
local try = require("core/try")

-- Each of these modules has a function register_handlers that resets its state and subscribes to messages. It is called at
-- start-up and after each return to the login or the role selection.
local features = {
  "core/server", "login/terrace", "login/login", "login/roles", "tasks/tasks", "pages/avatar", "home/home", "world/areas",
  "world/duel", "pages/bag", "pages/looks", "pages/ranking", "world/statues", "ui/portrait", "pages/wardrobe", "pages/chat",
  "pages/gift",
}

local function start()
  require("core/bus").clear()
  for _, name in ipairs(features) do
    -- The other modules and the login must start even if one fails.
    try(function() require(name).register_handlers() end, ("The module %s failed to start. "):format(name))
  end
  require("login/login").start()
end

-- `option` is 0 when loading has finished, 1 after each return to the login or the role selection, and 2 at shutdown.
function main(option)
  if option == 1 then start() end
  if option ~= 0 then return end
  -- The message descriptors must be loaded before any message is sent or received.
  StaticModuleFunc.GetProtoPBBytes("messages", function(_, descriptors)
    Messages.Load(descriptors)
    start()
  end)
end
