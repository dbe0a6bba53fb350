namespace Vorn.Core;

/// <summary>The language that the program is made for; <see cref="MultiLanguageManager"/> has the one that it speaks.</summary>
public static class LanguageManager
{
    public enum LanguageType
    {
        ZH_CN,
        KO,
    }

    public static int UsingLanguage => (int)LanguageType.ZH_CN;
}
