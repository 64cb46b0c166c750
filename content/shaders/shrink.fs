// A picture at half its size. With AIR it takes in what hangs in the air before it.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 pixel;
#ifdef AIR
uniform sampler2D billows;
vec3 light(vec2 at) { vec4 air = textureLod(billows, at, 0.0); return textureLod(picture, at, 0.0).rgb * (1.0 - air.a) + air.rgb; }
#else
vec3 light(vec2 at) { return textureLod(picture, at, 0.0).rgb; }
#endif
// One bad pixel would grow into a black block.
vec3 there(vec2 shift) { vec3 c = light(at + shift * pixel); return c.r + c.g + c.b < 60000.0 ? c : vec3(0); }
void main()
{
    // Each read lies between four pixels and brings their mean.
    result = vec4((there(vec2(-1, -1)) + there(vec2(1, -1)) + there(vec2(-1, 1)) + there(vec2(1, 1))) * 0.25, 1.0);
}
