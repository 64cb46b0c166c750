// Brings a picture that is smaller than its window to its full size.
in vec2 at;
out vec4 result;
uniform sampler2D picture;
uniform vec2 pixel;
vec4 beside(float x, float y) { return textureLod(picture, at + pixel * vec2(x, y), 0.0); }

// Enlarging blurs: what differs from its surroundings is drawn stronger, but nothing beyond them, or edges would shine.
void main()
{
    const float strength = 0.6;
    vec4 here = beside(0.0, 0.0), left = beside(-1.0, 0.0), right = beside(1.0, 0.0), above = beside(0.0, 1.0), below = beside(0.0, -1.0);
    vec4 low = min(here, min(min(left, right), min(above, below))), high = max(here, max(max(left, right), max(above, below)));
    result = clamp(here + strength * (here - 0.25 * (left + right + above + below)), low, high);
}
