namespace Tessarn.Game.Services;

/// <summary>Texts by key, in the order in which the keys first came: the settings file and the list of downloaded content.</summary>
public sealed class SaveObject
{
    public Dictionary<string, string> saveFile = [];
}

/// <summary>
/// What the game keeps on this machine, below one folder: the settings, the list of downloaded content, the content itself.
/// A file is written beside the old one and then takes its place: whatever happens meanwhile, one of the two is whole.
/// </summary>
public sealed class FileSystem(string path)
{
    const string FileList = "fileList", ContentFolder = "data";

    static string Folder => LaunchSettings.Current.DataFolder;

    public string ConstSavePath => path;
    SaveObject? saveObj;
    bool isLoad;

    public string? Load(string key)
    {
        Read();
        return saveObj?.saveFile.GetValueOrDefault(key);
    }

    public bool Save(string key, string value)
    {
        var supposed = isLoad ? saveObj : null;
        // Another window of the game may have saved something since.
        LoadFile(ConstSavePath);
        // The stored values are there, only out of reach for now: a file with this one alone must not take their place.
        if (!isLoad) return false;
        saveObj ??= new();
        foreach (var (own, text) in supposed?.saveFile ?? []) saveObj.saveFile.TryAdd(own, text);
        saveObj.saveFile[key] = value;
        // What could not be written is not kept either: the game goes on with what it will find at its next start.
        return isLoad = WriteFiles(ConstSavePath, saveObj);
    }

    /// <summary>Keeps a value that the game has chosen itself, until something is saved: reading never writes.</summary>
    public void Suppose(string key, string value)
    {
        Read();
        if (isLoad) (saveObj ??= new()).saveFile.TryAdd(key, value);
    }

    void Read()
    {
        if (!isLoad) LoadFile(ConstSavePath);
    }

    public void LoadFile(string path)
    {
        Outlog.Debug("load byte path = " + Path.Combine(Folder, path));
        isLoad = TryRead(path, out var read);
        saveObj = read ?? saveObj;
    }

    public static bool WriteFiles(string name, object content)
    {
        try
        {
            Write(name, System.Text.Encoding.UTF8.GetBytes(JSON.Dump(content) + "\n"));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine("FileDB write Exception" + e.Message);
            return false;
        }
    }

    public bool SaveFileList(SaveObject list) => WriteFiles(FileList, list);
    public SaveObject? LoadFileList() => TryRead(FileList, out var list) ? list : null;

    /// <summary>Whether a downloaded file is here.</summary>
    public bool HasAsset(string fileName) => IsPlain(fileName) && File.Exists(Path.Combine(Folder, ContentFolder, fileName));

    /// <summary>Keeps a downloaded file. A name that would lead out of the content folder is refused.</summary>
    public bool SaveAsset(string fileName, byte[] b)
    {
        if (!IsPlain(fileName)) return false;
        Write(Path.Combine(ContentFolder, fileName), b);
        return true;
    }

    /// <summary>One table out of a downloaded bundle.</summary>
    public ConfigData? LoadFromAsset(string s, string bundleName) =>
        HasAsset(bundleName) && ResourceLoader.ReadTable(Path.Combine(Folder, ContentFolder, bundleName), s) is { } table
            ? new() { shipOutsideConfig = table }
            : null;

    public void ClearFiles()
    {
        saveObj = null;
        Delete(ConstSavePath);
    }

    /// <summary>Deletes all downloaded content, and its list with it: whatever is listed counts as being here.</summary>
    /// <returns>Whether there was any.</returns>
    public bool ClearAsset()
    {
        Delete(FileList);
        try
        {
            Directory.Delete(Path.Combine(Folder, ContentFolder), recursive: true);
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Outlog.Debug("not find asset");
            return false;
        }
    }

    static void Delete(string name)
    {
        try { File.Delete(Path.Combine(Folder, name)); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Outlog.Debug("not find asset"); }
    }

    static bool IsPlain(string name) => name.Length > 0 && name is not ("." or "..") && name.IndexOfAny(['/', '\\', ':', '\0']) < 0;

    /// <summary>False when the file can't be got at. One that is missing or malformed is read, and holds nothing.</summary>
    static bool TryRead(string name, out SaveObject? map)
    {
        map = null;
        try
        {
            using var reader = Patiently(() => new StreamReader(Path.Combine(Folder, name)));
            if (reader.ReadLine() is { } line && JSON.toClass<SaveObject>(line) is { saveFile: not null } read) map = read;
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException or System.Text.Json.JsonException) { }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"{name} can't be read: {e.Message}");
            return false;
        }
        return true;
    }

    /// <summary>Stores a file below the data folder, whole or not at all.</summary>
    internal static void Write(string name, byte[] data)
    {
        var file = Path.Combine(Folder, name);
        OwnFolder.Make(Path.GetDirectoryName(file)!);
        // The player's ids are among them.
        using (var to = OwnFolder.Write(file + ".new", FileMode.Create))
        {
            to.Write(data);
            // Otherwise a power cut may leave the new name on an empty file.
            to.Flush(flushToDisk: true);
        }
        OwnFolder.Unlock(Path.GetDirectoryName(file)!, Path.GetFileName(file));
        Patiently(() => { File.Move(file + ".new", file, overwrite: true); return true; });
    }

    /// <summary>On Windows nobody gets at a file while another program has it, if only to look for viruses. That takes a moment.</summary>
    static T Patiently<T>(Func<T> work)
    {
        const int MostTries = 50;
        for (var tries = 1; ; tries++)
            try { return work(); }
            catch (Exception e) when (OperatingSystem.IsWindows() && tries < MostTries && IsPassing(e))
            {
                Thread.Sleep(20);
            }

        static bool IsPassing(Exception e) =>
            e is UnauthorizedAccessException or IOException and not (FileNotFoundException or DirectoryNotFoundException);
    }
}

/// <summary>One configuration text out of a downloaded bundle.</summary>
public sealed class ConfigData
{
    public string shipOutsideConfig = "";
}
