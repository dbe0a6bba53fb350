using CusProtobuf;

namespace Vorn.Server;

/// <summary>Values for the errCode of a response, where 0 is success.</summary>
static class ErrorCodes
{
    /// <summary>For every refusal that has no code of its own.</summary>
    public const int Refused = (int)EProtoErrorCode.SystemError;

    public static int RefusedUnless(bool isAccepted) => isAccepted ? 0 : Refused;
}
