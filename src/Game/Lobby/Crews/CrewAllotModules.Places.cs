using Tessarn.Engine.Input;
using Tessarn.Engine.Tweens;
using Tessarn.Engine.Widgets;
using Tessarn.Game.Lobby.Requests;
using Tessarn.Game.Services;

namespace Tessarn.Game.Lobby.Crews;

/// <summary>Who takes a place of the deck: somebody new, somebody else, or nobody.</summary>
partial class CrewAllotModules
{
    const float FlyTime = 0.25f;
    const int FlyDepth = 700;
    /// <summary>The whole hand fits into the first card, between the words and their figures: the list cuts off what stands out above.</summary>
    static readonly Vector3 InCard = new(118, -56, 0);

    /// <summary>Stands in the place of the deck while its captain chooses a successor.</summary>
    Transform? itemAllotReplace;

    void PressCell(int color, int order)
    {
        var key = GetCrewKeysByColor(color)[order];
        if (key == null)
        {
            Outlog.Debug("Has Locked");
            return;
        }
        AudioTools.Instance.PlayOE(ClickSound);
        selectOrderIndex = order;
        ShowSelectSpriteOnCell(color);
        if (key.Length == 0)
        {
            HideAllotGuide();
            ShowAllotSelect(color);
        }
        else ShowAllotChange(color, key);
    }

    /// <summary>Crew of a colour that the deck has no place for yet, with how many of each; the best first.</summary>
    List<(string Key, int Count)> GetSelectAllotCrew(int color, string current) =>
        [.. Owner.GetCrewDic().Where(owned => CrewDB.crewDic[owned.Key].color == color && owned.Key != current)
            .Select(owned => (owned.Key, Count: owned.Value - selectDeck.Count(key => key == owned.Key))).Where(static card => card.Count > 0)
            .OrderByDescending(static card => CrewDB.crewDic[card.Key].level).ThenBy(static card => CrewDB.crewDic[card.Key].man_id)];

    public void ShowAllotSelect(int color)
    {
        var panel = ShowRight("ItemAllotSelect");
        panel.Child<Label>("LabelTitle").SetText(FontDB.CREW_MENU[CrewMenu.Files]);
        BtnBindChangeEvent(panel.Child<EventTrigger>("BtnClose"), CloseRight);
        var gain = panel.Child<EventTrigger>("BtnGain");
        gain.Child<Label>("LabelBN").SetText(FontDB.CREW_MENU[CrewMenu.Recruit]);
        BtnBindChangeEvent(gain, () => masterControl.ForwardCrewItem(CrewMenu.Recruit));
        var list = panel.Child<CrewChoice>("ScrollSelect");
        list.Show(GetSelectAllotCrew(color, ""), Mount);
        ShowWayToMore();
        if (list.gridSelect.Transform.Children.FirstOrDefault() is { } first) (guideParent, guideOffset) = (first, InCard);

        void Mount(CrewCard card)
        {
            Fly(card.spriteIcon, Cell(color, selectOrderIndex), card.Key);
            ChangeSelectCellValue(color, card.Key);
            ShowNextSelectCell(color);
            // Another colour has a list of its own.
            if (list.IsAlive())
            {
                list.Refresh(GetSelectAllotCrew(color, ""));
                ShowWayToMore();
            }
            HideAllotGuide();
            if (!Owner.CheckGuideFinish(GameConfig.GUIDE_CREW)) Owner.FinishLesson(GameConfig.GUIDE_CREW);
        }

        void ShowWayToMore() => ShowButton(gain, list.IsEmpty ? "key_amber_n" : "key_n");
    }

    /// <summary>Goes on to the next free place: of the same colour, then of any.</summary>
    void ShowNextSelectCell(int color)
    {
        foreach (var next in (ReadOnlySpan<int>)[color, GRAY_INDEX, WHITE_INDEX, BLUE_INDEX])
        {
            if (GetCrewKeysByColor(next).IndexOf("") is not (>= 0 and var free)) continue;
            selectOrderIndex = free;
            ShowSelectSpriteOnCell(next);
            if (next != color) ShowAllotSelect(next);
            return;
        }
        CloseRight();
    }

    /// <summary>Puts somebody into the chosen place, or nobody.</summary>
    void ChangeSelectCellValue(int color, string value)
    {
        var place = Enumerable.Range(0, Order.Count).Where(p => Order[p] == color).ElementAt(selectOrderIndex);
        selectDeck[place] = value;
        SaveSelectDeck();
        RefreshCrewCell(selectOrderIndex, value, color);
    }

    void CloseRight()
    {
        ShowCrewProperty();
        DisabledSelectSpriteOnCell();
    }

    public void ShowAllotChange(int color, string key)
    {
        var panel = ShowRight("ItemAllotChange");
        panel.Child<Label>("LabelTitle").SetText("Crew Replace");
        AddItemAllotDetail(panel.Child<Transform>("ItemArchives"), key);
        BtnBindChangeEvent(panel.Child<EventTrigger>("BtnClose"), CloseRight);
        Button(panel, "BtnUnload", "Dismiss", () =>
        {
            ChangeSelectCellValue(color, "");
            ShowAllotSelect(color);
        });
        Button(panel, "BtnChange", "Change", () => ShowAllotReplace(color, key));
    }

    EventTrigger Button(Transform panel, string name, string text, Action action)
    {
        var button = panel.Child<EventTrigger>(name);
        button.Child<Label>("LabelBN").SetText(text);
        BtnBindChangeEvent(button, action);
        return button;
    }

    Transform AddItemAllotDetail(Transform parent, string key)
    {
        parent.DestroyChildren();
        var card = masterControl.Create("ItemAllotDetail", parent)!.Transform;
        SetArchivesIcon(card.Child<Transform>("SpriteIcon"), key);
        SetArchivesName(card.Child<Transform>("LabelName"), key);
        SetArchivesGridValue(card.Child<Transform>("GridValue"), key);
        return card;
    }

    /// <summary>Who stands there now, and beside them who could.</summary>
    public void ShowAllotReplace(int color, string key)
    {
        Transform.LocalScale = Vector3.Zero;
        var view = itemAllotReplace = masterControl.Create("ItemAllotReplace", Transform.Parent)!.Transform;
        var (left, right) = (view.Child<Transform>("ItemLeft"), view.Child<Transform>("ItemRight"));
        AddItemAllotDetail(left.Child<Transform>("ItemCurrent"), key);
        var (chosenCard, warning) = (left.Child<Transform>("ItemSelect"), left.Child<Label>("LabelWarn"));
        warning.SetText("Please select the crew to be replaced");

        var chosen = "";
        right = masterControl.Create("ItemAllotReplaceSelect", right)!.Transform;
        right.Child<Label>("LabelTitle").SetText(FontDB.CREW_MENU[CrewMenu.Files]);
        BtnBindChangeEvent(right.Child<EventTrigger>("BtnClose"), DestroyAllotReplace);
        var back = Button(right, "BtnBack", "Back", DestroyAllotReplace);
        var replace = Button(right, "BtnReplace", "Change", () =>
        {
            ChangeSelectCellValue(color, chosen);
            DestroyAllotReplace();
        });
        replace.Object.Active = false;
        var list = right.Child<CrewChoice>("ScrollSelect");
        list.Show(GetSelectAllotCrew(color, key), card =>
        {
            chosen = card.Key;
            list.Select(card);
            AddItemAllotDetail(chosenCard, chosen);
            (replace.Object.Active, back.Object.Active, warning.Object.Active) = (true, false, false);
        });
    }

    void DestroyAllotReplace()
    {
        itemAllotReplace?.Object.Destroy();
        itemAllotReplace = null;
        Transform.LocalScale = Vector3.One;
        CloseRight();
    }

    /// <summary>A face goes from the list to its place on deck.</summary>
    void Fly(Transform from, Transform to, string key)
    {
        var face = ResourceLoader.CreateAndInitObject("Kit/CrewFace", Transform)!;
        face.Add<Panel>().Depth = FlyDepth;
        SetArchivesIcon(face.Transform, key);
        face.Transform.Position = from.Position;
        var seat = to.Child<Sprite>("SpriteIcon");
        seat.Alpha = 0;
        TweenPosition.Begin(face, FlyTime, Transform.ToLocal(to.Position), Easing.EaseOut).OnFinished = () =>
        {
            seat.Alpha = 1;
            face.Destroy();
        };
    }
}
