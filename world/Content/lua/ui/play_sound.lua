-- play_sound("audio_reward") plays a sound of the folder "audio" once, without a position.

return function(name) StaticModuleFunc.PlayUISound(name, 0, false) end
