-- plain(text) makes a player's text safe for a line of rich text: it can neither open a tag nor break the line.

return function(text)
  text = text:gsub("<", "‹"):gsub("\r\n", " "):gsub("[\r\n\f]", " ")
  return (text:gsub("\u{85}", " "):gsub("\u{2028}", " "):gsub("\u{2029}", " "))
end
