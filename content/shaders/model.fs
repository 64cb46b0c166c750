// Ships, guns and whatever else is made of meshes.
#include air
#include shadow
#include flashes
in vec3 world, local, facing, paint;
in vec2 metres;
in float open;
flat in float kind;
out vec4 result;
uniform sampler2D grain;    // plates, planks, streaks, blotches
uniform vec3 sideColor, tint;
uniform float darkBand;     // metres above the water
uniform vec4 firstShard, secondShard; // colours of the dazzle paint, and how much of them shows
uniform float soot, presence, isMirrored;

struct Look { vec3 color; float rough, shine; vec3 glow; };

// Broken slanting stripes: the eye can't tell where the ship is going.
vec3 dazzle(vec3 color)
{
    vec2 at = vec2(local.z * 10.0 / 37.0 + 0.31, local.y * 10.0);
    float field = floor(at.x), chance = fract(sin(field * 12.9898) * 43758.5453), soft = fwidth(local.z) * 0.35 + 0.004;
    float lean = (mod(field, 2.0) * 2.0 - 1.0) * (0.018 + 0.016 * chance);
    float across = fract(at.x) + lean * (at.y - 7.0), wide = 0.24 + 0.16 * chance;
    float first = smoothstep(0.26 - soft, 0.26 + soft, across) * smoothstep(0.26 + wide + soft, 0.26 + wide - soft, across);
    float second = smoothstep(0.30 + wide - soft, 0.30 + wide + soft, across) * smoothstep(0.40 + wide + soft, 0.40 + wide - soft, across);
    return mix(mix(color, firstShard.rgb, first * firstShard.a), secondShard.rgb, second * secondShard.a);
}

// Water laps at a hull: a thin line of foam, ragged and never still. One that goes down takes none along.
void addLap(inout Look look, float height)
{
    float lap = texture(grain, vec2(metres.x / 23.0 + time * 0.013, time * 0.021)).a
        + texture(grain, vec2(metres.x / 6.1 - time * 0.017, time * 0.033)).a;
    float white = smoothstep(0.08, -0.08, height - 0.5 * lap + 0.14) * smoothstep(-1.2, -0.5, height) * smoothstep(0.7, 0.4, abs(world.y)) * 0.55;
    look.color = mix(look.color, vec3(0.62, 0.67, 0.70), white);
    look.rough = mix(look.rough, 0.8, white);
}

void paintHull(inout Look look, vec4 fine)
{
    float height = local.y * 10.0, ragged = height + (fine.a - 0.5) * 0.25;
    look.color = mix(look.color, look.color * vec3(0.40, 0.47, 0.56), smoothstep(darkBand + 0.06, darkBand - 0.06, height) * step(0.1, darkBand));
    look.color *= 0.74 + 0.52 * fine.r;
    // Dirt runs down from the deck's edge, rust with it.
    look.color *= mix(1.0, 0.72 + 0.5 * fine.b, 0.75 * smoothstep(0.2, -3.5, metres.y));
    look.color = mix(look.color, vec3(0.20, 0.085, 0.035), smoothstep(0.74, 0.98, 1.0 - fine.b) * 0.30 * smoothstep(-0.3, -2.0, metres.y));
    if (darkBand <= 0.1)
    {
        look.color *= mix(0.35, 1.0, smoothstep(0.15, 0.65, ragged));
        return;
    }
    look.color = mix(look.color, look.color * vec3(0.62, 0.66, 0.62), smoothstep(3.0, 0.9, ragged) * 0.6);
    vec2 porthole = vec2(abs(fract(metres.x / 3.4) - 0.5) * 3.4, abs(metres.y + 2.5));
    float glass = smoothstep(0.34, 0.20, length(porthole)) * step(0.35, fract(metres.x / 41.0)) * step(1.6, ragged);
    look.color = mix(look.color, vec3(0.015, 0.02, 0.025), glass);
    look.color = mix(look.color, vec3(0.018, 0.019, 0.022), smoothstep(1.15, 1.0, ragged));
    look.color = mix(look.color, vec3(0.20, 0.028, 0.018) * (0.75 + 0.5 * fine.a), smoothstep(-1.1, -1.25, ragged));
    look.rough = mix(look.rough, 0.25, smoothstep(1.8, 0.2, ragged));
}

Look surfaceHere(vec3 normal, vec4 fine, vec4 coarse)
{
    int what = int(kind + 0.5);
    Look look = Look(paint, 0.55, 0.04, vec3(0));
    if ((what == Surface_Paint || what == Surface_HullSide) && abs(normal.y) < 0.7) look.color = dazzle(look.color);
    if (what == Surface_Paint || what == Surface_HullSide) look.color *= tint;
    if (what == Surface_HullSide)
    {
        paintHull(look, fine);
        addLap(look, local.y * 10.0);
    }
    else if (what == Surface_Paint) look.color *= (0.78 + 0.44 * fine.r) * mix(1.0, 0.75 + 0.42 * fine.b, 0.5 * step(abs(normal.y), 0.5));
    else if (what == Surface_Planks) { look.color *= (0.62 + 0.76 * fine.g) * (0.82 + 0.36 * coarse.a); look.rough = 0.75; }
    else if (what == Surface_SteelDeck || what == Surface_FlightDeck)
    {
        look.color *= (0.74 + 0.52 * coarse.a) * (0.90 + 0.20 * fine.r);
        look.rough = 0.8;
        if (what == Surface_FlightDeck) look.color *= (0.9 + 0.2 * fine.g) * mix(1.0, 0.6, smoothstep(0.55, 0.8, fine.a) * 0.45);
    }
    else if (what == Surface_Windows)
    {
        float frame = step(0.80, abs(fract(metres.x / 1.25) - 0.5) * 2.0);
        look = Look(mix(vec3(0.012, 0.018, 0.024), vec3(0.32, 0.36, 0.40), frame), mix(0.10, 0.5, frame), mix(0.09, 0.04, frame), vec3(0));
    }
    else if (what == Surface_SideColor) look.color = sideColor * (0.82 + 0.3 * fine.r);
    else if (what == Surface_Lamp) look.glow = paint * 6.0;
    if (soot > 0.0)
    {
        float burnt = smoothstep(1.0 - soot * 1.25, 1.45 - soot, fine.a * 0.80 + coarse.a * 0.22 + clamp(local.y * 0.16, 0.0, 0.30));
        look.color = mix(look.color, vec3(0.012, 0.011, 0.010), burnt * 0.92);
        // Rare: many glowing cracks read as confetti.
        float crack = smoothstep(0.030, 0.0, abs(coarse.a - 0.5)) * smoothstep(0.62, 0.80, fine.a) * burnt * max(soot - 0.3, 0.0);
        look.glow += vec3(7.0, 1.3, 0.16) * crack * 0.8;
    }
    return look;
}

void main()
{
    if (isMirrored > 0.5 && world.y < -0.05) discard;
    // Ships come into sight grain by grain: there is nothing to sort then.
    if (presence < fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))))) discard;
    // Lit alike all along: shadows would chop it into dashes.
    if (int(kind + 0.5) == Surface_Wire)
    {
        result = vec4(throughAir(paint * (ambientFor(vec3(0.0, 1.0, 0.0)) + sunLight * 0.6), world), 1.0);
        return;
    }
    vec3 normal = normalize(facing), view = normalize(eye - world);
    Look look = surfaceHere(normal, texture(grain, metres / 24.0), texture(grain, metres / 7.3 + 0.37));

    float lit = max(dot(normal, sun), 0.0), shade = sunAt(world + normal * 0.035, 0.0012, 1.1);
    float corner = mix(1.0, smoothstep(0.0, 0.55, open), 0.55);
    vec3 light = sunLight * lit * shade * corner + ambientFor(normal) * open * 0.92;
    // Thrown up by the sea.
    light += sunLight * vec3(0.035, 0.075, 0.085) * max(0.4 - normal.y * 0.6, 0.0) * open * exp(-max(world.y, 0.0) * 0.55);
    for (int i = 0; i < flashes.length(); i++)
    {
        if (flashes[i].w <= 0.0) continue;
        vec3 to = flashes[i].xyz - world;
        float far = dot(to, to), near = max(0.0, 1.0 - far / (flashes[i].w * flashes[i].w));
        light += flashColors[i] * near * near / (1.0 + far * 0.5) * (max(dot(normal, to) * inversesqrt(far), 0.0) * 0.85 + 0.15) * open;
    }

    vec3 half_ = normalize(view + sun);
    float nh = max(dot(normal, half_), 0.0), nv = max(dot(normal, view), 0.02);
    float a = look.rough * look.rough, q = nh * nh * (a * a - 1.0) + 1.0, k = (look.rough + 1.0) * (look.rough + 1.0) / 8.0;
    float spread = a * a / (3.1416 * q * q), hidden = 1.0 / ((lit * (1.0 - k) + k) * (nv * (1.0 - k) + k));
    float mirror = look.shine + (1.0 - look.shine) * fifth(1.0 - dot(half_, view));
    vec3 shine = sunLight * 3.14 * lit * shade * min(spread * mirror * hidden * 0.25, 8.0);
    vec3 back = reflect(-view, normal);
    vec3 around = back.y > 0.0 ? skyAt(back, 2.0 + look.rough * 6.0) : haze(back) * 0.25;
    shine += around * (look.shine + (max(1.0 - look.rough, look.shine) - look.shine) * fifth(1.0 - nv)) * open * open;

    result = vec4(throughAir(look.color * light + shine + look.glow, world), 1.0);
}
