/*
 * Parses and orders version numbers. SemanticVersion takes three numbers out of a text and
 * compares by them alone; QarnVersion joins such a version with an optional build number and
 * picks, for each pair, a part that both sides have. The operators of both types go through
 * CompareTo. A QarnVersion with only a text can't be ordered against one with only a code, and the
 * attempt throws.
 */
using System.Data;
using System.Globalization;
using System.Text.RegularExpressions;

namespace Glintmoor.Game.Attic.Utility;

/// <summary>A version with three numbers, such as "1.4.0". Anything else in its text is ignored.</summary>
public readonly partial struct SemanticVersion : IComparable<SemanticVersion>, IEquatable<SemanticVersion>
{
    /// <summary>
    /// The text as it was given, with all that comparisons ignore: "1.4.0-beta" and "1.4.0" are
    /// equal.
    /// </summary>
    public readonly string VersionString;
    public readonly int major, minor, patch;

    public SemanticVersion(string versionString)
    {
        if (versionString == null) throw new NoNullAllowedException("Version string cannot be null!!");
        // The pattern isn't anchored, so the first match anywhere counts: "v1.10.0-beta" gives 1,
        // 10 and 0, while "1.4" has no match and throws.
        var found = ThreeNumbers().Match(versionString);
        if (!found.Success) throw new InvalidCastException("Version string is not semVer format! " + versionString);
        VersionString = versionString;
        // The groups hold only digits, so parsing fails only above int.MaxValue, with an
        // OverflowException.
        int Number(int group) => int.Parse(found.Groups[group].ValueSpan, NumberStyles.None, CultureInfo.InvariantCulture);
        (major, minor, patch) = (Number(1), Number(2), Number(3));
    }

    [GeneratedRegex(@"([0-9]+)\.([0-9]+)\.([0-9]+)")]
    private static partial Regex ThreeNumbers();

    /// <summary>
    /// Compares numbers, not letters, from major down to patch: 1.10.0 is above 1.9.3.
    /// </summary>
    public int CompareTo(SemanticVersion other) => (major, minor, patch).CompareTo((other.major, other.minor, other.patch));
    public bool Equals(SemanticVersion other) => CompareTo(other) == 0;
    public override bool Equals(object? obj) => obj is SemanticVersion other && Equals(other);
    /// <summary>
    /// Leaves out VersionString, as Equals does, because equal versions must share a hash.
    /// </summary>
    public override int GetHashCode() => HashCode.Combine(major, minor, patch);
    public override string ToString() => VersionString;

    public static bool operator ==(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) == 0;
    public static bool operator !=(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) != 0;
    public static bool operator >(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) > 0;
    public static bool operator <(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) < 0;
    public static bool operator >=(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) >= 0;
    public static bool operator <=(SemanticVersion a, SemanticVersion b) => a.CompareTo(b) <= 0;
}

/// <summary>A version as a text, as the number of its build, or both. Two versions are compared by what both of them have.</summary>
public readonly struct QarnVersion : IComparable<QarnVersion>, IEquatable<QarnVersion>
{
    public readonly SemanticVersion? semanticVersion;
    public readonly int? versionCode;

    public QarnVersion(string? versionString, int? versionCode = null)
    {
        if (versionString == null && versionCode == null) throw new NoNullAllowedException("Both cannot be null!");
        semanticVersion = versionString == null ? null : new SemanticVersion(versionString);
        this.versionCode = versionCode;
    }

    public QarnVersion(int versionCode) => this.versionCode = versionCode;

    public bool HasSemanticVersion => semanticVersion != null;
    public bool HasVersionCode => versionCode != null;

    public int CompareTo(QarnVersion other)
    {
        if (Equals(other)) return 0;
        // The codes decide if they differ, or if either side lacks a text: ("1.5.0", 7) is below
        // ("1.4.0", 8), and ("1.4.0", 7) ranks the same as 7 alone.
        if (versionCode is { } own
                && other.versionCode is { } code
                && (own != code || semanticVersion == null || other.semanticVersion == null))
            return own.CompareTo(code);
        // Reached with equal codes and two texts, or when a code is missing: ("1.4.0", 7) is below
        // "1.5.0".
        if (semanticVersion is { } version && other.semanticVersion is { } next) return version.CompareTo(next);
        // With no part in common, a text against a code throws. The 0 is left for a default value,
        // which has neither part.
        var isApart = HasSemanticVersion && other.HasVersionCode || HasVersionCode && other.HasSemanticVersion;
        return isApart ? throw new InvalidOperationException("The SemVer and the Code are not comparable!") : 0;
    }

    /// <summary>
    /// Stricter than CompareTo: both parts must match, and a missing part matches only a missing
    /// one.
    /// </summary>
    public bool Equals(QarnVersion other) => semanticVersion == other.semanticVersion && versionCode == other.versionCode;
    public override bool Equals(object? obj) => obj is QarnVersion other && Equals(other);
    public override int GetHashCode() => HashCode.Combine(semanticVersion, versionCode);

    public override string ToString() => (semanticVersion, versionCode) switch
    {
        ({ } version, null) => version.ToString(),
        ({ } version, { } code) => $"Version: {version}, BundleVersionCode: {code}",
        (null, { } code) => code.ToString(CultureInfo.InvariantCulture),
        _ => "",
    };

    public static bool operator ==(QarnVersion a, QarnVersion b) => a.CompareTo(b) == 0;
    public static bool operator !=(QarnVersion a, QarnVersion b) => a.CompareTo(b) != 0;
    public static bool operator >(QarnVersion a, QarnVersion b) => a.CompareTo(b) > 0;
    public static bool operator <(QarnVersion a, QarnVersion b) => a.CompareTo(b) < 0;
    public static bool operator >=(QarnVersion a, QarnVersion b) => a.CompareTo(b) >= 0;
    public static bool operator <=(QarnVersion a, QarnVersion b) => a.CompareTo(b) <= 0;
}
