// A line of light round a model.
uniform vec3 light;
out vec4 result;
void main() { result = vec4(light, 1.0); }
