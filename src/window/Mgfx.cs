/*
 * Builds a MonoGame effect in memory from GLSL text. Pixel puts the uniform array and a name for
 * each vector before the given code, and Pack writes the result as constants, shader, parameters
 * and technique, in the order the loader reads them. The sections refer to each other by index, so
 * a change in one has to be matched in the others.
 */
using System.Text;
using Microsoft.Xna.Framework.Graphics;

namespace Glintmoor.Window;

/// <summary>
/// Packs a GLSL pixel shader into the container that MonoGame 3.8.6 loads (version 11, OpenGL), since its own compiler
/// runs on Windows only. A BasicEffect must be applied right before the shader, since its vertex shader is used.
/// </summary>
static class Mgfx
{
    const string Head = """
        #ifdef GL_ES
        precision mediump float;
        #endif
        uniform sampler2D ps_s0;
        uniform sampler2D ps_s1;
        varying vec4 vFrontColor;
        varying vec4 vTexCoord0;

        """;

    public static Effect Pixel(GraphicsDevice device, string main, params string[] vectors)
    {
        var source = new StringBuilder(Head).Append($"uniform vec4 ps_uniforms_vec4[{vectors.Length}];\n");
        // The position in `vectors` is the index in the uniform array: the third name becomes
        // ps_uniforms_vec4[2].
        for (var i = 0; i < vectors.Length; i++) source.Append($"#define {vectors[i]} ps_uniforms_vec4[{i}]\n");
        return new Effect(device, Pack(Encoding.ASCII.GetBytes(source + main + "\n\0"), vectors));
    }

    static byte[] Pack(byte[] code, string[] vectors)
    {
        // MonoGame caches effects by this key, so different code needs a different one. The names
        // count too, being part of the code.
        var key = 17;
        foreach (var b in code) key = unchecked(key * 31 + b);
        var bytes = new MemoryStream();
        // The writer picks the width from the argument's type, so the casts are part of the
        // format.
        var w = new BinaryWriter(bytes);
        w.Write("MGFX"u8);
        w.Write((byte)11);
        w.Write((byte)0);
        w.Write(key);
        WriteConstants(w, vectors.Length);
        WriteShader(w, code);
        w.Write(2 + vectors.Length);
        WriteParameter(w, 3, 7, "Texture", 0, 0);
        WriteParameter(w, 3, 7, "MaskTexture", 0, 0);
        foreach (var name in vectors)
        {
            WriteParameter(w, 1, 3, name, 1, 4);
            for (var i = 0; i < 4; i++) w.Write(0f);
        }
        WriteTechnique(w);
        w.Write("MGFX"u8);
        return bytes.ToArray();
    }

    static void WriteConstants(BinaryWriter w, int count)
    {
        w.Write(1);
        w.Write("ps_uniforms_vec4");
        w.Write((short)(16 * count));
        w.Write(count);
        for (var i = 0; i < count; i++)
        {
            // Parameters 0 and 1 are the textures, so vector i is parameter i + 2. Each takes 16
            // bytes: the third is parameter 4 at offset 32.
            w.Write(i + 2);
            w.Write((ushort)(16 * i));
        }
    }

    static void WriteShader(BinaryWriter w, byte[] code)
    {
        w.Write(1);
        w.Write(false);
        w.Write("inline");
        w.Write("main");
        w.Write(code.Length);
        // Unlike strings, a byte array is written without its length, hence the line before.
        w.Write(code);
        w.Write((byte)2);
        for (byte slot = 0; slot < 2; slot++)
        {
            w.Write((byte)0);
            w.Write(slot);
            w.Write(slot);
            w.Write(false);
            w.Write($"ps_s{slot}");
            // The parameter's index, equal to the slot: 0 is Texture, 1 is MaskTexture.
            w.Write(slot);
        }
        w.Write((byte)1);
        w.Write((byte)0);
        w.Write((byte)0);
    }

    static void WriteParameter(BinaryWriter w, byte kind, byte type, string name, byte rows, byte columns)
    {
        w.Write(kind);
        w.Write(type);
        w.Write(name);
        w.Write("");
        w.Write(0);
        w.Write(rows);
        w.Write(columns);
        w.Write(0);
        w.Write(0);
    }

    static void WriteTechnique(BinaryWriter w)
    {
        w.Write(1);
        w.Write("T");
        w.Write(0);
        w.Write(1);
        w.Write("P");
        w.Write(0);
        // No vertex shader, so the one already applied stays; the 0 after it picks the only pixel
        // shader.
        w.Write(-1);
        w.Write(0);
        w.Write(false);
        w.Write(false);
        w.Write(false);
    }
}
