/*
 * Spoils content on purpose and asserts that the check names what is wrong. ProblemsWith copies
 * the default content to a temporary folder, applies the slips of a table to the copy, runs
 * CheckCommand.Problems on it and looks for the message due to each slip. Single broken files go
 * to ReadCheck instead, alone in a folder of their own. The checks leave their mark on static
 * tables, so Dispose loads these again.
 */
using System.Text.RegularExpressions;
using Tessarn.Engine.Resources;
using Tessarn.Engine.Scenes;
using Tessarn.Shared.Tables;
using Tessarn.Workbench.Bake.Ships;
using Tessarn.Workbench.Check;
using Xunit;

namespace Tessarn.Tests.Play;

public sealed class CheckTests : PlayTest, IDisposable
{
    /// <summary>What people who change content get wrong, and what they are told.</summary>
    static readonly (string File, string Part, string Slip, string Told)[] slips =
    [
        ("RerodeviPrefab/BottomMenu.xml", """(?<=name="BtnLegion".*pos=")[^"]*""", "0,-5000", "/BtnLegion can't be touched: it lies off the screen"),
        ("RerodeviPrefab/PopCrewConfirm.xml", """(?<=name="BtnConfirm".*pos=")[^"]*""", "5000,0", "/BtnConfirm can't be touched: it lies off the screen"),
        ("RerodeviPrefab/PopChangeName.xml", """(?<=name="BtnRegion"[^>]*>\s*)<BoxCollider/>""", "", "/BtnRegion can't be touched: it has no collider"),
        ("RerodeviPrefab/PopIntroduce.xml", """(?=<include template="Kit/Close")""", "<include template=\"Kit/Key\" name=\"BtnHelp\" pos=\"-500,0\"/>", "/BtnHelp does nothing"),
        ("RerodeviPrefab/PopVIP.xml", "text=\"VIP\"", "", "/LabelTitle says nothing"),
        ("RerodeviPrefab/PopShipReset.xml", """depth="\d+""", "depth=\"1", "/BtnBattle can be touched behind Outside/UI Root/Lobby/PopShipReset(Clone)"),
        ("Scenes/battelSea_3.xml", """Land.map="\w+""", "Land.map=\"amber", "ships run aground on 'strait'"),
        ("Prefab/Effects/fighter_1.xml", """kind="\w+""", "kind=\"kite", "there is no model 'kite'"),
        ("TL-Prefabs/AudioPrefab.xml", "mOEList=\"", "mOEList=\"Whistle,", "there is no sound 'sounds/Whistle'"),
        ("Language/zh.json", "{", "{ \"Ahoy\": \"\",", "\"Ahoy\" has an empty text"),
        ("Language/ar.json", "{", "{ \"Ahoy, {0}\": \"{0}}\",", "\"Ahoy, {0}\" has a brace too many: nothing is filled in"),
        ("shipConfig/game.json", "{", "{ \"ahoy\": 1,", "game.json: nothing reads /ahoy"),
        ("shipConfig/game.json", @",\s*\d+(?=\s*\]\s+\])", "", ": UNLOCK_MAPS opens it to nobody"),
        ("shipConfig/newShip.json", """(?<="Turret1"[^}]*"gun_count": )\d""", "1", "Anvil: each cannon needs the same gun_count, gun_dis and muzzle_pos as the others"),
        ("shipConfig/newShip.json", """(?<="name": "Petrel"[^}]*"torpedo_damage": \[\s*)\d+""", "0", "Petrel: a torpedo that does no damage"),
        ("art/BatUI.svg", "(?<=id=\")toGun_notFire", "torpedoes", "no sheet holds 'toGun_notFire', which the tables name"),
        ("baked/ships/2.model.mark", "^.", "-", "it was made of another row: Workbench bake ships Petrel"),
        ("baked/land/polar.land.mark", "^.", "-", "it was raised from another outline: Workbench bake land polar"),
        ("baked/skies/dusk.mark", "^.", "-", "it was painted for another weather: Workbench bake skies"),
        ("baked/flags.colors.mark", "^.", "-", "ships fly the flags of an older sheet: Workbench bake flags"),
    ];

    /// <summary>Tests that start no game would go on with the tables of spoilt content.</summary>
    public void Dispose()
    {
        // xUnit calls this after each test case, also after those that have started no stage and
        // so have none to dispose of.
        if (Stage.HasCurrent) Stage.Current.Dispose();
        GameDB.Init();
        ShipDB.Init();
        CrewDB.Init();
        PassDB.Init();
    }

    /// <summary>
    /// The counterpart to the slips: with nothing spoilt the list must be empty, and whatever it
    /// holds is printed when the test fails.
    /// </summary>
    [Fact]
    public void All_content_and_every_screen_are_whole() => AreNone("The check finds", CheckCommand.Problems(static _ => { }));

    [Theory]
    [InlineData("Language/en.json", "[{\n\"Ahoy\": \"Ahoy\"\n\"Sail\": \"Sail\"}]", "Language/en.json:3: ")]
    [InlineData("Kit/Key.xml", "<area>\n  <sprite>\n</area>", "Kit/Key.xml:3: ")]
    [InlineData("shipConfig/crew.json", """{"7": {}, "7": {}}""", "shipConfig/crew.json: ")]
    [InlineData("shipConfig/game.json", """{"SHOP": {"EXCHANGE": [{"gem": "450"}]}}""", "shipConfig/game.json: SHOP: EXCHANGE: gem: ")]
    [InlineData("shipConfig/newShip.json", """[{"name": "Anvil", "guns": [{"name": "Turret1", "pos": [1, 2]}]}]""", "shipConfig/newShip.json: Anvil: Turret1 takes three numbers for pos")]
    [InlineData("settings.json", """{"versionServer": {}}""", "settings.json: nothing reads /versionServer")]
    [InlineData("shipConfig/game.json", """{"SHOP": {"EXCHANGE": [{"gem": 4.5}]}}""", "shipConfig/game.json: /SHOP/EXCHANGE/0/gem is read as 4, not as 4.5")]
    public void A_file_that_the_game_reads_otherwise_than_it_is_written_is_named_with_the_place(string file, string text, string told)
    {
        var folder = Directory.CreateTempSubdirectory("tessarn-");
        try
        {
            var path = Path.Combine(folder.FullName, file);
            // The file may lie in a subfolder such as Language; for settings.json this is the
            // folder itself, which exists already and stays as it is.
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
            // Other faults may stand beside this one, and only its beginning is compared.
            Assert.Contains(ReadCheck.Run(new(folder.FullName)), fault => fault.StartsWith(told, StringComparison.Ordinal));
        }
        finally { folder.Delete(recursive: true); }
    }

    /// <summary>With them the game doesn't start.</summary>
    static (string File, string Part, string Slip, string Told)[] ShortLists =>
    [
        ("shipConfig/newShip.json", """(?<="PR": \[\s*)\d+,""", "", OneLess("Anvil: PR", ShipDB.pros[0].PR.Count)),
        ("shipConfig/game.json", """(?<="ARENA_LEVEL": \[\s*)\d+,""", "", OneLess("ARENA_LEVEL", GameDB.gameBase.ARENA.ARENA_LEVEL.Count)),
        ("shipConfig/game.json", """(?<="DAILY_PROGRESS": \[\s*){[^}]*},""", "", "Not each quest has its row in both DAILY_PROGRESS and dailyTaskInfo"),
    ];

    /// <summary>
    /// With 5 due this gives "has 4 entries, 5 are due", since each pattern that uses it takes one
    /// number out of the list.
    /// </summary>
    static string OneLess(string list, int due) => $"{list} has {due - 1} entries, {due} are due";

    [Fact]
    public void Whoever_changes_content_is_told_what_no_player_could_touch_see_hear_or_read() =>
        Assert.Contains("baked/ships/5.model: Curlew has no model", ProblemsWith(slips, lost: "baked/ships/5.model"));

    /// <summary>
    /// ShortLists is a property, so its counts are read from the tables while they are still whole:
    /// the argument is evaluated before ProblemsWith loads anything spoilt.
    /// </summary>
    [Fact]
    public void A_list_that_is_too_short_is_named() => ProblemsWith(ShortLists);

    [Fact]
    public void No_ship_is_baked_whose_guns_nobody_has_drawn()
    {
        Harbour.Tables.Load();
        var battleship = ShipDB.GetBaseProById(0)!;
        // Only the row in memory changes, no file; Save must refuse it by its guns, with a message
        // that names the ship.
        battleship.guns[0].type = ShipDB.GUN_TORPEDO;
        var fault = Assert.Throws<ArgumentException>(() => Shipwright.Save(battleship, ""));
        Assert.Equal("Anvil has a torpedo, and Battleship.MakeGun doesn't tell what that looks like", fault.Message);
    }

    /// <summary>
    /// The message is built even when the test passes, so the cases are enumerated twice: a lazy
    /// query must give the same result both times.
    /// </summary>
    static void AreNone(string fault, IEnumerable<string> cases) =>
        Assert.True(!cases.Any(), string.Join("\n  ", [fault, .. cases]));

    /// <summary>Each slip is told of.</summary>
    static List<string> ProblemsWith((string File, string Part, string Slip, string Told)[] slips, string? lost = null)
    {
        var folder = Directory.CreateTempSubdirectory("tessarn-").FullName;
        try
        {
            var content = Content.Default();
            foreach (var file in content.Files)
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(folder, file))!);
                File.Copy(Path.Combine(content.Folder, file), Path.Combine(folder, file));
            }
            // Slips for the same file pile up in its one copy, as with game.json and newShip.json.
            // A pattern must therefore still match after the slips before it.
            foreach (var (file, part, slip, _) in slips)
            {
                var path = Path.Combine(folder, file);
                var text = File.ReadAllText(path);
                // Without a match the file would stay whole, and the check would be blamed for
                // missing a slip that was never made.
                Assert.True(Regex.IsMatch(text, part), $"{file} no longer has {part}, which this test spoils");
                // The 1 limits this to the first match, so "{" spoils only the first brace of a
                // language file. The slip is a replacement pattern: a $ in it could be read as a
                // group.
                File.WriteAllText(path, new Regex(part).Replace(text, slip, 1));
            }
            if (lost != null) File.Delete(Path.Combine(folder, lost));

            // The set merges files that occur twice, and only the last extension goes:
            // 2.model.mark becomes "2.model". The lost file isn't among these names, though its
            // caller expects to be told of it.
            var files = slips.Select(static slip => Path.GetFileNameWithoutExtension(slip.File)).ToHashSet();
            var problems = CheckCommand.Problems(static _ => { }, new(folder), files);
            // A message must begin with the file's first folder, such as "RerodeviPrefab", and end
            // with the told text; what stands between them is left open.
            var untold = slips.Where(slip => !problems.Exists(problem =>
                problem.StartsWith(slip.File.Split('/')[0], StringComparison.Ordinal) && problem.EndsWith(slip.Told, StringComparison.Ordinal)));
            // Gathering them first lets one run show all slips that went unnoticed, not just the
            // first.
            AreNone("Nobody is told of", untold.Select(static slip => $"{slip.File}: {slip.Told}"));
            return problems;
        }
        finally { Directory.Delete(folder, recursive: true); }
    }
}
