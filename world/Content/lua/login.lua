-- The login flow: sign-in, server selection, and creating or selecting a role (character).

local screen = require("screen")
local tr = require("tr")
local language = require("language")
local server = require("server")
local careers = require("careers")

local login = {}

-- Preference key of the last selected server, which is the default next time.
local last_server_key = "picked_server"

local account_errors = {
  wrong_password = "error.wrong_password",
  wrong_name = "error.wrong_name",
  wrong_password_length = "error.short_password",
  name_taken = "error.account_taken",
  too_many_guesses = "error.too_many_guesses",
}

-- Messages by game server error code.
local server_errors = {
  [10] = "error.long_name",
  [11] = "error.name_taken",
  [12] = "error.too_many_roles",
  [13] = "error.illegal_name",
  [15] = "error.no_role",
}

-- The server list, the selected server, the current screen, and the account's roles.
local servers, selected_server, page, roles = {}, nil, nil, {}

local function show_notice(text)
  if page and page:is_open() then page:set_text("notice", text) end
end

-- Returns true if the error code means success; otherwise shows the error to the player.
local function check_result(code)
  show_notice(code == 0 and "" or tr(server_errors[code] or "error.refused", code))
  return code == 0
end

-- Server selection

local function realm_name(entry) return language.find("realm." .. entry.name) or entry.name end

local function select_server(entry)
  selected_server = entry
  StaticModuleFunc.SetPlayerPrefs(last_server_key, entry.name)
  page:set_text("server", tr("login.server", realm_name(entry)))
end

local function open_servers()
  screen.open("server_view", function(self)
    for i = 1, 4 do
      local entry = servers[i]
      self:set_visible("server_" .. i, entry ~= nil)
      if entry then
        self:set_text("server_" .. i, realm_name(entry))
        self:on_tap("server_" .. i, function()
          self:close()
          select_server(entry)
        end)
      end
    end
    self:on_tap("close", function() self:close() end)
  end)
end

local function load_servers()
  server.web_request("Server.list", {}, function(response)
    servers = response.data or {}
    if not page:is_open() or #servers == 0 then return end
    local last = StaticModuleFunc.GetPlayerPrefs(last_server_key)
    local default_server = servers[1]
    for _, entry in ipairs(servers) do
      if entry.name == last then default_server = entry end
    end
    select_server(default_server)
  end)
end

-- Sign-in

local function connect(token)
  show_notice(tr("login.connecting"))
  StaticModuleFunc.Connect(selected_server.host, selected_server.port, true, function(connected)
    if not connected then return show_notice(tr("error.no_server")) end
    StaticModuleFunc.SetNeedReconnectState(true)
    server.send("AuthReq", { token = token, entryId = selected_server.id, platformId = 1 })
  end)
end

local function read_credentials()
  return page:get_input("account"), page.panel:GetInputfieldViewByID("password"):GetInputTextContent()
end

local function sign_in(method)
  local account, password = read_credentials()
  if account == "" or password == "" then return show_notice(tr("login.need_account")) end
  if not selected_server then
    load_servers()
    return show_notice(tr("login.finding_server"))
  end
  show_notice(tr("login.verifying"))
  StaticModuleFunc.SetPlayerPrefs("account", account)
  server.web_request(method, { account = account, password = password }, function(response)
    if response.state == "success" then connect(response.data.token)
    else show_notice(tr(account_errors[response.info] or "error.account_server")) end
  end)
end

-- `account` and `password` are optional: they keep what the player has typed when the screen is reopened.
function login.open(account, password)
  page = screen.replace_all("login_view", function(self)
    self:fit_landscape()
    self:set_text("account", account or StaticModuleFunc.GetPlayerPrefs("account"))
    self.panel:GetInputfieldViewByID("password"):SetAsPassword(true)
    self:set_text("password", password or "")
    language.setup_buttons(self, function() login.open(read_credentials()) end)
    self:set_tab_order("account", "password")
    self:on_enter("account", function() self:focus("password") end)
    self:on_enter("password", function() sign_in("User.login") end)
    self:on_tap("sign_in", function() sign_in("User.login") end)
    self:on_tap("register", function() sign_in("User.register") end)
    self:on_tap("server", function() if #servers > 0 then open_servers() else load_servers() end end)
    load_servers()
    -- The loading screen stays up until this command is posted.
    NotificationManager.Instance:PostCommand("LOGIN_VIEW_LOAD_COMPLETE")
  end)
end

-- Role creation and selection

local sexes = { "role.male", "role.female" }

local open_roles

local function open_creation()
  local career, sex = 1, 1
  page = screen.replace_all("create_view", function(self)
    self:fit_landscape()
    local function refresh_selection()
      self:select_button("career", career, #careers)
      self:select_button("sex", sex, 2)
    end
    for i, entry in ipairs(careers) do
      self:set_text("sign_" .. i, tr(entry.glyph))
      self:set_text("career_" .. i, tr(entry.name))
      self:on_tap("career_" .. i, function()
        career = i
        refresh_selection()
      end)
    end
    for i, name in ipairs(sexes) do
      self:set_text("sex_" .. i, tr(name))
      self:on_tap("sex_" .. i, function()
        sex = i
        refresh_selection()
      end)
    end
    refresh_selection()
    self:on_tap("dice", function()
      server.send("CreateNickReq", { roleType = career, sex = sex, languageType = language.id() })
    end)
    local function create()
      local nick = self:get_input("nick")
      if nick == "" then return show_notice(tr("error.no_name")) end
      server.send("CreateRoleReq", { nick = nick, roleType = career, sex = sex })
    end
    self:on_tap("create", create)
    self:on_enter("nick", create)
    self:on_tap("back", function() if #roles > 0 then open_roles() else StaticModuleFunc.ReEnterLoginScene() end end)
  end)
end

local function confirm_delete(role)
  local request = ShowMsgBoxReq()
  request.buttonCount = 2
  request.title = tr("role.delete_title")
  request.content = tr("role.delete_confirm", role.nick)
  request.clickCallback = function(button)
    if button == 1 then server.send("DelRoleReq", { roleId = role.id }) end
  end
  MsgBoxManager.Instance:ShowMsgBox(request)
end

local function show_role(self, i, role)
  for _, part in ipairs({ "seal_", "nick_", "about_", "delete_", "enter_" }) do self:set_visible(part .. i, role ~= nil) end
  self:set_visible("free_" .. i, role == nil)
  if not role then return self:on_tap("slot_" .. i, open_creation) end
  local career = careers[role.career] or careers[1]
  self:set_text("sign_" .. i, tr(career.glyph))
  self:set_text("nick_" .. i, role.nick)
  self:set_text("about_" .. i, tr("role.level", role.level) .. " · " .. tr(career.name))
  self:on_tap("delete_" .. i, function() confirm_delete(role) end)
  self:on_tap("enter_" .. i, function()
    show_notice(tr("login.entering"))
    server.send("SelectRoleReq", { id = role.id, language = language.id() })
  end)
end

function open_roles()
  page = screen.replace_all("role_view", function(self)
    self:fit_landscape()
    for i = 1, 4 do show_role(self, i, roles[i]) end
    self:on_tap("back", StaticModuleFunc.ReEnterLoginScene)
  end)
end

local function show_roles(list)
  roles = list
  if #roles > 0 then open_roles() else open_creation() end
end

-- Called at start-up and after each return to the login screen.
function login.register_handlers()
  server.on("AuthRsp", function(response)
    if check_result(response.errCode) then return show_roles(response.rolelist) end
    StaticModuleFunc.SetNeedReconnectState(false)
    StaticModuleFunc.DisConnect()
  end)
  server.on("CreateNickRsp", function(response)
    if page:is_open() and page.name == "create_view" then page:set_text("nick", response.nick) end
  end)
  server.on("CreateRoleRsp", function(response) if check_result(response.errCode) then show_roles(response.rolelist) end end)
  server.on("RoleListRsp", function(response) if check_result(response.errCode) then show_roles(response.rolelist) end end)
  server.on("DelRoleRsp", function(response) if check_result(response.retcode) then server.send("RoleListReq") end end)
  server.on("SelectRoleRsp", function(response) check_result(response.errCode) end)
end

return login
