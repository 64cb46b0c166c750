/*
 * Turns the SVG text of a map into walls, team areas, places, prop spots and an escort route,
 * measured in units of the sea. The constructor does the whole reading, and Of keeps one finished
 * instance for each drawing's name. The scale comes first, from the standard box, because every
 * later conversion rests on it; then closed shapes are sorted by fill colour, lines become the
 * route and circles become places. Path data goes through the nested PathReader, which walks a
 * list of tokens and collects outlines. Callers of Of share the instance, so its lists are for
 * reading only.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Xml;
using System.Xml.Linq;
using Tessarn.Engine.Physics;
using Tessarn.Shared.Tables;

namespace Tessarn.Shared.Sim;

/// <summary>One drawn wall: its closed outlines and the tag of its kind.</summary>
public sealed record SVGObject(List<b2PolygonShape> shapes, string userData);

/// <summary>A place that the map names, such as a point to be taken.</summary>
public readonly record struct MapPlace(string Name, Vector2 Position, float Radius);

/// <summary>
/// Reads a map's drawing: its colours tell land, shallows, border, the teams' waters and the escort route. Every client and
/// the server count the route's points, so all of it is done in single precision and in one order.
/// </summary>
public sealed class ParseSVG
{
    /// <summary>
    /// Colours are compared as exact text, so a drawing must write them in this upper-case form:
    /// "#ff0000" would not be found as the standard box.
    /// </summary>
    const string STANDARD_COLOR = "#FF0000", AIR_WALL_COLOR = "#FFFFFF", NORMAL_WALL_COLOR = "#00FFFF", LOW_WALL_COLOR = "#0000FF",
        ESCORT_POINT_COLOR_1 = "#FF8000", ESCORT_POINT_COLOR_2 = "#FF0800", RED_TEAM_COLOR = "#FFFF00", BLUE_TEAM_COLOR = "#FF00FF", PROP_COLOR = "#00FF00";
    /// <summary>
    /// Split cuts the data at these letters and the reader's loop recognises commands by them, so a
    /// letter missing here would stay stuck to its numbers.
    /// </summary>
    const string Commands = "MmZzLlHhVvCcSsQqTtAa";
    const int Resolution = 2;
    const float RouteSpacing = 0.1f;
    /// <summary>
    /// Neighbours taken on each side of a point, so a full average covers seven points.
    /// </summary>
    const int RouteSmoothing = 3;

    /// <summary>
    /// Two threads that ask for a new map at once may both parse it, but both receive the one
    /// stored instance. A load that throws stores nothing, so the next call tries again.
    /// </summary>
    static readonly ConcurrentDictionary<string, ParseSVG> read = new();

    /// <summary>
    /// Drawing units to one unit of the sea, and the offset added after dividing. They start
    /// neutral so that the standard box itself is read in plain drawing units. Once set, the Y
    /// ratio is negative, because Y grows downwards in a drawing and upwards in the battle.
    /// </summary>
    Vector2 _ratio = Vector2.One, _originPos;

    /// <summary>Walls in the order in which they were drawn.</summary>
    public List<SVGObject> svgShapes { get; } = [];
    /// <summary>The escort route, a point every tenth of a unit; null on a map without one.</summary>
    public List<Vector2>? bezierEscorts { get; private set; }
    /// <summary>The same route with five points to a segment.</summary>
    public List<Vector2>? displayEscorts { get; private set; }
    /// <summary>Where each team enters the battle.</summary>
    public List<b2PolygonShape> redTeamArea { get; } = [];
    public List<b2PolygonShape> blueTeamArea { get; } = [];
    /// <summary>
    /// Circles in any colour but the prop colour; one without an id gets an empty name. The radius
    /// is scaled by the X ratio alone, as the Y ratio is negative.
    /// </summary>
    public List<MapPlace> places { get; } = [];
    /// <summary>Where things to be picked up drift.</summary>
    public List<Vector2> propSpots { get; } = [];

    /// <summary>The outline of a map; each is read once and never changes.</summary>
    public static ParseSVG Of(MapInfo map) => read.GetOrAdd(map.svg, static name => new(ResourceLoader.loadText("mapSVG/" + name)
        ?? throw new FileNotFoundException($"There is no map outline {name}")));

    public ParseSVG(string text)
    {
        // A DOCTYPE line would throw under the reader's default settings; here it is skipped, and
        // nothing outside the text is fetched.
        using var reader = XmlReader.Create(new StringReader(text), new() { DtdProcessing = DtdProcessing.Ignore, XmlResolver = null });
        var all = Flatten(XDocument.Load(reader).Root!).ToList();
        var useXml = all.FindAll(static e => e.Name.LocalName is "path" or "rect" or "polyline" or "polygon");
        // Has to run before anything else is converted, since shapes read earlier would stay in
        // drawing units.
        ParseStandarBox(useXml);
        // A fill without a case adds nothing, which is also how the standard box stays out of the
        // walls.
        foreach (var drawn in useXml)
            switch (Fill(drawn))
            {
                case AIR_WALL_COLOR: svgShapes.Add(new(GetPolyonShape(drawn), XBox2D.AIR_WALL_DEF)); break;
                case NORMAL_WALL_COLOR: svgShapes.Add(new(GetPolyonShape(drawn), XBox2D.NORMAL_WALL_DEF)); break;
                case LOW_WALL_COLOR: svgShapes.Add(new(GetPolyonShape(drawn), XBox2D.LOW_WALL_DEF)); break;
                case RED_TEAM_COLOR: redTeamArea.AddRange(GetPolyonShape(drawn)); break;
                case BLUE_TEAM_COLOR: blueTeamArea.AddRange(GetPolyonShape(drawn)); break;
            }
        ParseEscort(all.Where(static e => e.Name.LocalName == "line"));
        foreach (var circle in all.Where(static e => e.Name.LocalName == "circle"))
        {
            var at = InBattle(Number(circle, "cx"), Number(circle, "cy"));
            if (Fill(circle) == PROP_COLOR) propSpots.Add(at);
            else places.Add(new((string?)circle.Attribute("id") ?? "", at, Number(circle, "r") / _ratio.X));
        }
    }

    /// <summary>
    /// Opens nested groups in place, so elements keep the order of the document, on which wall
    /// order and the route depend.
    /// </summary>
    static IEnumerable<XElement> Flatten(XElement parent) => parent.Elements().SelectMany(static e => e.Name.LocalName == "g" ? Flatten(e) : [e]);

    static string? Fill(XElement drawn) => (string?)drawn.Attribute("fill");

    /// <summary>One box in the drawing is one unit of the sea, with its middle in the middle of the sea.</summary>
    void ParseStandarBox(List<XElement> useXml)
    {
        // Without a box the ratio stays at one and the offset at zero, so the map keeps its
        // drawing units.
        if (useXml.Find(static e => Fill(e) == STANDARD_COLOR) is not { } box) return;
        var corners = GetPolyonShape(box).SelectMany(static s => s.Vertices).ToList();
        if (corners.Count == 0)
        {
            Outlog.Debug("standarBox use Polygonshape is null");
            return;
        }
        var (upper, lower) = (corners.Aggregate(Vector2.Max), corners.Aggregate(Vector2.Min));
        // A box from (100, 200) to (110, 210) gives the ratio (10, -10) and the offset (-10.5,
        // 20.5). The drawn point (115, 195) then lands on (1, 1), and the box's middle (105, 205)
        // on (0, 0).
        _ratio = new(upper.X - lower.X, -(upper.Y - lower.Y));
        _originPos = new((upper.X + lower.X) * -0.5f / (upper.X - lower.X), (upper.Y + lower.Y) * 0.5f / (upper.Y - lower.Y));
    }

    /// <summary>
    /// For absolute positions only; a relative step is divided by the ratio without the offset.
    /// </summary>
    Vector2 InBattle(float x, float y) => new(_originPos.X + x / _ratio.X, _originPos.Y + y / _ratio.Y);

    List<b2PolygonShape> GetPolyonShape(XElement drawn) => drawn.Name.LocalName switch
    {
        "path" => ParsePath((string?)drawn.Attribute("d") ?? ""),
        "rect" => ParseRect(Number(drawn, "x"), Number(drawn, "y"), Number(drawn, "width"), Number(drawn, "height")),
        _ => ParsePolyline((string?)drawn.Attribute("points") ?? ""),
    };

    /// <summary>
    /// A rectangle without width or height gives no shape, and a standard box like that leaves the
    /// scale unset.
    /// </summary>
    List<b2PolygonShape> ParseRect(float x, float y, float w, float h)
        => w == 0 || h == 0 ? [] : [new([InBattle(x, y), InBattle(x + w, y), InBattle(x + w, y + h), InBattle(x, y + h)])];

    List<b2PolygonShape> ParsePolyline(string points)
    {
        var numbers = points.Split([' ', '\f', '\n', '\r', '\t', ','], StringSplitOptions.RemoveEmptyEntries);
        var corners = new List<Vector2>();
        for (var i = 0; i < numbers.Length; i += 2)
        {
            // A bad X puts the whole corner at the drawing's zero point without reading its Y. A
            // last X without a partner gets Y 0: "10,20 30" gives (10, 20) and (30, 0) before
            // conversion.
            var x = Read(numbers[i], out var known);
            corners.Add(InBattle(x, known && i + 1 < numbers.Length ? Read(numbers[i + 1], out _) : 0));
        }
        return corners.Count > 0 ? [new(corners)] : [];
    }

    static float Number(XElement drawn, string attribute) => drawn.Attribute(attribute) is { } value ? Read(value.Value, out _) : 0;

    static float Read(string token, out bool known)
    {
        known = IsNumber(token, out var value);
        if (!known) Outlog.Debug("parse svg argsF is not number " + token);
        return known ? value : 0;
    }

    /// <summary>
    /// The invariant culture keeps the point as decimal sign on every machine. NaN parses as a
    /// float, so it is turned away separately.
    /// </summary>
    static bool IsNumber(string token, out float value) => float.TryParse(token, NumberStyles.Float, CultureInfo.InvariantCulture, out value) && !float.IsNaN(value);

    List<b2PolygonShape> ParsePath(string data) => new PathReader(this, data).Outlines;

    /// <summary>Walks over path data. Numbers are parted by commas or minus signs; curves count by their end points alone.</summary>
    sealed class PathReader
    {
        readonly ParseSVG map;
        readonly List<string> tokens;
        List<Vector2> corners = [];
        /// <summary>
        /// Both are kept in battle coordinates, already scaled.
        /// </summary>
        Vector2 at, lastControl;
        int next;

        public List<b2PolygonShape> Outlines { get; } = [];

        public PathReader(ParseSVG map, string data)
        {
            this.map = map;
            tokens = Split(data);
            while (next < tokens.Count)
            {
                var command = tokens[next++];
                // Passes over tokens that are no command, which also carries the loop beyond the
                // numbers of Q, T and A, whose letters are only logged.
                if (command.Length != 1 || !Commands.Contains(command[0])) continue;
                var isRelative = char.IsLower(command[0]);
                switch (char.ToUpperInvariant(command[0]))
                {
                    case 'M': Move(isRelative); break;
                    case 'L': while (HasNumber) corners.Add(at = Point(isRelative)); break;
                    case 'H' or 'V': Straight(isRelative, command[0] is 'H' or 'h'); break;
                    case 'C': Curve(isRelative, isSmooth: false); break;
                    case 'S': Curve(isRelative, isSmooth: true); break;
                    case 'Z': Close(); break;
                    default: Outlog.Debug("TODO: Unimplemented path command: " + command); break;
                }
            }
            End();
        }

        /// <summary>
        /// Puts commas around commands and before minus signs, then cuts at the commas:
        /// "M10,20l5-3z" becomes M, 10, 20, l, 5, -3, z.
        /// </summary>
        static List<string> Split(string data)
        {
            var text = new System.Text.StringBuilder();
            foreach (var letter in data)
                if (letter is '\n' or '\r' or '\t' or '\f') continue;
                else if (Commands.Contains(letter)) text.Append(',').Append(letter).Append(',');
                else if (letter == '-') text.Append(",-");
                else text.Append(letter);
            // Lines of a drawing are broken and indented for people to read.
            return [.. text.ToString().Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)];
        }

        bool HasNumber => next < tokens.Count && IsNumber(tokens[next], out _);

        Vector2 Point(bool isRelative)
        {
            var (x, y) = (Value(), Value());
            return isRelative ? new(at.X + x / map._ratio.X, at.Y + y / map._ratio.Y) : map.InBattle(x, y);
        }

        float Value() => next < tokens.Count ? Read(tokens[next++], out _) : 0;

        void Move(bool isRelative)
        {
            // Closes an outline left open by repeating its first corner. After a Z only one corner
            // is held, so nothing is added twice.
            if (corners.Count > 1) Outlines.Add(new([.. corners, corners[0]]));
            corners = [at = Point(isRelative)];
        }

        void Straight(bool isRelative, bool isAcross)
        {
            if (!HasNumber)
            {
                Outlog.Debug("parse error use do while is be float to NaN.");
                return;
            }
            // A run of values leaves a single corner at its end: "h5,5" moves ten drawing units
            // and adds one corner.
            while (HasNumber)
            {
                var value = Value();
                if (isAcross) at.X = (isRelative ? at.X : map._originPos.X) + value / map._ratio.X;
                else at.Y = (isRelative ? at.Y : map._originPos.Y) + value / map._ratio.Y;
            }
            corners.Add(at);
        }

        void Curve(bool isRelative, bool isSmooth)
        {
            for (var isFirst = true; isFirst || HasNumber; isFirst = false)
            {
                // In a smooth run the first segment uses its own start as first control point.
                // Later ones mirror the previous second control about the start: start (3, 1) and
                // control (2, 2) give (4, 0).
                var first = !isSmooth ? Point(isRelative) : isFirst ? at : 2 * at - lastControl;
                var second = Point(isRelative);
                var end = Point(isRelative);
                // The current point moves only after the segment is done, because relative control
                // points and the end are all measured from its start.
                corners.AddRange(b2Bezier.parseCurve(at, first, second, end, Resolution).Skip(1));
                (at, lastControl) = (end, second);
            }
        }

        void Close()
        {
            if (corners.Count > 2) Outlines.Add(new(WithoutReturn()));
            // A fresh list, since the outline just added may hold the old one.
            corners = [at];
        }

        void End()
        {
            if (corners.Count < 3 || WithoutReturn() is not { Count: > 2 } open) return;
            Outlines.Add(new([.. open, open[0]]));
        }

        /// <summary>
        /// Needs at least one corner, which both callers check first. The comparison is exact, so a
        /// return that is off by rounding stays in.
        /// </summary>
        List<Vector2> WithoutReturn() => corners[^1] == corners[0] ? corners[..^1] : corners;
    }

    void ParseEscort(IEnumerable<XElement> lines)
    {
        List<Vector2> through = [];
        foreach (var line in lines)
        {
            if (!IsEscort(line, "fill") && !IsEscort(line, "stroke")) continue;
            // Only the first line gives its start; each line adds its end, so three lines make
            // four points. They must stand in the drawing in the order of travel.
            if (through.Count == 0) through.Add(InBattle(Number(line, "x1"), Number(line, "y1")));
            through.Add(InBattle(Number(line, "x2"), Number(line, "y2")));
        }
        if (through.Count == 0) return;

        displayEscorts = CatmullRomSpline.parseCurve(through, 0.2f);
        bezierEscorts = Smoothed(EvenlySpaced(CatmullRomSpline.parseCurve(through, 0.01f)));
    }

    static bool IsEscort(XElement line, string attribute) => (string?)line.Attribute(attribute) is ESCORT_POINT_COLOR_1 or ESCORT_POINT_COLOR_2;

    static List<Vector2> EvenlySpaced(List<Vector2> curve)
    {
        var points = new List<Vector2>();
        for (var i = 0; i + 1 < curve.Count; i++)
        {
            var way = curve[i + 1] - curve[i];
            // A piece 0.55 long gives a count of 5 and the points at 0, 0.11, 0.22 and 0.33; the
            // next piece begins at 0.55. A piece shorter than 0.2 gives none. Changing this
            // rounding shifts the number of every later point.
            var count = (int)(MathF.Sqrt(way.X * way.X + way.Y * way.Y) / RouteSpacing);
            for (var k = 0; k < count - 1; k++) points.Add(curve[i] + way * ((float)k / count));
        }
        return points;
    }

    static List<Vector2> Smoothed(List<Vector2> points)
    {
        var smooth = new List<Vector2>(points.Count);
        for (var i = 0; i < points.Count; i++)
        {
            // The window is cut at the ends, so the first point is the mean of up to four. The
            // number of points stays the same, and sums read the untouched list, so no average
            // feeds into another.
            var (from, to) = (Math.Max(i - RouteSmoothing, 0), Math.Min(i + RouteSmoothing, points.Count - 1));
            var sum = Vector2.Zero;
            for (var k = from; k <= to; k++) sum += points[k];
            smooth.Add(sum * (1f / (to - from + 1)));
        }
        return smooth;
    }
}
