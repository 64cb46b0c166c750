// Trees are pictures that face the camera, lit like the clouds of billow.fs.
#include air
in vec2 at;
in vec3 world;
flat in vec3 towards;
flat in vec4 what;      // kind, sun, openness, chance
out vec4 result;
uniform sampler2D trees1, trees2;
void main()
{
    vec4 a = texture(trees1, at), b = texture(trees2, at);
    if (a.a < 0.42) discard;
    float lit = litFrom(towards, a, b);
    vec3 leaves = mix(vec3(0.050, 0.098, 0.018), vec3(0.125, 0.150, 0.030), what.w);
    if (fract(what.w * 5.3) > 0.7) leaves = vec3(0.030, 0.072, 0.026);
    if (int(what.x + 0.5) >= TreeBook_FirstPalm) leaves = vec3(0.105, 0.150, 0.040);
    vec3 through = vec3(1.25, 1.2, 0.45) * pow(max(dot(normalize(world - eye), sun), 0.0), 3.0) * 0.9 * (0.25 + 0.75 * a.g);
    result = vec4(throughAir(leaves * (sunLight * what.y * (lit * 1.15 + through) + ambient[2] * mix(0.35, 1.0, a.b) * what.z * 1.1), world), 1.0);
}
