/*
 * Reports how a service call ended: None, the enum's zero value, means success, and the generic
 * form adds data that has meaning only with None.
 */
using static Glintmoor.Game.Teams.Events.Chest.Server.DBErrorCode;

namespace Glintmoor.Game.Teams.Events.Chest.Server;

public enum DBErrorCode { None, InvalidInput, NotFoundEvent, NotFoundEventTeam, UnknownError }

public readonly record struct DBResult(DBErrorCode error = None)
{
    public override string ToString() => $"[DBResult:{error}]";
}

public readonly record struct DBResult<T>(DBErrorCode error, T data)
{
    public DBResult(T data) : this(None, data) { }
    public override string ToString() => $"[DBResult:{error}, Data:{typeof(T).Name}]";
}
