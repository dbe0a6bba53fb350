-- confirm(title, question, action) asks the player, and calls `action` if the answer is yes.

return function(title, question, action)
  local request = ShowMsgBoxReq()
  request.buttonCount = 2
  request.title = title
  request.content = question
  request.clickCallback = function(button) if button == 1 then action() end end
  MsgBoxManager.Instance:ShowMsgBox(request)
end
