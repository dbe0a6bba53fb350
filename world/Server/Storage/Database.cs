using Microsoft.Data.Sqlite;

namespace Vorn.Server;

/// <summary>
/// Persistent state in SQLite. A change is committed before any client is told of it, so killing the server loses nothing that
/// a player has seen. Commits don't wait for the disk: a power cut may lose the latest ones, but never damages the file.
/// World thread only.
/// </summary>
sealed class Database : IDisposable
{
    readonly SqliteConnection connection;

    /// <summary>Restores the tables' cached records if the open transaction fails. Null outside a transaction.</summary>
    Stack<Action>? undo;

    readonly Queue<Action> afterCommit = [];

    /// <exception cref="IOException">Another server is using the folder, or the file is damaged or not writable.</exception>
    public Database(string folder)
    {
        var path = Path.Combine(folder, "world.db");
        var options = new SqliteConnectionStringBuilder { DataSource = path, Pooling = false, DefaultTimeout = 1 };
        connection = new SqliteConnection(options.ToString());
        try
        {
            connection.Open();
            // The tables cache their records, so the lock is held until the server exits.
            Execute("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
            Execute("BEGIN EXCLUSIVE; COMMIT");
        }
        catch (SqliteException e)
        {
            connection.Dispose();
            throw new IOException($"The database '{path}' can't be used: {e.Message}", e);
        }
    }

    /// <summary>
    /// Commits all changes that the action makes, or none if it throws. Send messages about them afterwards. A change outside
    /// a transaction is committed by itself; a nested transaction is part of the outer one.
    /// </summary>
    public void Transaction(Action change)
    {
        if (undo != null)
        {
            change();
            return;
        }
        using var transaction = connection.BeginTransaction();
        undo = [];
        try
        {
            change();
            transaction.Commit();
        }
        catch
        {
            foreach (var restore in undo) restore();
            afterCommit.Clear();
            throw;
        }
        finally
        {
            undo = null;
        }
        while (afterCommit.TryDequeue(out var announce)) announce();
    }

    /// <summary>Runs the action once the open transaction is committed; at once if none is open.</summary>
    public void AfterCommit(Action announce)
    {
        if (undo is null) announce();
        else afterCommit.Enqueue(announce);
    }

    public void OnRollback(Action restore) => undo?.Push(restore);

    /// <param name="values">Bound to the parameters $1, $2 and so on.</param>
    public void Execute(string sql, params ReadOnlySpan<object> values)
    {
        using var command = CreateCommand(sql, values);
        command.ExecuteNonQuery();
    }

    /// <inheritdoc cref="Execute"/>
    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> readRow, params ReadOnlySpan<object> values)
    {
        using var command = CreateCommand(sql, values);
        using var reader = command.ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(readRow(reader));
        return rows;
    }

    public void Dispose() => connection.Dispose();

    SqliteCommand CreateCommand(string sql, ReadOnlySpan<object> values)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 0; i < values.Length; i++) command.Parameters.AddWithValue($"${i + 1}", values[i]);
        return command;
    }
}
