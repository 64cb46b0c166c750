using Microsoft.Data.Sqlite;

namespace Tessarn.Harbour.Store;

/// <summary>Records as texts by kind and id, in one SQLite file. What a command changes is written together or not at all.</summary>
public sealed class Store : IDisposable
{
    readonly SqliteConnection connection;
    readonly SqliteCommand put, remove, begin, commit, rollback;

    /// <param name="file">Null keeps everything in memory.</param>
    public Store(string? file)
    {
        if (file != null) Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        connection = new(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false }.ToString());
        connection.Open();
        // A write-ahead log that is not forced to disk each time outlives the end of the process, which is what is asked for.
        Command("PRAGMA journal_mode=WAL; PRAGMA synchronous=NORMAL; CREATE TABLE IF NOT EXISTS record(kind TEXT, id TEXT, data TEXT NOT NULL, PRIMARY KEY(kind, id)) WITHOUT ROWID").ExecuteNonQuery();
        put = Command("INSERT INTO record(kind, id, data) VALUES($kind, $id, $data) ON CONFLICT DO UPDATE SET data = excluded.data", "$kind", "$id", "$data");
        remove = Command("DELETE FROM record WHERE kind = $kind AND id = $id", "$kind", "$id");
        (begin, commit, rollback) = (Command("BEGIN IMMEDIATE"), Command("COMMIT"), Command("ROLLBACK"));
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
            rollback.ExecuteNonQuery();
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
