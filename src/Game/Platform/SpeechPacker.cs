using Concentus;
using Concentus.Enums;
using Tessarn.Engine.Sound;
using Tessarn.Shared.Protocol;

namespace Tessarn.Game.Platform;

/// <summary>Packs what the microphone hears, except silence and what the own loudspeaker says.</summary>
sealed class SpeechPacker(float volume, RadioLine line)
{
    const int Frame = Speech.Rate / 50, Bitrate = 24000;
    /// <summary>What is not so many times louder than the noise around is no speech.</summary>
    const float AboveNoise = 3;
    /// <summary>The noise rises slowly with each frame, so that a fan is taken for it in the end; speech pauses before.</summary>
    const float Faintest = 0.001f, Rise = 1.005f;
    /// <summary>Frames: the silence that belongs to what was said, the rest after the team was louder, and the soft begin of a word.</summary>
    const int Pause = 15, Rest = 13, Onset = 2;

    readonly IOpusEncoder encoder = MakeEncoder();
    readonly float[] frame = new float[Frame];
    readonly byte[] packet = new byte[VoiceLine.LongestPacket];
    readonly Queue<byte[]> unsent = new();
    int filled, silent = Pause, resting;
    float energy, noise = Faintest;

    static IOpusEncoder MakeEncoder()
    {
        var encoder = OpusCodecFactory.CreateEncoder(Speech.Rate, 1, OpusApplication.OPUS_APPLICATION_VOIP);
        (encoder.Bitrate, encoder.Complexity, encoder.SignalType) = (Bitrate, 5, OpusSignal.OPUS_SIGNAL_VOICE);
        return encoder;
    }

    public void Hear(ReadOnlySpan<float> samples)
    {
        foreach (var sample in samples)
        {
            frame[filled++] = sample * volume;
            energy += sample * sample;
            if (filled < Frame) continue;
            Pack(MathF.Sqrt(energy / Frame));
            (filled, energy) = (0, 0);
        }
    }

    void Pack(float loudness)
    {
        noise = Math.Max(Faintest, Math.Min(loudness, noise * Rise));
        silent = loudness > noise * AboveNoise ? 0 : silent + 1;
        // Most players have no headphones: the team must not hear itself.
        resting = line.Loudness > loudness ? Rest : resting - 1;
        if (resting > 0)
        {
            silent = Pause;
            unsent.Clear();
            return;
        }
        unsent.Enqueue(packet[..encoder.Encode(frame, Frame, packet, packet.Length)]);
        if (silent >= Pause)
        {
            if (unsent.Count > Onset) unsent.Dequeue();
        }
        else while (unsent.TryDequeue(out var next)) line.Send(next);
    }
}
