// What ships and shells leave on the water: foam, milky water or, below zero, shade, and slopes.
in vec2 at, aft, world;
in vec4 what;
out vec4 result;
uniform sampler2D foam, shipWaves;

float bell(float x) { return exp(-x * x); }

// A ship's foam along the path that it has run. `at` is aside from the path and behind the stem, in units.
vec4 wake(float strength, float beam, float length_)
{
    float patches = texture(foam, world * 0.041).r, wide = texture(foam, world * 0.013 + 0.21).r, fine = texture(foam, world * 0.11 + 0.4).r;
    // q counts lengths of the ship: 0 at the stem, 1 at the stern.
    float side = abs(at.x), q = at.y / length_, begun = step(0.0, at.y);
    float bow = 1.0 - pow(max(1.0 - q / 0.42, 0.0), 1.75), quarter = 1.0 - 0.55 * pow(clamp((q - 0.66) / 0.34, 0.0, 1.0), 2.0);
    float hull = 0.5 * beam * (q < 0.42 ? bow : q > 0.66 ? quarter : 1.0);
    if (q > 1.0 || q < 0.0) hull = 0.0;

    // Foam that clings to the side, strongest at the stem and the quarter.
    float cling = 0.028 * length_ * (0.35 + 0.9 * smoothstep(0.0, 0.25, q) * smoothstep(1.2, 0.4, q) + 0.5 * smoothstep(0.7, 1.0, q));
    float along = 0.55 + 0.5 * smoothstep(0.25, 0.02, q) + 0.3 * smoothstep(0.6, 1.0, q);
    float white = exp(-max(side - hull, 0.0) / cling * 1.6) * step(q, 1.02) * along * begun;

    // The feather leaves the stem, runs out and breaks; it is softer inside.
    float e = (side - 0.018 * length_ - 0.146 * length_ * pow(max(q, 0.0), 0.92)) / (0.010 * length_ + 0.055 * length_ * pow(max(q, 0.0), 0.7));
    white += exp(-e * e * (e > 0.0 ? 2.6 : 0.75)) * exp(-q * 1.25) * 1.15 * begun * (0.45 + 0.9 * patches);
    float stern = q - 0.80;
    if (stern > 0.0)
    {
        e = (side - hull * 0.9 - 0.275 * beam * step(1.0, q) - 0.17 * stern * length_) / (0.012 * length_ + 0.05 * length_ * sqrt(stern));
        white += exp(-e * e * 1.5) * exp(-stern * 1.5) * 0.75 * (0.4 + wide);
    }

    // Churned water astern. White lace over turquoise makes it; a solid white road kills it.
    float t = max(q - 0.97, 0.0), behind = step(0.97, q), half_ = beam * (0.36 + 0.30 * pow(t, 0.55));
    float core = smoothstep(half_ * 1.08, half_ * 0.72, side + (wide - 0.5) * beam * 0.35) * behind;
    float rim = bell((side - half_ * 0.86) / (0.16 * beam + 0.02 * length_ * t)) * behind;
    float drawn = texture(foam, vec2(at.x / (1.7 * beam) + 0.13 * sin(at.y / (1.3 * beam)), at.y / (7.0 * beam))).r * 0.6
        + texture(foam, vec2(at.x / (0.8 * beam) + 0.3, at.y / (3.1 * beam))).r * 0.4;
    white += core * (exp(-t * 4.5) * 0.55 + 0.62 * exp(-t * 0.62)) * (0.22 + 1.05 * drawn * (0.5 + 0.5 * patches) + 0.15 * fine)
        + rim * exp(-t * 0.55) * 0.50 * (0.25 + wide);
    float milk = core * exp(-t * 0.75) + white * 0.30;

    vec2 inWaves = vec2(side / (Wash_WavesAside * length_), at.y / (Wash_WavesAft * length_));
    vec4 waves = texture(shipWaves, clamp(inWaves, 0.0, 0.999));
    float there = smoothstep(0.0, 0.08, q) * (1.0 - core * 0.8) * smoothstep(6.0, 4.5, q);
    vec2 slope = (waves.xy - 0.5) * vec2(sign(at.x), 1.0) * there, back = normalize(aft);
    white += waves.a * smoothstep(2.6, 0.3, q) * 0.55 * there * (0.3 + patches);
    white *= smoothstep(6.2, 4.6, q);
    milk *= smoothstep(6.2, 4.6, q);
    return vec4(min(white, 1.3), milk, (vec2(-back.y, back.x) * slope.x + back * slope.y) * 0.5) * strength;
}

// Where a hull meets the sea: a thin line of foam, and the dark of its wet side. `at` is to starboard and ahead of its middle.
// One outline for all ships, narrowed at bow and stern as a usual HullForm is at the water.
vec4 rim(float afloat, float beam, float length_)
{
    const float stem = 0.93;   // it leans forward above the water
    float t = clamp((at.y / length_ + 0.5) / stem, 0.0, 1.0), ends = max(abs(at.y / length_ + 0.5 - stem * 0.5) - stem * 0.5, 0.0) * length_;
    float half_ = 0.5 * beam * (t > 0.56 ? 1.0 - pow((t - 0.56) / 0.44, 1.65) : 1.0 - 0.8 * pow(max(0.34 - t, 0.0) / 0.34, 2.2));
    float off = length(vec2(max(abs(at.x) - half_, 0.0), ends)), coarse = fwidth(at.x);
    float white = bell(off / max(0.09 + 0.035 * beam, 0.65 * coarse)) * (0.6 + 0.5 * texture(foam, world * 0.11 + 0.4).r) * min(1.0, 0.2 / coarse);
    return vec4(white, -0.75 * exp(-off / 0.30), 0.0, 0.0) * afloat;
}

// A disc of foam that opens into a ring; its age runs from 0 to 1.
vec4 splash(float strength, float age)
{
    float from = length(at), radius = mix(0.35, 0.86, sqrt(age));
    float ring = bell((from - radius) / (0.10 + 0.08 * age)), disc = smoothstep(radius, radius * 0.35, from);
    float patches = 0.45 + 0.8 * texture(foam, world * 0.11 + 0.4).r;
    float white = (ring * 0.95 + disc * mix(1.2, 0.55, age)) * (1.0 - age * age) * patches * smoothstep(1.0, 0.85, from);
    vec2 slope = at / max(from, 0.01) * sin((from - radius) * 22.0) * bell((from - radius) * 5.0) * 0.22 * (1.0 - age) * smoothstep(1.0, 0.8, from);
    return vec4(white * strength, disc * (1.0 - age) * strength * 0.9, slope);
}

// A torpedo's line of bubbles, from its head to its end: white without a gap at first, then it spreads, breaks up and sinks.
vec4 trail()
{
    float left = 1.0 - at.y, white = bell(at.x * mix(1.6, 2.6, left)) * smoothstep(1.0, 0.7, abs(at.x)) * left;
    return vec4(white * mix(0.25 + 0.9 * texture(foam, world * 0.11 + 0.4).r, 1.5, left * left), white * 0.8, 0.0, 0.0);
}

void main()
{
    int kind = int(what.x + 0.5);
    if (kind == FoamKind_Wake) result = wake(what.y, what.z, what.w);
    else if (kind == FoamKind_Splash) result = splash(what.y, what.z);
    else if (kind == FoamKind_Rim) result = rim(what.y, what.z, what.w);
    else result = trail();
}
