namespace Tessarn.Harbour;

/// <summary>The files that games download: packed once, listed with the checksums of the packed bytes.</summary>
sealed class ContentShelf
{
    readonly Dictionary<string, byte[]> files = [];

    public ContentShelf(string folder)
    {
        foreach (var file in Directory.EnumerateFiles(folder)) files[Path.GetFileName(file)] = SecureTools.CompressLZMA(File.ReadAllBytes(file));
        var sums = files.ToDictionary(static file => file.Key, static file => SecureTools.GenerateMD5(file.Value));
        List = JSON.Dump(new Dictionary<string, object> { ["saveFile"] = sums });
    }

    public string List { get; }

    public byte[]? Find(string name) => files.GetValueOrDefault(name);
}
