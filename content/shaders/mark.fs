// Light that lies on the water, drawn into a map seen from above.
in vec4 tint;
out vec4 result;
void main() { result = tint; }
