-- The statues of the leading guilds' masters in the valley. The framework puts them up when the server sends the guilds.

local server = require("core/server")

local statues = {}

local valley = 1001

-- By rank: the pedestal node, and the image behind the guild's name.
local pedestals, banners = { 70, 71 }, { 6001, 6003 }

function statues.register_handlers()
  StaticModuleFunc.SetWorshipPosId(pedestals)
  StaticModuleFunc.SetWorshipHonorId(banners)
  server.on("WaitForStartRsp", function()
    if StaticModuleFunc.CurrentDupID() == valley then server.send("WorshipGuildListReq") end
  end)
end

return statues
