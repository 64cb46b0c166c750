// How far things are from the sun: whatever is behind them has its shadow.
layout(location = 0) in vec3 position;
uniform mat4 toWorld, toClip;
void main() { gl_Position = toClip * toWorld * vec4(position, 1.0); }
