using Tessarn.Engine.Widgets;
using Tessarn.Game.Services;
using Tessarn.Game.Ui;

namespace Tessarn.Game.Lobby.Clan;

/// <summary>What its founder or leader decides about a clan: name, description, and who may come and stay.</summary>
public sealed class ClanForm : BasePanel
{
    public const string NoName = "You need input your legion name";

    public TextInput nameInput = null!, descInput = null!;
    public StepRow rowType = null!, rowRequired = null!, rowAfk = null!;
    public RegionRow rowRegion = null!;
    public ClanFlag badgeIcon = null!;
    public Grid rows = null!;

    /// <summary>Trophies that a clan may ask for: those that open a league.</summary>
    static List<ArenaProperty> Leagues => ShipOutsideDB.shipOutside!.arenaInfo;
    const int Types = 3;

    Written name = null!, description = null!;
    int trophiesReq;

    public int Type { get; private set; }
    public int Weeks { get; private set; } = Rules.WeeksAway;
    public int Requirement => Leagues[trophiesReq].arena;
    public string Region => rowRegion.Region;
    public string ClanName => name.Text;
    public string Description => description.Text;

    /// <summary>Why a clan can't be called or described so; null when it can.</summary>
    public string? Fault =>
        name.Text.Length == 0 ? NoName
        : description is { IsMasked: true, Text.Length: > 0 } ? "Description contains illegal characters."
        : name.IsMasked ? "Name contains illegal characters."
        : null;

    /// <param name="under">The screen that it stands on.</param>
    public void Begin(BasePanel under)
    {
        (nameInput.Limit, descInput.Limit) = (Rules.NameLength, Rules.DescriptionLength);
        (name, description) = (new(nameInput), new(descInput));
        rowRegion.Bind(under, () => badgeIcon.Region = Region);
        rowType.Bind(way => SetType((Type + way + Types) % Types), runsOn: false);
        rowRequired.Bind(way => SetRequirement((trophiesReq + way + Leagues.Count) % Leagues.Count), runsOn: false);
        // One week is left out: it would send people away who are on holiday.
        rowAfk.Bind(way => SetWeeks(Weeks + way > Rules.MostWeeksAway ? 2 : Weeks + way < 2 ? Rules.MostWeeksAway : Weeks + way), runsOn: false);
        rows.Reposition();
    }

    public void Fill(string name, string description, string region, int type, int requirement, int weeks)
    {
        (nameInput.Value, descInput.Value, rowRegion.Region) = (name, description, region);
        SetType(type);
        SetRequirement(Math.Max(0, Leagues.FindLastIndex(league => league.arena <= requirement)));
        SetWeeks(weeks);
    }

    void SetType(int type)
    {
        Type = type;
        rowType.labelValue.SetText(ClanInfo.GetPubType(type));
    }

    void SetRequirement(int index)
    {
        trophiesReq = index;
        rowRequired.labelValue.Text = Digits(Requirement);
    }

    void SetWeeks(int weeks)
    {
        Weeks = weeks;
        rowAfk.labelValue.SetText("{0} Week(s)", weeks);
    }

    /// <summary>A field that is emptied to be written anew; left empty, it has its old text again.</summary>
    sealed class Written
    {
        readonly TextInput input;
        string before = "";

        public Written(TextInput input)
        {
            this.input = input;
            input.onFocus.Clear();
            input.onFocus.Add(Follow);
        }

        public bool IsMasked { get; private set; }
        public string Text => input.IsSelected && input.Value.Length == 0 ? before : input.Value;

        void Follow(SceneObject _, bool isIn)
        {
            if (isIn) (before, input.Value) = (input.Value, "");
            else if (input.Value.Length == 0) input.Value = before;
            else
            {
                input.Value = TextTool.Instance.Filter(input.Value, out var isMasked);
                IsMasked = isMasked;
            }
        }
    }
}
