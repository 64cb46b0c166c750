using System.IO.Compression;
using System.Security.Cryptography;
using System.Text;

namespace Tessarn.Shared.Base.Spare;

/// <summary>What else can be packed, and a cipher.</summary>
public static class MoreSecureTools
{
    extension(SecureTools)
    {
        public static void CompressFileLZMA(string inFile, string outFile) =>
            File.WriteAllBytes(outFile, SecureTools.CompressLZMA(File.ReadAllBytes(inFile)));

        public static byte[] GzipDecompress(byte[] inData)
        {
            using var stream = new GZipStream(new MemoryStream(inData), CompressionMode.Decompress);
            using var unpacked = new MemoryStream();
            stream.CopyTo(unpacked);
            return unpacked.ToArray();
        }

        public static string byteToHexStr(byte[]? bytes) => bytes == null ? "" : Convert.ToHexStringLower(bytes);
        public static byte[] HexToByte(string msg) => Convert.FromHexString(msg);

        /// <summary>Hides a text from a casual look only: equal texts look equal.</summary>
        public static string AESEncrypt(string plainText)
        {
            using var aes = Cipher();
            return SecureTools.byteToHexStr(aes.EncryptEcb(Encoding.UTF8.GetBytes(plainText), PaddingMode.PKCS7));
        }

        public static string Decrypt(string toDecrypt)
        {
            using var aes = Cipher();
            return Encoding.UTF8.GetString(aes.DecryptEcb(SecureTools.HexToByte(toDecrypt), PaddingMode.PKCS7));
        }
    }

    static byte[] key => MD5.HashData(Encoding.UTF8.GetBytes(SecureTools.PassPhrase));

    static Aes Cipher()
    {
        var aes = Aes.Create();
        aes.Key = key;
        return aes;
    }
}
