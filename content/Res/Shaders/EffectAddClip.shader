like: Res/Shaders/EffectClip
blend: add
