namespace Tessarn.Game.Services.Spare;

/// <summary>Has big pictures drawn before a screen shows them: the first look at one holds up its frame.</summary>
public sealed class TextureManager : KVSingleton<TextureManager>
{
    TextureLoader? tl;

    public void Init() => tl = ResourceLoader.CreateAndInitObject("TL-Prefabs/TextureLoader", null)?.Get<TextureLoader>();
    public void LoadAllTexture() => tl.OrNull()?.LoadAllTexture();
}

public sealed class TextureLoader : Component
{
    /// <summary>The pictures' resource names.</summary>
    public List<string> textures = [];
    public Dictionary<string, TexturePreLoad> texDic { get; private set; } = [];

    protected override void Wake() => texDic = textures.ToDictionary(static name => name, static name => new TexturePreLoad(name));

    /// <summary>Loads a listed picture once; one that failed is tried again.</summary>
    public void LoadTexture(string texName)
    {
        if (texDic.TryGetValue(texName, out var texture) && !texture.isLoaded)
            texture.isLoaded = Stage.Interface.Pictures.Picture(texture.texName) != null;
    }

    /// <summary>One in a frame, so that none is long.</summary>
    public void LoadAllTexture()
    {
        Run(Load());
        IEnumerator<Wait> Load()
        {
            foreach (var name in textures)
            {
                yield return Wait.NextFrame;
                LoadTexture(name);
            }
        }
    }
}

/// <summary>A picture that is drawn ahead.</summary>
public sealed class TexturePreLoad(string name)
{
    public readonly string texName = name;
    public bool isLoaded;
}
