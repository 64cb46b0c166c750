using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Tessarn.Harbour.Store;

/// <summary>Records as texts by kind and id, in one SQLite file. What a command changes is written together or not at all.</summary>
public sealed class Store : IDisposable
{
    readonly SqliteConnection connection;
    readonly SqliteCommand put, remove, begin, commit, rollback;

    /// <summary>
    /// Opens the store and has it read. One that is damaged, empty or gone is set aside, and the copy that the last sound opening
    /// left takes over, or a new store where there is none: broken servers would lock every player out.
    /// </summary>
    public static void Open(string? file, Action<Store> read, Action<string> tell)
    {
        while (true)
        {
            var isEmpty = file != null && new FileInfo(file) is not { Exists: true, Length: > 0 };
            if (isEmpty && File.Exists(file + Copy)) SetAside(file!, "nothing is in it", tell);
            var isNew = file == null || !File.Exists(file);
            Store? store = null;
            try
            {
                store = new(file);
                read(store);
                if (file != null) store.KeepCopy(file + Copy, tell);
                return;
            }
            catch (Exception fault) when (!isNew && (fault is JsonException || IsDamage(fault)))
            {
                store?.Dispose();
                SetAside(file!, fault.Message, tell);
            }
        }
    }

    static void SetAside(string file, string fault, Action<string> tell)
    {
        var aside = $"{file}.damaged-{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}";
        foreach (var part in (ReadOnlySpan<string>)["", "-wal", "-shm"])
            if (File.Exists(file + part)) File.Move(file + part, aside + part);
        var hasCopy = File.Exists(file + Copy);
        if (hasCopy) File.Move(file + Copy, file);
        tell($"{file} is damaged ({fault}) and was set aside as {aside}; {(hasCopy ? "its last copy takes over" : "a new one begins")}");
    }

    const string Copy = ".copy";

    /// <summary>Most of the others stand in the way of a store that may be sound: a full disk shows as a failed writing, too.</summary>
    static bool IsDamage(Exception fault)
    {
        const int Busy = 5, Locked = 6, NoMemory = 7, ReadOnly = 8, Disk = 10, Full = 13, CantOpen = 14, Unreadable = 266, CutShort = 522;
        if (fault is not SqliteException told) return false;
        return told.SqliteErrorCode is not (Busy or Locked or NoMemory or ReadOnly or Disk or Full or CantOpen)
            || told.SqliteExtendedErrorCode is Unreadable or CutShort;
    }

    /// <summary>Reads every page on its way, so it also finds what nobody has asked for yet.</summary>
    void KeepCopy(string copy, Action<string> tell)
    {
        try
        {
            File.Delete(copy + ".new");
            using var vacuum = Command("VACUUM INTO $file", "$file");
            vacuum.Parameters[0].Value = copy + ".new";
            vacuum.ExecuteNonQuery();
            File.Move(copy + ".new", copy, overwrite: true);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException || (fault is SqliteException && !IsDamage(fault)))
        {
            tell($"No copy of the store could be kept: {fault.Message}");
        }
    }

    /// <param name="file">Null keeps everything in memory.</param>
    public Store(string? file)
    {
        if (file != null) OwnFolder.Make(Path.GetDirectoryName(Path.GetFullPath(file))!);
        // Seconds that each statement waits for another program that holds the file. It seldom lets go soon, and a player waits meanwhile.
        const int Patience = 1;
        connection = new(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false, DefaultTimeout = Patience }.ToString());
        connection.Open();
        try
        {
            // A write-ahead log that is not forced to disk each time outlives the end of the process, which is what is asked for. It is
            // nobody else's, so it needs no shared index: a full disk has no room for one.
            // With row ids: without them each look for a key reads whole records on its way.
            Run("PRAGMA locking_mode=EXCLUSIVE; PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL;"
                + "CREATE TABLE IF NOT EXISTS record(kind TEXT, id TEXT, data TEXT NOT NULL, PRIMARY KEY(kind, id))");
            // One that a backup has put back beside a later log may read well, and yet refuse each writing or mix up records.
            // An index can be made anew. Other pages may hold anything by then: the last copy is better, where there is one.
            if (Fault() != null)
            {
                const int Malformed = 11;
                Run("REINDEX");
                if (Fault() is { } fault && File.Exists(file + Copy)) throw new SqliteException(fault, Malformed);
            }
        }
        catch
        {
            // On Windows an open file can't be set aside.
            connection.Dispose();
            throw;
        }
        put = Command("INSERT INTO record(kind, id, data) VALUES($kind, $id, $data) ON CONFLICT DO UPDATE SET data = excluded.data", "$kind", "$id", "$data");
        remove = Command("DELETE FROM record WHERE kind = $kind AND id = $id", "$kind", "$id");
        (begin, commit, rollback) = (Command("BEGIN IMMEDIATE"), Command("COMMIT"), Command("ROLLBACK"));
    }

    void Run(string text)
    {
        using var command = Command(text);
        command.ExecuteNonQuery();
    }

    string? Fault()
    {
        using var check = Command("PRAGMA integrity_check(1)");
        return check.ExecuteScalar() is string found and not "ok" ? found : null;
    }

    public IEnumerable<(string Id, string Data)> ReadAll(string kind)
    {
        using var all = Command("SELECT id, data FROM record WHERE kind = $kind ORDER BY id", "$kind");
        all.Parameters[0].Value = kind;
        using var rows = all.ExecuteReader();
        while (rows.Read()) yield return (rows.GetString(0), rows.GetString(1));
    }

    public string? Read(string kind, string id)
    {
        using var one = Command("SELECT data FROM record WHERE kind = $kind AND id = $id", "$kind", "$id");
        (one.Parameters[0].Value, one.Parameters[1].Value) = (kind, id);
        return (string?)one.ExecuteScalar();
    }

    /// <summary>Writes all changes in one transaction; a null text removes the record.</summary>
    public void Write(IEnumerable<(string Kind, string Id, string? Data)> changes)
    {
        begin.ExecuteNonQuery();
        try
        {
            foreach (var (kind, id, data) in changes)
            {
                var command = data == null ? remove : put;
                (command.Parameters[0].Value, command.Parameters[1].Value) = (kind, id);
                if (data != null) command.Parameters[2].Value = data;
                command.ExecuteNonQuery();
            }
            commit.ExecuteNonQuery();
        }
        catch
        {
            // A full disk ends the transaction by itself, and its fault is the one to tell.
            try { rollback.ExecuteNonQuery(); }
            catch (SqliteException) { }
            throw;
        }
    }

    public void Dispose()
    {
        foreach (var command in new[] { put, remove, begin, commit, rollback }) command.Dispose();
        connection.Dispose();
    }

    SqliteCommand Command(string text, params string[] parameters)
    {
        var command = connection.CreateCommand();
        command.CommandText = text;
        foreach (var name in parameters) command.Parameters.Add(name, SqliteType.Text);
        return command;
    }
}
