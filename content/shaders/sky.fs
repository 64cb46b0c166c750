// The sky with its sun, wherever nothing stands before it.
#include air
in vec2 at;
out vec4 result;
uniform vec3 right, up, forward;
uniform sampler2D band;     // the sky above the horizon, finer than the dome
uniform vec2 bandHeights;   // in degrees

// Kept by SkyFormat as bytes that are denser in the dark.
vec3 light(vec3 kept) { vec3 share = pow(kept, vec3(2.2)); return SkyFormat_Middle * share / (1.0001 - share); }

void main()
{
    vec2 q = at * 2.0 - 1.0;
    vec3 way = normalize(forward + right * q.x + up * q.y);
    vec3 there = turned(way);
    float height = degrees(asin(clamp(way.y, -1.0, 1.0)));
    vec3 color = vec3(0);
    if (height < bandHeights.y - 0.5)
    {
        vec2 place = vec2(atan(there.x, there.z) * 0.15915494, (bandHeights.y - height) / (bandHeights.y - bandHeights.x));
        color = light(textureLod(band, place, 0.0).rgb);
    }
    if (height > bandHeights.y - 4.0) color = mix(color, skyAt(way, 0.0), smoothstep(bandHeights.y - 4.0, bandHeights.y - 1.0, height));
    float towards = dot(way, sun);
    float disc = smoothstep(0.99985, 0.99996, towards) * 40.0 + pow(max(towards, 0.0), 900.0) * 1.2 + pow(max(towards, 0.0), 90.0) * 0.08;
    color += sunLight * disc * smoothstep(-0.01, 0.01, way.y);
    result = vec4(mix(color, haze(way), exp(-max(way.y, 0.0) * 38.0) * 0.85), 1.0);
}
