-- read_table("MapUnlockECont", callback) loads the table of that row type from "exlfile" and passes its rows to `callback`.

return function(row_type, callback)
  StaticModuleFunc.GetExlContentBytes(row_type:lower(), function(_, bytes)
    local list_field = row_type:sub(1, 1):lower() .. row_type:sub(2) .. "List"
    callback(Messages.Decode(row_type .. "_Assemble", bytes)[list_field])
  end)
end
