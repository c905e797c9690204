/*
 * Turns a draw list into pixels. Draw copies the list's vertices and indices into two shared
 * buffers, sets the device state, then makes one device call per DrawCall. Each call goes through
 * BasicEffect, and a grey or masked one puts the `special` pixel shader on top. Develop takes the
 * same path into a render target and reads the result back. Page textures are made and refreshed
 * by Upload when a call needs them, and live on the page until Forget disposes them.
 */
using System.Numerics;
using Glintmoor.Engine;
using Glintmoor.Engine.Art;
using Microsoft.Xna.Framework.Graphics;
using XMatrix = Microsoft.Xna.Framework.Matrix;
using XRectangle = Microsoft.Xna.Framework.Rectangle;
using XVector4 = Microsoft.Xna.Framework.Vector4;

namespace Glintmoor.Window;

/// <summary>Brings a draw list onto a target: one buffer of vertices, one call per change of page, clip, mask or material.</summary>
sealed class Gpu : IDisposable
{
    /// <summary>
    /// Twenty bytes a vertex: two floats of position at 0, two of texture coordinates at 8, four
    /// colour bytes at 16. The elements of the list's VertexArray must have the same layout, as
    /// SetData sends them as they lie in memory.
    /// </summary>
    static readonly VertexDeclaration layout = new(20,
        new VertexElement(0, VertexElementFormat.Vector2, VertexElementUsage.Position, 0),
        new VertexElement(8, VertexElementFormat.Vector2, VertexElementUsage.TextureCoordinate, 0),
        new VertexElement(16, VertexElementFormat.Color, VertexElementUsage.Color, 0));

    // Grey, and a mask found by the pixel's place on the target.
    const string Shader = """
        void main()
        {
            vec4 c = texture2D(ps_s0, vTexCoord0.xy) * vFrontColor;
            if (Flags.x > 0.0) c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))) * 0.92 + 0.05 * c.a, Flags.x);
            if (Flags.y > 0.0)
            {
                vec2 at = vec2(dot(Across.xy, gl_FragCoord.xy) + Across.z, dot(Down.xy, gl_FragCoord.xy) + Down.z);
                vec2 inside = step(vec2(0.0), at) * step(at, vec2(1.0));
                float shape = texture2D(ps_s1, Place.xy + clamp(at, 0.0, 1.0) * Place.zw).a * inside.x * inside.y;
                c *= Flags.z > 0.0 ? 1.0 - shape : shape;
            }
            gl_FragColor = c;
        }
        """;

    readonly GraphicsDevice device;
    readonly BasicEffect basic;
    readonly Effect special;
    /// <summary>
    /// Without ScissorTestEnable the clip set for each call would have no effect.
    /// </summary>
    readonly RasterizerState raster = new() { CullMode = CullMode.None, ScissorTestEnable = true };
    DynamicVertexBuffer vertices;
    DynamicIndexBuffer indices;

    public Gpu(GraphicsDevice device)
    {
        this.device = device;
        basic = new BasicEffect(device) { TextureEnabled = true, VertexColorEnabled = true };
        special = Mgfx.Pixel(device, Shader, "Flags", "Across", "Down", "Place");
        vertices = new DynamicVertexBuffer(device, layout, 8192, BufferUsage.WriteOnly);
        indices = new DynamicIndexBuffer(device, IndexElementSize.ThirtyTwoBits, 12288, BufferUsage.WriteOnly);
    }

    /// <summary>The page's texture, brought up to date.</summary>
    public Texture2D Upload(Page page)
    {
        // The texture is kept on the page, so only the first upload creates one; later ones write
        // just the changed rectangles.
        if (page.Texture is not Texture2D texture)
        {
            page.Texture = texture = new Texture2D(device, page.Width, page.Height);
            // Making a texture binds it in place of the one in use, but `device` still counts on that one. Clearing the slots corrects it.
            device.Textures[0] = device.Textures[1] = null;
        }
        if (!page.HasNews) return texture;
        foreach (var news in page.TakeNews())
            texture.SetData(0, new XRectangle(news.X, news.Y, news.Width, news.Height), news.Pixels, 0, news.Pixels.Length);
        return texture;
    }

    /// <summary>
    /// For pages that are not drawn again: the disposed texture stays on the page, and Upload would
    /// still return it.
    /// </summary>
    public void Forget(IEnumerable<Page> pages)
    {
        foreach (var page in pages) (page.Texture as Texture2D)?.Dispose();
    }

    /// <summary>The stage stands in the middle of the target.</summary>
    public void Draw(DrawList list, in StageFit fit, bool toScreen)
    {
        if (list.IndexCount == 0) return;
        Fill(list);
        // AlphaBlend expects colours already multiplied by their alpha, which is why the shader
        // scales all four channels by the mask.
        device.BlendState = BlendState.AlphaBlend;
        // Without a depth test the order of the calls decides: a later one covers an earlier one.
        device.DepthStencilState = DepthStencilState.None;
        device.RasterizerState = raster;
        device.SamplerStates[0] = SamplerState.LinearClamp;
        device.SamplerStates[1] = SamplerState.LinearClamp;
        device.SetVertexBuffer(vertices);
        device.Indices = indices;
        // The projection's edges in stage units. With Left 100, Scale 2 and Width 840 they are -50
        // and -50 + 420 = 370, so stage x 0 lands on pixel 100.
        var left = -fit.Left / fit.Scale;
        var bottom = -fit.Bottom / fit.Scale;
        basic.Projection = XMatrix.CreateOrthographicOffCenter(
            left, left + fit.Width / fit.Scale, bottom, bottom + fit.Height / fit.Scale, -1, 1);
        foreach (ref readonly var call in list.Calls) Draw(call, fit, toScreen);
    }

    /// <summary>Draws the list into a new bitmap, which is transparent where nothing is drawn.</summary>
    public Bitmap Develop(DrawList list, in StageFit fit)
    {
        using var target = new RenderTarget2D(device, fit.Width, fit.Height, false, SurfaceFormat.Color, DepthFormat.None);
        device.SetRenderTarget(target);
        device.Clear(Microsoft.Xna.Framework.Color.Transparent);
        Draw(list, fit, toScreen: false);
        // The target has to be unbound before GetData can read it. Afterwards the back buffer is
        // current, whatever was set before.
        device.SetRenderTarget(null);
        var pixels = new byte[fit.Width * fit.Height * 4];
        target.GetData(pixels);
        return new Bitmap(fit.Width, fit.Height, pixels);
    }

    void Fill(DrawList list)
    {
        // Grows to the length of the list's array, not just to its count, so a list that grows
        // within its array needs no new buffer. This runs before Draw binds the buffers, so a
        // replaced one is never left bound.
        if (vertices.VertexCount < list.VertexCount)
        {
            vertices.Dispose();
            vertices = new DynamicVertexBuffer(device, layout, list.VertexArray.Length, BufferUsage.WriteOnly);
        }
        if (indices.IndexCount < list.IndexCount)
        {
            indices.Dispose();
            indices = new DynamicIndexBuffer(device, IndexElementSize.ThirtyTwoBits, list.IndexArray.Length, BufferUsage.WriteOnly);
        }
        // Discard lets the driver hand out fresh storage instead of waiting for draws that still
        // read the old contents.
        vertices.SetData(list.VertexArray, 0, list.VertexCount, SetDataOptions.Discard);
        indices.SetData(list.IndexArray, 0, list.IndexCount, SetDataOptions.Discard);
    }

    void Draw(in DrawCall call, in StageFit fit, bool toScreen)
    {
        // Comes before the clip check, so the page's changes are taken over even if the call draws
        // nothing.
        var texture = Upload(call.Page);
        device.ScissorRectangle = call.Clip is { } clip ? fit.ToPixels(clip) : fit.Seen;
        if (device.ScissorRectangle.Width <= 0 || device.ScissorRectangle.Height <= 0) return;
        basic.Texture = texture;
        // Must precede ApplySpecial: `special` has no vertex shader and relies on the one, with
        // its projection, that this leaves in place.
        basic.CurrentTechnique.Passes[0].Apply();
        if (call.Grey > 0 || call.Mask != null) ApplySpecial(call, fit, toScreen);
        // Bound last, because applying `special` and creating a mask's texture can both change
        // slot 0.
        device.Textures[0] = texture;
        device.DrawIndexedPrimitives(PrimitiveType.TriangleList, 0, call.FirstIndex, call.IndexCount / 3);
    }

    void ApplySpecial(in DrawCall call, in StageFit fit, bool toScreen)
    {
        var mask = call.Mask;
        // Set for unmasked calls too, since the effect keeps its values and a grey call would
        // otherwise inherit the last mask's flags.
        special.Parameters["Flags"].SetValue(new XVector4(call.Grey, mask == null ? 0 : 1, mask is { Inverse: true } ? 1 : 0, 0));
        if (mask != null)
        {
            // On the screen pixels count from the bottom, on a texture from the top.
            var toStage = toScreen
                ? new Matrix3x2(1 / fit.Scale, 0, 0, 1 / fit.Scale, -fit.Left / fit.Scale, -fit.Bottom / fit.Scale)
                : new Matrix3x2(1 / fit.Scale, 0, 0, -1 / fit.Scale, -fit.Left / fit.Scale, (fit.Height - fit.Bottom) / fit.Scale);
            // Pixel to stage first, then stage to the mask's unit square. With Scale 2 and Left
            // 100, pixel x 300 becomes stage x 150 - 50 = 100.
            var m = toStage * mask.StageToShape;
            var region = mask.Region;
            var unit = region.Page.Unit;
            var place = new XVector4(region.X * unit.X, region.Y * unit.Y, region.Width * unit.X, region.Height * unit.Y);
            // Each vector holds one column of the matrix, so the shader gets a coordinate as x *
            // M11 + y * M21 + M31.
            special.Parameters["Across"].SetValue(new XVector4(m.M11, m.M21, m.M31, 0));
            special.Parameters["Down"].SetValue(new XVector4(m.M12, m.M22, m.M32, 0));
            special.Parameters["Place"].SetValue(place);
        }
        special.CurrentTechnique.Passes[0].Apply();
        if (mask != null) device.Textures[1] = Upload(mask.Region.Page);
    }

    /// <summary>
    /// The device belongs to the caller, and page textures are left to Forget.
    /// </summary>
    public void Dispose()
    {
        vertices.Dispose();
        indices.Dispose();
        basic.Dispose();
        special.Dispose();
        raster.Dispose();
    }
}
