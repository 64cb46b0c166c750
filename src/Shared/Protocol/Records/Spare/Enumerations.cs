/*
 * Gives fixed numbers to match, path point, area, service and point kinds; protobuf-net sends an
 * enum as its number, so renumbering a member changes what a peer reads.
 */
namespace Tessarn.Shared.Protocol.Records.Spare;

public enum MATCH_TYPE
{
    MATCH_TYPE_NORMAL = 0,
    MATCH_TYPE_CUSTOM = 1,
    MATCH_TYPE_CHALLENGE = 2,
}

public enum PATH_POINT_STATE
{
    /// <summary>
    /// Being zero, this is also what an unassigned PATH_POINT_STATE holds.
    /// </summary>
    PATH_POINT_DEAD = 0,
    PATH_POINT_BORN = 1,
}

public enum SERVER_AREA
{
    SA_Americas = 0,
    SA_Europe = 1,
    SA_Asia = 2,
    SA_China = 3,
}

public enum SERVICE_TYPE
{
    BATTLE_SERVICE = 0,
    MATCH_SERVICE = 1,
}

public enum TESSARN_TYPE
{
    TESSARN_BB = 0,
    TESSARN_CA = 1,
    TESSARN_DD = 2,
    TESSARN_CV = 3,
    TESSARN_SS = 4,
    TESSARN_AP = 5,
    TESSARN_AIRPORT = 6,
}

public enum THE_POINT_TYPE
{
    TPT_NONE = 0,
    TPT_CONTROL = 1,
    TPT_ESCORT = 2,
    TPT_ASSAULT = 3,
    TPT_AIRPORT = 4,
    TPT_TEAMDEATH = 5,
}
