-- From a name and a password to a role in the game.

local screen = require("screen")
local server = require("server")
local careers = require("careers")

local login = {}

-- The server that was picked last is the first choice the next time.
local picked = "picked_server"

local problems = {
  wrong_password = "账号或密码不正确",
  wrong_name = "账号需为2到32个字符",
  wrong_password_length = "密码至少需要6个字符",
  name_taken = "这个账号已经被注册了",
  too_many_guesses = "尝试次数过多，请稍后再试",
}

-- By the error codes of the server.
local refusals = {
  [10] = "名字太长了",
  [11] = "这个名字已经有人用了",
  [12] = "角色数量已达上限",
  [13] = "名字里有不能使用的字符",
  [15] = "角色不存在",
}

-- All servers, the one that is picked, the screen that is shown, and the roles of this account.
local servers, chosen, page, roles = {}, nil, nil, {}

local function say(words)
  if page and page:is_open() then page:text("notice", words) end
end

-- Whether the server did what it was asked for; if not, the player reads why.
local function took(code)
  say(code == 0 and "" or refusals[code] or "服务器拒绝了请求（" .. code .. "）")
  return code == 0
end

-- The servers

local function pick(one)
  chosen = one
  StaticModuleFunc.SetPlayerPrefs(picked, one.name)
  page:text("server", "服务器 · " .. one.name)
end

local function open_servers()
  screen.open("server_view", function(self)
    for i = 1, 4 do
      local one = servers[i]
      self:show("server_" .. i, one ~= nil)
      if one then
        self:text("server_" .. i, one.name)
        self:tap("server_" .. i, function()
          self:close()
          pick(one)
        end)
      end
    end
    self:tap("close", function() self:close() end)
  end)
end

local function load_servers()
  server.ask("Server.list", {}, function(answer)
    servers = answer.data or {}
    if not page:is_open() or #servers == 0 then return end
    local last = StaticModuleFunc.GetPlayerPrefs(picked)
    local known = servers[1]
    for _, one in ipairs(servers) do
      if one.name == last then known = one end
    end
    pick(known)
  end)
end

-- The account

local function connect(token)
  say("正在连接服务器…")
  StaticModuleFunc.Connect(chosen.host, chosen.port, true, function(connected)
    if not connected then return say("无法连接服务器，请稍后再试") end
    StaticModuleFunc.SetNeedReconnectState(true)
    server.send("AuthReq", { token = token, entryId = chosen.id, platformId = 1 })
  end)
end

local function sign_in(method)
  local account, password = page:input("account"), page.panel:GetInputfieldViewByID("password"):GetInputTextContent()
  if account == "" or password == "" then return say("请输入账号和密码") end
  if not chosen then
    load_servers()
    return say("正在寻找服务器，请稍后再试")
  end
  say("正在验证账号…")
  StaticModuleFunc.SetPlayerPrefs("account", account)
  server.ask(method, { account = account, password = password }, function(answer)
    if answer.state == "success" then connect(answer.data.token)
    else say(problems[answer.info] or "账号服务器出错了，请稍后再试") end
  end)
end

function login.open()
  page = screen.go("login_view", function(self)
    self:landscape()
    self:text("account", StaticModuleFunc.GetPlayerPrefs("account"))
    self.panel:GetInputfieldViewByID("password"):SetAsPassword(true)
    self:tap("sign_in", function() sign_in("User.login") end)
    self:tap("register", function() sign_in("User.register") end)
    self:tap("server", function() if #servers > 0 then open_servers() else load_servers() end end)
    load_servers()
    -- The loading screen waits for it.
    NotificationManager.Instance:PostCommand("LOGIN_VIEW_LOAD_COMPLETE")
  end)
end

-- The roles

local open_roles

local function open_creation()
  local career, sex = 1, 1
  page = screen.go("create_view", function(self)
    self:landscape()
    local function choose()
      self:choose("career", career, #careers)
      self:choose("sex", sex, 2)
    end
    for i, one in ipairs(careers) do
      self:text("sign_" .. i, one.sign)
      self:text("career_" .. i, one.name)
      self:tap("career_" .. i, function()
        career = i
        choose()
      end)
    end
    for i, name in ipairs({ "男", "女" }) do
      self:text("sex_" .. i, name)
      self:tap("sex_" .. i, function()
        sex = i
        choose()
      end)
    end
    choose()
    self:tap("dice", function() server.send("CreateNickReq", { roleType = career, sex = sex }) end)
    self:tap("create", function()
      local nick = self:input("nick")
      if nick == "" then return say("请为角色取一个名字") end
      server.send("CreateRoleReq", { nick = nick, roleType = career, sex = sex })
    end)
    self:tap("back", function() if #roles > 0 then open_roles() else StaticModuleFunc.ReEnterLoginScene() end end)
  end)
end

local function ask_to_delete(role)
  local request = ShowMsgBoxReq()
  request.buttonCount = 2
  request.title = "删除角色"
  request.content = "确定要删除“" .. role.nick .. "”吗？\n删除后无法恢复。"
  request.clickCallback = function(button)
    if button == 1 then server.send("DelRoleReq", { roleId = role.id }) end
  end
  MsgBoxManager.Instance:ShowMsgBox(request)
end

local function show_role(self, i, role)
  for _, part in ipairs({ "seal_", "nick_", "about_", "delete_", "enter_" }) do self:show(part .. i, role ~= nil) end
  self:show("free_" .. i, role == nil)
  if not role then return self:tap("slot_" .. i, open_creation) end
  local career = careers[role.career] or careers[1]
  self:text("sign_" .. i, career.sign)
  self:text("nick_" .. i, role.nick)
  self:text("about_" .. i, role.level .. "级 · " .. career.name .. " · " .. (role.sex == 2 and "女" or "男"))
  self:tap("delete_" .. i, function() ask_to_delete(role) end)
  self:tap("enter_" .. i, function()
    say("正在进入游戏…")
    server.send("SelectRoleReq", { id = role.id, language = 1 })
  end)
end

function open_roles()
  page = screen.go("role_view", function(self)
    self:landscape()
    for i = 1, 4 do show_role(self, i, roles[i]) end
    self:tap("back", StaticModuleFunc.ReEnterLoginScene)
  end)
end

local function show_roles(list)
  roles = list
  if #roles > 0 then open_roles() else open_creation() end
end

-- To be called each time the scripts begin anew.
function login.listen()
  server.on("AuthRsp", function(answer)
    if took(answer.errCode) then return show_roles(answer.rolelist) end
    StaticModuleFunc.SetNeedReconnectState(false)
    StaticModuleFunc.DisConnect()
  end)
  server.on("CreateNickRsp", function(answer)
    if page:is_open() and page.name == "create_view" then page:text("nick", answer.nick) end
  end)
  server.on("CreateRoleRsp", function(answer) if took(answer.errCode) then show_roles(answer.rolelist) end end)
  server.on("RoleListRsp", function(answer) if took(answer.errCode) then show_roles(answer.rolelist) end end)
  server.on("DelRoleRsp", function(answer) if took(answer.retcode) then server.send("RoleListReq") end end)
  server.on("SelectRoleRsp", function(answer) took(answer.errCode) end)
end

return login
