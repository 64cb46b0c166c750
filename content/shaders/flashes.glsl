// Gun flashes and fires: place and reach, colour.
uniform vec4 flashes[4];
uniform vec3 flashColors[4];
