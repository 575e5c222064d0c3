_DayColor: 1 1 1 1
_NightColor: 0.36 0.42 0.62 1
_DaytimeFactor: 0

// The ground by day and by night.
vec4 Surface() { return Picture() * vec4(mix(_DayColor.rgb, _NightColor.rgb, _DaytimeFactor), 1.0); }
