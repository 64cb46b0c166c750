// The light of the scene and what the air does to it.
uniform vec3 eye, sun, sunLight;
uniform vec3 ambient[6];    // from right, left, above, below, ahead and behind
uniform sampler2D dome;     // the whole sky as a disc, as SkyFormat lays it out
uniform vec2 domeTurn;      // sine and cosine of the way the sky is turned
uniform float clarity;      // 1 / the distance over which most light is lost
uniform float time;

float fifth(float x) { x = clamp(x, 0.0, 1.0); float y = x * x; return y * y * x; }

vec3 turned(vec3 way) { return vec3(way.x * domeTurn.y - way.z * domeTurn.x, way.y, way.x * domeTurn.x + way.z * domeTurn.y); }

vec3 skyAt(vec3 way, float blur)
{
    way = turned(vec3(way.x, max(way.y, 0.0), way.z));
    return textureLod(dome, way.xz / (1.0 + way.y) * SkyFormat_DomeScale + 0.5, blur).rgb;
}

vec3 ambientFor(vec3 normal)
{
    vec3 share = normal * normal;
    return share.x * (normal.x > 0.0 ? ambient[0] : ambient[1])
        + share.y * (normal.y > 0.0 ? ambient[2] : ambient[3])
        + share.z * (normal.z > 0.0 ? ambient[4] : ambient[5]);
}

// Clouds and trees are pairs of pictures, filmed under light from right, left and above, and from below, ahead and behind.
float litFrom(vec3 towards, vec4 first, vec4 second)
{
    vec3 share = towards * towards;
    return share.x * (towards.x > 0.0 ? first.r : first.g)
        + share.y * (towards.y > 0.0 ? first.b : second.r)
        + share.z * (towards.z > 0.0 ? second.g : second.b);
}

vec3 haze(vec3 way) { return skyAt(normalize(vec3(way.x, 0.035, way.z)), 5.0); }

// Far things take the colour of the sky behind them: the sea melts into it in every light.
vec3 throughAir(vec3 color, vec3 place)
{
    vec3 way = place - eye;
    float far = length(way);
    return mix(color, haze(way / far), 1.0 - exp(-pow(far * clarity, 1.25)));
}
