using System.Text.Json;
using System.Text.Json.Serialization;
using Glintmoor.Engine;

namespace Glintmoor.Game.Monetization.Ads;

/// <summary>A place where interstitials may show, and how many seconds after the last advertisement.</summary>
public sealed record InterstitialZone(
    string Name, [property: JsonConverter(typeof(JsonStringEnumConverter))] InterstitialZone.WHEN When, int Interval)
{
    public enum WHEN { NONE, IN, OUT }

    public bool IsStatusMatch(string name, WHEN when) => Name == name && When == when;
}

/// <summary>One advertisement unit.</summary>
public sealed record Order(string adNetwork, AdManager.AdType adType, string primaryKey);

public static class Promotion
{
    /// <summary>The advertisement units that the game has, and the zones in which interstitials may show.</summary>
    public sealed class Configuration
    {
        const string ZoneKey = "InterstitialZone";
        static readonly JsonSerializerOptions reading = new()
        {
            PropertyNameCaseInsensitive = true,
            Converters = { new JsonStringEnumConverter() },
        };

        public string mediation { get; set; } = "";
        public string? mediationKey { get; set; }
        public List<Order> order { get; set; } = [];
        [JsonIgnore] public InterstitialZone[] zoneList { get; private set; } = [];

        /// <summary>Null if the game has no configuration, or one that can't be read.</summary>
        public static Configuration? GetConfig()
        {
            if (Read<Configuration>(Resources.Text("adconfig.android")) is not { } config) return null;
            config.UpdateZoneList();
            return config;
        }

        // The preferences keep a copy, renewed by each new version.
        void UpdateZoneList()
        {
            if (Profile.IsVersionChanged || !Preferences.HasKey(ZoneKey)) Preferences.SetString(ZoneKey, Resources.Text(ZoneKey) ?? "");
            zoneList = Read<InterstitialZone[]>(Preferences.GetString(ZoneKey)) ?? [];
            Debugger.Assert(zoneList.Length > 0, "Configuration.LoadZoneList zone is null or empty!!");
        }

        static T? Read<T>(string? text)
        {
            try { return string.IsNullOrEmpty(text) ? default : JsonSerializer.Deserialize<T>(text, reading); }
            catch (JsonException e)
            {
                Debugger.Error("AdManager.LoadFromJson JsonSerializationException : " + e.Message);
                return default;
            }
        }

        public InterstitialZone? GetZoneByCondition(string name, bool isEnter) =>
            Array.Find(zoneList, z => z.IsStatusMatch(name, isEnter ? InterstitialZone.WHEN.IN : InterstitialZone.WHEN.OUT));

        public bool IsMatchCondition(string name, bool isEnter) => GetZoneByCondition(name, isEnter) != null;

        /// <summary>The units of a type and, if one is given, of a network. Null if there are none.</summary>
        public List<Order>? GetOrdersByFilter(AdManager.AdType type, string? network = null) =>
            order.FindAll(o => o.adType == type && (network == null || o.adNetwork == network)) is { Count: > 0 } found ? found : null;

        /// <summary>Returns "success", or names the first unit whose network isn't the one in `mediation`.</summary>
        public string Validate() =>
            order.Find(o => o.adType != AdManager.AdType.NONE && o.adNetwork != mediation.ToLowerInvariant()) is { } odd
                ? $"Error: Order AdType:{odd.adType}, Network:{odd.adNetwork}, Mediation:{mediation} order's network must be equal to mediation!"
                : "success";
    }
}
