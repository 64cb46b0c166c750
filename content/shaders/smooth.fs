// Blends steps along edges: masts and wires would flicker.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 pixel;
vec4 there(vec2 off) { return textureLod(picture, at + off * pixel, 0.0); }
vec4 beside(int x, int y) { return texelFetch(picture, clamp(ivec2(gl_FragCoord.xy) + ivec2(x, y), ivec2(0), textureSize(picture, 0) - 1), 0); }
float bright(vec4 color) { return dot(color.rgb, vec3(0.30, 0.59, 0.11)); }

void main()
{
    result = beside(0, 0);
    float here = bright(result);
    float a = bright(beside(-1, -1)), b = bright(beside(1, -1)), c = bright(beside(-1, 1)), d = bright(beside(1, 1));
    float low = min(here, min(min(a, b), min(c, d))), high = max(here, max(max(a, b), max(c, d)));
    if (high - low < max(0.06, high * 0.16)) return;
    vec2 along = vec2(c + d - a - b, a + c - b - d);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + max((a + b + c + d) * 0.03, 0.008)), -6.0, 6.0);
    vec4 close = 0.5 * (there(along * (1.0 / 3.0 - 0.5)) + there(along * (2.0 / 3.0 - 0.5)));
    vec4 wide = 0.5 * close + 0.25 * (there(along * -0.5) + there(along * 0.5));
    float mean = bright(wide);
    result = mean < low || mean > high ? close : wide;
}
