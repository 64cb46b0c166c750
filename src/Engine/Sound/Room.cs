namespace Tessarn.Engine.Sound;

/// <summary>The sound that comes back from around (reverb): four echoes that feed each other.</summary>
static class Room
{
    static readonly int[] delays = [1557, 2237, 3011, 4127];

    public static void AddTo(float[] sound, float level, float length, bool wraps)
    {
        var dry = (float[])sound.Clone();
        var count = sound.Length / 2;
        var lines = delays.Select(static d => new float[d]).ToArray();
        var damp = new float[4];
        var fades = delays.Select(d => MathF.Pow(0.001f, d / (length * Mixer.Rate))).ToArray();
        // A loop is walked twice: the second time the room already rings with the end of the first.
        for (var round = wraps ? 0 : 1; round < 2; round++)
            for (var i = 0; i < count; i++)
            {
                // Counted on from the first round: the echoes go on where it ended.
                var time = round * count + i;
                float sum = 0, left = 0, right = 0;
                for (var k = 0; k < 4; k++)
                {
                    var back = lines[k][time % delays[k]];
                    damp[k] += 0.35f * (back - damp[k]);
                    sum += damp[k];
                    if (k % 2 == 0) left += back; else right += back;
                }
                for (var k = 0; k < 4; k++) lines[k][time % delays[k]] = dry[i * 2 + k % 2] * 0.5f + (damp[k] - sum * 0.5f) * fades[k];
                if (round == 0) continue;
                sound[i * 2] += left * level;
                sound[i * 2 + 1] += right * level;
            }
    }
}
