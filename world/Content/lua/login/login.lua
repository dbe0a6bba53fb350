-- Signing in and selecting a server.

local bus = require("core/bus")
local language = require("core/language")
local server = require("core/server")
local tr = require("core/tr")
local roles = require("login/roles")
local terrace = require("login/terrace")
local double_click = require("ui/double_click")
local screen = require("ui/screen")

local login = {}

-- Preference key of the last selected server, which is the default next time.
local last_server_key = "picked_server"

local account_errors = {
  wrong_password = "error.wrong_password",
  wrong_name = "error.wrong_name",
  wrong_password_length = "error.short_password",
  name_taken = "error.account_taken",
  too_many_guesses = "error.too_many_guesses",
  no_response = "error.no_server",
}

-- The server list, the selected server, and the sign-in screen.
local servers, selected_server, page = {}, nil, nil

-- The last request to sign in or register, and how many of its attempts have no response yet. The first success counts, and
-- responses to earlier requests are ignored: a second sign-in would end the session of the first.
local pending = {}

-- The second click of a double click may come after the response, and registering again would report that the name is taken.
local is_double_click = double_click()

local function show_notice(text)
  if screen.is_open(page) then page:set_text("notice", text) end
end

-- Server selection

local function realm_name(entry) return language.choose(entry.chineseName, entry.name) end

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
    self:close_on_tap("close")
  end)
end

local function load_servers()
  server.web_request("Server.list", {}, function(response)
    servers = response.data or servers
    if not screen.is_open(page) then return end
    if #servers == 0 then return show_notice(tr("error.no_server")) end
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
    -- If this connection is lost before the response, it must not resume the session of the account that was here before.
    StaticModuleFunc.SetSession("")
    server.send("AuthReq", { token = token, entryId = selected_server.id, platformId = 1 })
  end)
end

local function read_credentials()
  return page:get_input("account"), page:element("Inputfield", "password"):GetInputTextContent()
end

local function sign_in(method)
  local account, password = read_credentials()
  if account == "" or password == "" then return show_notice(tr("login.need_account")) end
  if not selected_server then
    load_servers()
    return show_notice(tr("login.finding_server"))
  end
  local request = table.concat({ method, account, password }, "\n")
  if is_double_click(request) then return end
  show_notice(tr("login.verifying"))
  if request ~= pending.request then pending = { request = request, count = 0 } end
  local attempts = pending
  attempts.count = attempts.count + 1
  StaticModuleFunc.SetPlayerPrefs("account", account)
  server.web_request(method, { account = account, password = password }, function(response)
    attempts.count = attempts.count - 1
    if attempts ~= pending then return end
    -- Another attempt may still succeed, or has taken the name for this player.
    if attempts.count > 0 and (response.info == "name_taken" or response.info == "no_response") then return end
    pending = {}
    if response.state == "success" then connect(response.data.token)
    else show_notice(tr(account_errors[response.info] or "error.account_server")) end
  end)
end

-- `account` and `password` are optional: they keep what the player has typed when the screen is reopened.
local function open_panel(account, password)
  page = screen.replace_all("login_view", function(self)
    self:block_taps("backdrop")
    self:set_text("notice", "")
    self:set_text("account", account or StaticModuleFunc.GetPlayerPrefs("account"))
    self:element("Inputfield", "password"):SetAsPassword(true)
    self:set_text("password", password or "")
    language.setup_buttons(self, function() open_panel(read_credentials()) end)
    self:set_tab_order("account", "password")
    -- A notice is about what was typed, and goes when that changes.
    local on_typing = screen.on_change(function() show_notice("") end)
    self:each_frame(function() on_typing(self:get_input("account"), self:element("Inputfield", "password"):GetInputTextContent()) end)
    self:on_enter("account", function() self:focus("password") end)
    self:on_enter("password", function() sign_in("User.login") end)
    self:on_tap("sign_in", function() sign_in("User.login") end)
    self:on_tap("register", function() sign_in("User.register") end)
    self:on_tap("server", function() if #servers > 0 then open_servers() else load_servers() end end)
    load_servers()
    -- The loading screen stays up until this command is posted.
    bus.post_command("LOGIN_VIEW_LOAD_COMPLETE")
  end)
end

-- The framework restarts the scripts in the same way for a return to the role selection and to the login.
local is_changing_role = false

-- Leaves the game world, but stays signed in.
function login.change_role()
  is_changing_role = true
  StaticModuleFunc.ReEnterSelectRole()
  is_changing_role = false
  roles.request_list()
end

-- Called at start-up and after each return to the login or the role selection.
function login.start()
  screen.close_all()
  if is_changing_role then return end
  -- Don't reconnect a player who has signed out.
  StaticModuleFunc.SetNeedReconnectState(false)
  terrace.open(open_panel)
end

function login.register_handlers()
  server.on_login("AuthRsp", function(response)
    if not screen.is_open(page) then return print("Ignored a sign-in response outside the login screen.") end
    if response.errCode == 0 then return roles.open(response.rolelist) end
    show_notice(server.describe_error(response.errCode))
    StaticModuleFunc.SetNeedReconnectState(false)
    StaticModuleFunc.DisConnect()
  end)
end

return login
