using System.Text;
using System.Text.Json;
using Glintmoor.Engine;

namespace Glintmoor.Services.Foundation;

/// <summary>A part of the services, in a folder of its own.</summary>
public interface IService
{
    IEnumerable<(string Path, Answer Answer)> Paths { get; }
}

/// <summary>
/// Gives what is sent back: a text, a <see cref="Reply"/>, or anything else as JSON; a Task of object for an answer that
/// comes later. Answers are made one after another, and what each of them has stored is on the disk before it leaves.
/// </summary>
public delegate object? Answer(Call call);

/// <summary>A request, unpacked.</summary>
public sealed record Call(string Method, string Path, string Query, IReadOnlyDictionary<string, string> Headers, byte[] Body)
{
    public string Text => Encoding.UTF8.GetString(Body);

    public T Read<T>() where T : class
    {
        try { return Json.Read<T>(Text) ?? throw new Refusal(Refusal.BadInput); }
        catch (JsonException) { throw new Refusal(Refusal.BadInput); }
    }
}

public sealed record Reply(int Status, string Type, byte[] Body)
{
    public static Reply NotFound { get; } = new(404, "text/plain", []);

    /// <summary>An error status would hide the reason from the game, so what a service refuses is an answer like any other.</summary>
    public static Reply Of(object? answer) => answer switch
    {
        Reply reply => reply,
        string text => new(200, "text/plain", Encoding.UTF8.GetBytes(text)),
        _ => new(200, "application/json", Encoding.UTF8.GetBytes(Json.Write(answer))),
    };
}

public sealed record Result(string result, string reason = "")
{
    public static Result Success { get; } = new("success");
    public static Result Failure(string reason) => new("failure", reason);
}

/// <summary>Ends an answer with "failure" and the reason.</summary>
public sealed class Refusal(string reason) : Exception(reason)
{
    public const string BadInput = "Invalid input";

    /// <summary>The game closes when it reads this, so it's only the answer to a session key that these services can't have made.</summary>
    public const string BadKey = "Invalid authentication credentials";
}
