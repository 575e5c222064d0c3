writesDepth: true
cutoff: 0.15

// Pictures of still pieces: what moves behind them is hidden.
vec4 Surface() { return Picture(); }
