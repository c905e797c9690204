using System.Text.Json;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;

namespace Glintmoor.Game.Attic.Legacy;

/// <summary>Asks the player to wait, with a dimmed screen, a turning circle and a text. Its parts are made for a screen one unit wide.</summary>
public sealed class MessageBlock : Component
{
    const float MessagePart = .0225f, Fade = .3f;

    public required Visual circle { get; init; }
    public required Label message { get; init; }
    public required Visual plane { get; init; }
    public float fadeTarget { get; set; } = .5f;

    public string Text { get => message.Text; set => message.Text = value; }
    public void SetPlaneColor(Color color) => plane.Tint = color;

    public void Show(Camera cam)
    {
        Object.Active = true;
        Object.SetParent(cam);
        plane.FadeIn(Fade, fadeTarget);
        circle.Round(28, 60, false);
        Object.Position = default;
        UpdateScale(cam);
    }

    public void UpdateScale(Camera cam)
    {
        var size = Scene.GetCameraSizeInWorldSpace(cam);
        circle.UniformScale = size.X;
        message.UniformScale = size.X * MessagePart;
        message.Position = new(0, -.15f * size.X);
        plane.Scale = size;
    }

    /// <summary>Disappears at once. `plane` has no time to fade, as the whole object is switched off.</summary>
    public void Hide()
    {
        plane.FadeOut(Fade, false);
        Object.Active = false;
    }
}

/// <summary>Makes a widget from the class that handles it: <c>Widget.Create&lt;LanternHandler&gt;()</c> takes the template "widgets/Lantern".</summary>
public static class Widget
{
    public static T? Create<T>() where T : class
    {
        var name = "widgets/" + typeof(T).Name.Replace("Handler", "");
        if (!Templates.Has(name))
        {
            Log.Error($"There is no widget template '{name}'.");
            return null;
        }
        if (Templates.Make(name, null)?.Get<T>() is { } made) return made;
        Log.Error("Widget.Create Fail : " + typeof(T).FullName);
        return null;
    }
}

/// <summary>Lists the scenes and popups that belong to each engine scene.</summary>
public sealed record SceneGraph(SceneGraph.EngineScene[] uScenes)
{
    const string Resource = "SceneGraph";

    public sealed record EngineScene(string name, string[] scenes, string[] popups);

    public static SceneGraph? Get
    {
        get
        {
            if (!Resources.Has(Resource) || Resources.Text(Resource) is not { } text)
            {
                Log.Error("SceneGraph.txt is not exist");
                return null;
            }
            try { return Json.Read<SceneGraph>(text); }
            catch (JsonException e)
            {
                Log.Error($"SceneGraph JsonDeserializationException : {e.Message} on Line:{e.LineNumber}  Col:{e.BytePositionInLine}");
                return null;
            }
        }
    }
}
