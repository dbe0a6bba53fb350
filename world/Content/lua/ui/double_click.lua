-- Returns a function that recognises the second click of a double click: it returns true if it was called with the same key
-- less than a second ago. Use it for requests that the server would refuse the second time, such as for a new name.

local max_time = 1

return function()
  local last_key, last_time
  return function(key)
    if key == last_key and FrameCallbacks.Time < last_time + max_time then return true end
    last_key, last_time = key, FrameCallbacks.Time
    return false
  end
end
