using Vorn.Engine;

namespace Vorn.Core;

public static class Help
{
    public static long GetCurrentTimeStamp() => new DateTimeOffset(App.Current.Clock.UtcNow).ToUnixTimeMilliseconds();
}
