-- The way into the game.

local login = {}

function login.open()
  SignInPage.Open()
  -- The loading screen waits for it.
  NotificationManager.Instance:PostCommand("LOGIN_VIEW_LOAD_COMPLETE")
end

return login
