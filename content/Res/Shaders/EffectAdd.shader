like: Res/Shaders/Effect
blend: add
