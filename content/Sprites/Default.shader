like: Sprite
