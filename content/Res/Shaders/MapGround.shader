like: Res/Shaders/Ground
_Lands: 512 512 0 0

// The ground of the server's map, drawn as the island's.
#define WORLD
