// The water. PLAIN leaves out what SceneBudget.HasPlainSea spares.
// SeaPainter gives it waves, colours and mirror, FoamMaps what is near and far, IslandPainter the shores, Daylight what air needs, and View the lights and shadows.
#include air
#include shadow
#include flashes
in vec3 world;
in vec2 rest;
out vec4 result;
uniform sampler2D swellSlopes, chopSlopes, rippleSlopes;
uniform vec3 tiles;
uniform sampler2D foam;               // the net, and its grain
uniform sampler2D mirror;
uniform float hasMirror;
uniform vec2 pixels;
uniform vec3 deepWater, crestLight;
uniform sampler2D nearFoam, farFoam;   // foam, milk, slopes, seen from above
uniform sampler2D nearLight, farLight;   // rings, routes and aims that lie on the water
uniform vec4 nearMap, farMap;            // middle and 1 / size
uniform float glare;                     // keeps them equally bright in every weather
uniform sampler2D shore, otherShore;     // height, distance inland, sun
uniform vec4 island, otherIsland;

// Covers just the wanted share of the water with lace.
float lace(float net, float share, float body) { return smoothstep(1.0 - share, 1.25 - share * 0.45, net + body * share); }

vec4 fromMaps(sampler2D close, sampler2D wide, vec2 place)
{
    vec2 at = (place - nearMap.xy) * nearMap.z + 0.5, far = (place - farMap.xy) * farMap.z + 0.5, edge = abs(at - 0.5);
    float near = smoothstep(0.499, 0.45, max(edge.x, edge.y));
    vec4 found = near > 0.0 ? texture(close, at) * near : vec4(0);
    edge = abs(far - 0.5);
    if (near < 0.999 && max(edge.x, edge.y) < 0.499) found += texture(wide, far) * (1.0 - near);
    return found;
}

vec4 shoreAt(vec2 place)
{
    vec2 at = (place - island.xy) * island.z + 0.5, edge = abs(at - 0.5);
    if (island.w > 0.5 && max(edge.x, edge.y) < 0.495) return textureLod(shore, at, 0.0);
    at = (place - otherIsland.xy) * otherIsland.z + 0.5;
    edge = abs(at - 0.5);
    if (otherIsland.w > 0.5 && max(edge.x, edge.y) < 0.495) return textureLod(otherShore, at, 0.0);
    return vec4(-9.0, -99.0, 1.0, 0.0);
}

void main()
{
    vec3 view = eye - world;
    float far = length(view);
    view /= far;
    vec4 wake = fromMaps(nearFoam, farFoam, world.xz);
    // Churned water is too soft for small waves.
    float calm = 1.0 - 0.55 * clamp(wake.g * 1.3, 0.0, 1.0);

    vec4 swell = texture(swellSlopes, rest / tiles.x), chop = texture(chopSlopes, rest / tiles.y);
    vec2 slope = swell.xy + chop.xy * calm + wake.ba;
    float hidden = max(swell.w - dot(swell.xy, swell.xy), 0.0) + max(chop.w - dot(chop.xy, chop.xy), 0.0) * calm;
#ifndef PLAIN
    vec2 small = rest / tiles.z;
    vec4 one = texture(rippleSlopes, small + time * vec2(0.031, 0.047));
    vec4 other = texture(rippleSlopes, vec2(-small.y, small.x) * 0.71 + time * vec2(0.043, -0.021));
    slope += (one.xy + other.xy) * 1.05 * calm;
    hidden += (max(one.w - dot(one.xy, one.xy), 0.0) + max(other.w - dot(other.xy, other.xy), 0.0)) * 1.1 * calm;
#endif
    float rough = sqrt(hidden * 0.5 + 0.0052);

    // Facets that turn away from the eye are hidden behind others: without this the sea gets grey smears.
    float away = dot(slope, view.xz), limit = 0.42 * view.y;
    if (away > 0.0) slope -= view.xz * (away - limit * (1.0 - exp(-away / limit))) / max(dot(view.xz, view.xz), 1e-3);
    vec3 normal = normalize(vec3(-slope.x, 1.0, -slope.y));
    float grazing = dot(normal, view);
    float lean = rough * 1.1 * exp(-max(grazing, 0.0) / (rough * 1.6 + 1e-3)) + max(0.06 - grazing, 0.0);
    vec3 seen = normalize(normal + vec3(view.x, 0.0, view.z) * lean);
    float facing = clamp(dot(seen, view), 0.0, 1.0);
    // Rough water mirrors less at a distance: this keeps the far sea blue.
    float shine = 0.02 + 0.98 * pow(1.0 - facing, 5.0 * exp(-2.69 * rough)) / (1.0 + 22.7 * pow(rough, 1.5));

    vec3 back = reflect(-view, seen);
    vec3 mirrored = skyAt(normalize(vec3(back.x, abs(back.y) + 0.01, back.z)), clamp(log2(rough * 750.0), 0.0, 6.5)) * vec3(0.80, 0.90, 0.98);
    float covered = 0.0, lit = 1.0;
#ifndef PLAIN
    lit = sunAt(world, 0.0015, 1.6);
    if (hasMirror > 0.5)
    {
        float near = clamp(14.0 / far, 0.02, 1.0);
        vec2 shift = vec2(dot(slope - swell.xy * 0.3, vec2(-view.z, view.x)), -abs(dot(slope, view.xz)) * 1.5) * vec2(0.30, 0.35) * near;
        vec4 things = textureLod(mirror, gl_FragCoord.xy / pixels + shift, clamp(1.2 + near * 1.6, 0.0, 3.0));
        mirrored = mirrored * (1.0 - things.a) + things.rgb;
        covered = things.a;
    }
#endif

    // Light from inside the water, green where a crest stands between the eye and the sun.
    vec3 above = ambient[2];
    float height = clamp(world.y * 1.3 + 0.25, 0.0, 1.4);
    float through = pow(clamp(dot(normalize(vec3(-sun.x, 0.15, -sun.z)), view) * 0.5 + 0.5, 0.0, 1.0), 4.0);
    vec3 body = deepWater * (above * 0.9 + sunLight * max(sun.y, 0.0) * 0.55 * lit);
    body += crestLight * sunLight * lit * (height * height * through * 0.9 * (1.0 - facing * 0.5) + 0.10 * height);
    body = mix(body, crestLight * 1.7 * (above + sunLight * max(sun.y, 0.1) * lit), clamp(wake.g, 0.0, 1.0) * 0.42);

    vec4 land = vec4(-9.0, -99.0, 1.0, 0.0);
    float patches = 0.0;
#ifndef PLAIN
    land = shoreAt(world.xz);
    if (land.w > 0.5)
    {
        lit *= land.z;
        patches = texture(foam, rest * 0.023 + 0.11).r;
        float depth = max(world.y * 0.5 - land.x, 0.0);
        vec3 down = above * 1.35 + sunLight * (0.10 + sun.y * 1.05) * lit;
        vec3 bed = mix(vec3(0.42, 0.36, 0.24), vec3(0.10, 0.13, 0.08), smoothstep(0.45, 0.75, patches));
        vec3 left = exp(-depth * vec3(3.6, 0.95, 0.72));
        body = mix(body, (bed * left + vec3(0.012, 0.115, 0.125) * (1.0 - left)) * down, exp(-depth * 0.62));
    }
#endif
    vec3 color = mix(body, mirrored, shine) * (1.0 + clamp(wake.g, -1.0, 0.0));

    // The sun on thousands of facets.
    vec3 between = normalize(view + sun);
    float straight = max(dot(normal, between), 1e-3), square = straight * straight, spread = hidden + 0.0006;
    float glitter = exp((square - 1.0) / (square * spread)) / (3.14159 * spread * square * square);
    glitter = glitter * (0.02 + 0.98 * fifth(1.0 - dot(between, view))) / (4.0 * max(grazing, 0.12) + 0.25);
    color += sunLight * 3.14 * lit * min(glitter, 60.0) * step(0.0, sun.y);

    vec3 fires = vec3(0);
#ifndef PLAIN
    for (int i = 0; i < flashes.length(); i++)
    {
        if (flashes[i].w <= 0.0) continue;
        vec3 to = flashes[i].xyz - world;
        float way = dot(to, to), reach = flashes[i].w * 2.2, near = max(0.0, 1.0 - way / (reach * reach));
        to *= inversesqrt(way);
        vec3 middle = normalize(to + view);
        float n = max(dot(normal, middle), 0.01);
        n *= n;
        color += flashColors[i] * near * near * exp((n - 1.0) / (n * (hidden + 0.010))) / ((hidden + 0.010) * n * n)
            * (0.02 + 0.6 * fifth(1.0 - dot(middle, view))) * 0.05 * (1.0 - covered) * calm;
        fires += flashColors[i] * near * near / (1.0 + way * 0.35) * max(to.y, 0.1);
    }
#endif
    color += fires * crestLight * 0.5;

    // Near by the lace grows finer, or its cells would look as wide as a ship. Where one pattern takes over from the other, neither counts.
    // Both are read sharper than they are seen: blurred to grey, they would hold no foam at all.
    const float turn = 45.0, sharper = -0.6;
    vec4 fine = texture(foam, rest * 0.23, sharper);
    float scale = texture(foam, far < turn ? rest * 0.71 : rest * 0.061 + 0.3, sharper).r;
    float second = far < turn ? 0.75 * smoothstep(34.0, 8.0, far) : 0.38 * smoothstep(turn, 110.0, far), first = 1.0 - second;
    // Two patterns together are paler than each alone: that would thin the lace out.
    float net = 0.5 + (mix(fine.r, scale, second) - 0.5) * inversesqrt(first * first + second * second);
    // Gusts gather the white caps, or the tile would show from above.
    float caps = clamp(swell.z * 0.95, 0.0, 1.0) * smoothstep(900.0, 150.0, far) * smoothstep(0.22, 0.62, texture(foam, world.xz * 0.0041 + 0.17).r);
    float white = max(lace(net, caps, 0.18) * 0.85, lace(net, wake.r, 0.22 * wake.r) * smoothstep(0.0, 0.08, wake.r));
    if (land.w > 0.5 && land.y > -9.0)
    {
        float out_ = -land.y;
        float rolling = pow(0.5 + 0.5 * sin(out_ * 0.95 + time * 0.55 + patches * 2.2), 5.0) * smoothstep(5.5, 0.4, out_) * 0.85;
        float surf = clamp(rolling + smoothstep(0.9, 0.05, out_ - patches * 0.6), 0.0, 1.0);
        white = max(white, lace(net, surf, 0.2) * smoothstep(0.02, 0.1, surf));
    }
    vec3 bubbles = vec3(0.82, 0.87, 0.90) * (fires + sunLight * max(dot(normalize(normal + vec3(0.0, 0.4, 0.0)), sun), 0.0) * lit + above * 0.95);
    // It scatters the light so often that an evening hardly colours it.
    bubbles = mix(bubbles, vec3(dot(bubbles, vec3(0.30, 0.55, 0.15))), 0.5);
    color = mix(color, bubbles * (0.50 + 0.56 * fine.g), clamp(white, 0.0, 1.0) * 0.88);

    vec4 mark = fromMaps(nearLight, farLight, world.xz);
    result = vec4(throughAir(color, world) * (1.0 - mark.a * 0.75) + mark.rgb * glare * 2.6, 1.0);
}
