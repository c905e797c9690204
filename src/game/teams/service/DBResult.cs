/*
 * Carries the outcome of an operation as an error code, alone or with one or two pieces of data.
 * The short constructors stand for success and set None; a failure has to name its code.
 */
namespace Glintmoor.Game.Teams.Service;

/// <summary>
/// None must stay first: its value is 0, so a default DBResult reads as a success.
/// </summary>
public enum DBErrorCode
{
    None, NotInitialized, InvalidInput, NotImplemented, AlreadyExistUID, NotExistChatID, NotExistChatMessageID,
    NoChatMessageProvided, NotExistTeamID, TeamIsFull, NotExistUserID, PendingJoinRequest, AlreadyHasJoinedTeam,
    ChatTypeMismatch, AlreadySendHeart, ReachMaxHeartSendCount, NoAuthority, NotExistMemberID, UserNotJoinTeam,
    LevelIsNotEnough, NoInternetConnection, NotAwaitingUser, TransactionFail, InappropriateParameter, KickedMemberID,
    ServerError, UnknownError,
}

/// <summary>How an operation ended. Only `error` tells whether it succeeded, never the data.</summary>
public readonly record struct DBResult(DBErrorCode error = DBErrorCode.None)
{
    public override string ToString() => $"DBResult error:{error}";
}

public readonly record struct DBResult<T>(DBErrorCode error, T data)
{
    public DBResult(T data) : this(DBErrorCode.None, data) { }
    /// <summary>
    /// Leaves the data out, so a logged result shows its code and nothing of its contents.
    /// </summary>
    public override string ToString() => $"DBResult error:{error}";
}

public readonly record struct DBResult<T1, T2>(DBErrorCode error, T1 data1, T2 data2)
{
    public DBResult(T1 data1, T2 data2) : this(DBErrorCode.None, data1, data2) { }
    public override string ToString() => $"DBResult error:{error}";
}
