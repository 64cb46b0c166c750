// Fire, smoke and water in the air. Clouds are lit by six pictures of each frame, one for each side that light comes from.
#include air
in vec4 at, tint;
in vec3 world;
flat in vec4 what;
flat in vec3 towards;
out vec4 result;
uniform sampler2D page1, page2;
uniform sampler2D depth;
uniform vec2 pixels, range;     // near and far end of the view
uniform float glare;            // keeps fires equally bright in a picture that is exposed longer

vec3 fire(float heat)
{
    return vec3(1.0, 0.28, 0.04) * heat * 1.7
        + vec3(1.0, 0.60, 0.15) * heat * heat * heat * 2.3
        + vec3(0.7, 0.75, 0.8) * pow(heat, 8.0) * 2.2;
}

void main()
{
    float there = textureLod(depth, gl_FragCoord.xy / pixels, 0.0).r * 2.0 - 1.0;
    float ahead = 1.0 / gl_FragCoord.w, behind = 2.0 * range.x * range.y / (range.y + range.x - there * (range.y - range.x)) - ahead;
    int book = int(what.x + 0.5);
    float nextFrame = what.y, heat = what.z, softness = what.w;
    // What bursts in the player's face would hide the battle, but a small ship's guns are near.
    bool isLarge = book == BillowBook_Explosion || book == BillowBook_Water;
    float soft = clamp(behind / softness, 0.0, 1.0) * (isLarge ? smoothstep(2.0, 11.0, ahead) : smoothstep(1.0, 5.0, ahead));
    if (soft <= 0.0) discard;
    float far = length(world - eye);
    if (book <= BillowBook_Streak)
    {
        float r = length(at.xy);
        float shape = book == BillowBook_Glow ? (exp(-r * r * 16.0) + 0.22 * exp(-r * 3.2)) * smoothstep(1.0, 0.35, r)
            : exp(-at.y * at.y * 7.0) * smoothstep(1.0, 0.55, abs(at.x)) * smoothstep(-1.0, 0.85, at.x);
        result = vec4(tint.rgb * shape * tint.a * soft * exp(-far * clarity * 0.5) * glare, shape * heat * soft);
        return;
    }
    // Light from right, left, above and the cover; from below, ahead, behind and the heat.
    vec4 a = mix(texture(page1, at.xy), texture(page1, at.zw), nextFrame);
    vec4 b = mix(texture(page2, at.xy), texture(page2, at.zw), nextFrame);
    // Water thins out from its edges: a pale sheet would show how flat it is.
    float cover = soft * (book == BillowBook_Water ? clamp((a.a - 1.0) / tint.a + 1.0, 0.0, 1.0) * min(tint.a * 2.0, 1.0) : a.a * tint.a);
    if (cover < 0.003 && b.a < 0.01) discard;

    float lit = litFrom(towards, a, b);
    // Thin edges shine when the sun stands behind them.
    float against = max(-towards.z, 0.0);
    lit += against * against * (1.0 - a.a) * 0.9 * (book == BillowBook_Water ? 1.2 : 0.5);
    vec3 around = ambient[2] * (0.25 + 0.75 * a.b) * 0.62
        + (ambient[0] + ambient[1] + ambient[4] + ambient[5]) * 0.04 * (a.r + a.g + b.g)
        + ambient[3] * b.r * 0.25;
    vec3 color = tint.rgb * (sunLight * lit * 0.95 + around * (book == BillowBook_Water ? 1.25 : 1.0));
    // Spray is whiter than an evening's light, like foam.
    if (tint.g > 0.7) color = mix(color, vec3(dot(color, vec3(0.30, 0.55, 0.15))), 0.4) * 0.9;
    color = throughAir(color, world);
    vec3 glow = fire(b.a * b.a * 1.25) * heat * tint.a * soft * glare;
    result = vec4(color * cover + glow * exp(-far * clarity * 0.4), cover);
}
