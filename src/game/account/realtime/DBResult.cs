using Glintmoor.Messages.EntryProtocol;

namespace Glintmoor.Game.Account.Realtime.Drumond;

/// <summary>How an operation on the realtime backend ended, in words that the game can act on.</summary>
public enum DBErrorCode
{
    None,
    AlreadyExistUID, NotExistChatID, NotExistChatMessageID, NotExistTeamID, TeamIsFull, NotExistUserID,
    PendingJoinRequest, AlreadyHasJoinedTeam, ChatTypeMismatch, AlreadySendHeart, ReachMaxHeartSendCount,
    NoAuthority, NotExistMemberID, UserNotJoinTeam, LevelIsNotEnough,
    NoInternetConnection, TransactionFail, InappropriateParameter, KickMemberID,
}

public static class ErrorCodeExtensions
{
    /// <summary>
    /// From `AlreadyExistUID` to `TransactionFail` both enumerations have the same order. All codes that `DBErrorCode` lacks,
    /// such as those of events, become `NoInternetConnection`.
    /// </summary>
    public static DBErrorCode ToDBErrorCode(this ErrorCode error) => error switch
    {
        ErrorCode.None => DBErrorCode.None,
        ErrorCode.InappropriateParameter => DBErrorCode.InappropriateParameter,
        >= ErrorCode.AlreadyExistUID and <= ErrorCode.TransactionFail => (DBErrorCode)(error - ErrorCode.AlreadyExistUID + 1),
        ErrorCode.KickMemberID => DBErrorCode.KickMemberID,
        _ => DBErrorCode.NoInternetConnection,
    };
}

public readonly record struct DBResult(DBErrorCode error);

public readonly record struct DBResult<T>(DBErrorCode error, T data)
{
    public DBResult(T data) : this(DBErrorCode.None, data) { }
}

public readonly record struct DBResult<T1, T2>(DBErrorCode error, T1 data1, T2 data2)
{
    public DBResult(T1 data1, T2 data2) : this(DBErrorCode.None, data1, data2) { }
}
