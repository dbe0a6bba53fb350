namespace Vorn.Core;

/// <summary>The build's base language. <see cref="MultiLanguageManager"/> has the language currently in use.</summary>
public static class LanguageManager
{
    public enum LanguageType
    {
        ZH_CN,
        KO,
    }

    public static int UsingLanguage => (int)LanguageType.ZH_CN;
}
