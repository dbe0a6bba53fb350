-- Calls `work`. If it fails, the caller goes on, and the error is logged in the next frame after the text `context`.
return function(work, context)
  local ok, failure = pcall(work)
  if not ok then FrameCallbacks.Add(function() error((context or "") .. tostring(failure), 0) end) end
end
