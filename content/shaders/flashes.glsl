// Gun flashes and fires: place and reach, colour. `ScenePainter.Flashes` says how many.
uniform vec4 flashes[4];
uniform vec3 flashColors[4];
