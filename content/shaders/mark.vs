layout(location = 0) in vec2 place;
layout(location = 1) in vec4 color;
uniform vec4 map;   // middle and 1 / size
out vec4 tint;
void main() { tint = color; gl_Position = vec4((place - map.xy) * map.z * 2.0, 0.0, 1.0); }
