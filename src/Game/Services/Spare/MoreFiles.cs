using System.Globalization;

namespace Tessarn.Game.Services.Spare;

/// <summary>What could be kept and read besides.</summary>
public static class MoreFiles
{
    extension(TessarnFileMgr files)
    {
        public int GetControlModeNum() =>
            int.TryParse(files.LoadControlMode(), NumberStyles.Integer, CultureInfo.InvariantCulture, out var mode) ? mode : 1;
        public string? LoadVerRegion() => files.LoadByKey(TessarnFileMgr.REGION);
        public void SaveVerRegion(string s) => files.SaveKeyValue(TessarnFileMgr.REGION, s);
    }

    extension(FileSystem files)
    {
        public bool HasContainsKey(string key) => files.Load(key) != null;

        public byte[]? LoadByte(string fileName)
        {
            try { return File.ReadAllBytes(Path.Combine(LaunchSettings.Current.DataFolder, fileName)); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return null; }
        }
    }

    extension(ConfigData data)
    {
        public string GetConfig(string name) => data.shipOutsideConfig;
    }
}
