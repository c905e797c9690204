/*
 * Checks that the two AES front ends, Encryptor and Crypto, produce the same Base64 text and read
 * it back, and that both compressors restore their input. Encryptor gets key and IV with each
 * call, while Crypto keeps them after SetKeyIV, so that call must come first. The other tests feed
 * in a hand-padded block and try Crypto before it has a key.
 */
using System.Security.Cryptography;
using System.Text;
using Glintmoor.Engine;

namespace Glintmoor.Game.Tests.Platform;

public class CipherTests
{
    static readonly byte[] key = "0123456789abcdef"u8.ToArray();

    /// <summary>
    /// The second value is the Base64 length. Padding adds at least one byte, so "abc" fills 16
    /// bytes and gives 24 characters, while 16 letters grow to 32 bytes and give 44. Zero skips the
    /// length check.
    /// </summary>
    [Theory]
    [InlineData("", 24)]
    [InlineData("abc", 24)]
    [InlineData("sixteen letters!", 44)]
    [InlineData("Žluťoučký kůň 日本語 🦄", 0)]
    public void Both_ciphers_give_back_what_they_took(string text, int length)
    {
        using var world = new World();
        world.Run(() =>
        {
            Crypto.SetKeyIV(key);
            var first = Encryptor.Encrypt(text, key, key);
            var second = Crypto.EncryptWithAES(text);
            Assert.Equal(first, second);
            if (length > 0) Assert.Equal(length, first.Length);
            Assert.Equal(text, Encryptor.Decrypt(first, key, key));
            Assert.Equal(text, Crypto.DecryptWithAES(second));
            var bytes = Encoding.UTF8.GetBytes(text);
            Assert.Equal(bytes, Crypto.DecryptBinaryWithAES(Crypto.EncryptBinaryWithAES(bytes)));
            Assert.Equal(bytes, Convert.FromBase64String(Crypto.DecryptWithAES(Crypto.EncryptWithAES(bytes))));
            Assert.Equal(text, GZipCompressor.Decompress(GZipCompressor.Compress(text)));
            // A leading byte order mark must be gone after the round trip, so the expected text is
            // the one without it.
            Assert.Equal(text, GZipCompressor.Decompress(GZipCompressor.Compress("\uFEFF" + text)));
            Assert.Equal(text, Compresser.Unzip(Compresser.Zip(text)));
        });
    }

    /// <summary>Some peers pad by letters, not bytes, and fill the block with zeros.</summary>
    [Fact]
    public void The_padding_of_older_peers_is_read()
    {
        const string text = "žluť";
        var plain = new byte[32];
        // The four letters take six bytes, but the padding is 16 - 4 = 12 characters of value 12.
        // That makes 18 bytes, and the remaining 14 of the 32 stay zero.
        Encoding.UTF8.GetBytes(text + new string((char)12, 12)).CopyTo(plain, 0);
        using var aes = Aes.Create();
        aes.Key = key;
        Assert.Equal(text, Encryptor.Decrypt(Convert.ToBase64String(aes.EncryptCbc(plain, key, PaddingMode.None)), key, key));
    }

    [Fact]
    public void Without_its_key_a_service_is_not_asked()
    {
        using var world = new World();
        world.Run(() =>
        {
            Assert.False(Crypto.HasKey);
            Assert.Throws<InvalidOperationException>(() => Crypto.EncryptWithAES("text"));
            Assert.Equal("", PellorinRequest.DecryptResponse("bm90aGluZw=="));
        });
    }
}
