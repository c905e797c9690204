/*
 * Builds two tabs of the cheat pad, one that starts automatic plays and one that records the
 * developer's own. SolverView checks and saves its fields, hands them to SolverManager and then
 * follows that manager's state on each update. SheetNameHandler shares two of these fields and
 * keeps a label up to date, whose text becomes the name of the run's sheet. PlayRecordView drives
 * PlayRecordManager in the same way, but looks at its state only when the tab appears or a button
 * is clicked.
 */
using System.Globalization;
using Glintmoor.Engine;
using Glintmoor.Engine.Ui;
using Glintmoor.Game.Devtools.CheatPad;

namespace Glintmoor.Game.Devtools.Solver;

/// <summary>The pad's tab from which levels are played automatically.</summary>
public sealed class SolverView : Recycler
{
    public const string JobNumberKey = "SolverJobNumber";
    internal const float Width = 632;
    /// <summary>
    /// The foot is 132 - 8 = 124 high. Progress takes 0 to 30 from its top and the buttons 42 to
    /// 120, so a change to either height must fit in there.
    /// </summary>
    const float Foot = 132, Line = 64, Gap = 8;

    readonly SheetNameHandler sheetNameHandler;
    readonly CheatPadInputField customLabel = new("What is tried") { caption = "Label", key = "SolverLabel" };
    readonly CheatPadInputField operatorName = new("Who tries it") { caption = "Your name", key = "SolverOperator" };
    readonly CheatPadInputField levels = new("1,5-9,20-") { caption = "Levels", key = "SolverLevels" };
    readonly CheatPadInputField playCountText = new("1") { caption = "Plays each", key = "SolverPlayCount" };
    readonly CheatPadToggle randomMode = new() { caption = "Only some, by chance", key = "SolverRandom" };
    readonly CheatPadToggle advanceAfterWinning = new() { caption = "Next after a win", key = "SolverAdvance" };
    readonly CheatPadSliderField randomModeCount =
        new() { caption = "How many of them", key = "SolverRandomCount", isInteger = true, min = 1, max = 50, Value = 10 };
    readonly CheatPadSliderField allowedMoveMultiplier = new() { caption = "Moves", key = "SolverMoves", min = .5f, max = 5, Value = 1 };
    /// <summary>
    /// Has no key and is missing from elements, so it isn't saved with the other settings and can
    /// still be moved during a run.
    /// </summary>
    readonly CheatPadSliderField timeScale = new() { caption = "Pace", isInteger = true, min = 1, max = 20, Value = 1 };
    readonly Label progress = new("", TextStyle.Body.At(20)) { Left = 8, Right = 8, Top = 0, Height = 30 };
    readonly Button solveButton = new("Solve") { Left = 0, Width = 300, Height = 78, Bottom = 4, Name = "Solve" };
    readonly Button stopButton = new("Stop", ButtonStyle.Danger) { Right = 0, Width = 300, Height = 78, Bottom = 4, Name = "Stop" };
    /// <summary>
    /// The fields that are locked while a run is active and saved when one starts. A new setting
    /// must be added here and also to the lines in Layout, which decide what is shown.
    /// </summary>
    readonly CheatPadElement[] elements;
    /// <summary>
    /// The run's state at the last Refresh. It lets OnUpdate refresh once more after a run has
    /// ended by itself.
    /// </summary>
    bool wasActive;

    static SolverManager Run => SolverManager.Instance;

    /// <summary>A number in the sheet's name, so that each run gets a sheet of its own.</summary>
    public static int JobNumber { get => Preferences.GetInt(JobNumberKey, 1); set => Preferences.SetInt(JobNumberKey, value); }

    SolverView()
    {
        // The handler gets the same field objects, not their texts, so it reads what is typed at
        // that moment.
        sheetNameHandler = new(customLabel, operatorName);
        elements =
        [
            customLabel, operatorName, levels, randomMode, randomModeCount,
            advanceAfterWinning, playCountText, allowedMoveMultiplier,
        ];
        solveButton.Clicked = OnClickSolve;
        stopButton.Clicked = OnClickStop;
        timeScale.Changed = OnChangedTimeScale;
    }

    [Template(nameof(SolverView))]
    static SceneObject Layout()
    {
        var view = new SolverView();
        // The label and the operator's name aren't listed here, because they come with the
        // handler's Lines; adding them again would show them twice.
        CheatPadElement[] lines =
        [
            view.levels, view.playCountText, view.advanceAfterWinning, view.randomMode, view.randomModeCount,
            view.allowedMoveMultiplier, view.timeScale, .. view.sheetNameHandler.Lines,
        ];
        var list = new Column { Spacing = Gap, Padding = new(0, 4, 0, 8) };
        foreach (var line in lines) list.Add(new Element { Width = Width, Height = Line, Children = [line.Tree()] });
        list.Add(view.sheetNameHandler.sheetName);
        return new Element
        {
            Children =
            [
                new ScrollView(list) { Left = 0, Right = 0, Top = 0, Bottom = Foot, Name = "Settings" },
                new Element
                {
                    Left = 0, Right = 0, Bottom = 0, Height = Foot - Gap,
                    Children = [view.progress, view.solveButton, view.stopButton],
                },
            ],
        }.With(view, view.sheetNameHandler);
    }

    protected override void OnEnable()
    {
        // Fills only an empty field, so levels typed or restored earlier stay. With 40 levels the
        // text becomes 1-40.
        if (levels.Text.Length == 0) levels.Text = $"1-{Run.GetLastLevelIndex()}";
        Refresh();
    }

    protected override void OnUpdate()
    {
        // While idle this does nothing. In the first update after a run, wasActive is still true,
        // so the buttons and fields are released.
        if (wasActive || Run.IsActive) Refresh();
    }

    void Refresh()
    {
        wasActive = Run.IsActive;
        foreach (var element in elements) element.Interactable = !wasActive;
        (solveButton.Enabled, stopButton.Enabled) = (!wasActive, wasActive);
        // During a run this shows the level and its place; afterwards, as long as the manager
        // still has a level count, where the table lies; otherwise nothing.
        progress.Text = wasActive ? $"Level {Run.CurrentLevelIndex}, {Run.CurrentPlace} of {Run.TotalLevelCount}"
            : Run.TotalLevelCount > 0 ? $"The table: {SheetTitles.PlaceOf(SolverHandler.Document)}"
            : "";
    }

    public void OnClickSolve()
    {
        var last = Run.GetLastLevelIndex();
        // One level from 1 to the last is enough to go on; numbers outside that range don't stop
        // the start here.
        if (!SolverManager.ReadLevels(levels.Text, () => last).Exists(n => n >= 1 && n <= last))
        {
            Shortcut.Say($"Write levels from 1 to {last}, such as 1,5-9.");
            return;
        }
        // Saving comes after the check, so a refused text isn't stored, and before Flush, so that
        // it is covered by it.
        foreach (var element in elements) element.Save();
        Preferences.Flush();
        // Text that isn't a whole number, such as an empty field, counts as 1.
        var playCount = int.TryParse(playCountText.Text, CultureInfo.InvariantCulture, out var count) ? count : 1;
        Run.StartSolver(new(
            sheetNameHandler.GetSheetName(),
            levels.Text,
            randomMode.IsOn,
            (int)randomModeCount.Value,
            advanceAfterWinning.IsOn,
            playCount,
            allowedMoveMultiplier.Value));
        // The manager may have declined to start, so the slider's pace is applied only once a run
        // is active.
        if (Run.IsActive) OnChangedTimeScale(timeScale.Value);
        // Raises the stored number after this run's name was read. The handler's OnEnable puts it
        // into the job field the next time it runs.
        JobNumber++;
        Refresh();
    }

    public void OnClickStop()
    {
        Run.StopSolver();
        Refresh();
    }

    /// <summary>
    /// Scales the clock of the whole world, not only the solver's moves: at 20, all that runs on
    /// this clock goes twenty times as fast.
    /// </summary>
    public static void OnChangedTimeScale(float timeScale) => World.Current.Clock.Scale = timeScale;
}

/// <summary>Puts the name of a run's sheet together: the day, the job, what it is for and who began it.</summary>
public sealed class SheetNameHandler(CheatPadInputField customLabel, CheatPadInputField operatorName) : Component
{
    /// <summary>
    /// These two belong to the handler and have no key: the day is set on waking, and the job
    /// number is kept through SolverView.JobNumber.
    /// </summary>
    readonly CheatPadInputField date = new() { caption = "Day" }, jobNumber = new() { caption = "Job" };

    /// <summary>
    /// The label is also the store of the name. GetSheetName returns its text, so the run uses just
    /// what is shown.
    /// </summary>
    public Label sheetName { get; } = new("", TextStyle.Body.At(20)) { Width = SolverView.Width - 16, Height = 30 };
    public IEnumerable<CheatPadElement> Lines => [customLabel, operatorName, date, jobNumber];
    public string GetSheetName() => sheetName.Text;

    protected override void OnWake()
    {
        date.Text = World.Clock.Now.ToString("yyyyMMdd", CultureInfo.InvariantCulture);
        // Ending an edit in one of these only rebuilds the name; the job number has its own
        // handler because it must be stored too.
        foreach (var field in new[] { date, customLabel, operatorName }) field.Ended = (_, _) => OnEndEdit();
        jobNumber.Ended = (_, _) => OnEndEditJobNumber();
    }

    protected override void OnEnable()
    {
        jobNumber.Text = SolverView.JobNumber.ToString(CultureInfo.InvariantCulture);
        // The name is built one frame later, from the texts that the fields have by then.
        TaskManager.DoNextFrame(OnEndEdit);
    }

    /// <summary>
    /// With job 7, label trial and operator me, the name is the day's eight digits followed by
    /// #7&amp;trial@me.
    /// </summary>
    public void OnEndEdit() => sheetName.Text = $"{date.Text}#{jobNumber.Text}&{customLabel.Text}@{operatorName.Text}";

    public void OnEndEditJobNumber()
    {
        // Only text that parses is stored. With 7b the stored number stays as it was, while the
        // name still shows 7b.
        if (int.TryParse(jobNumber.Text, CultureInfo.InvariantCulture, out var number)) SolverView.JobNumber = number;
        OnEndEdit();
    }
}

/// <summary>The pad's tab that starts and stops recording the developer's own wins.</summary>
public sealed class PlayRecordView : Recycler
{
    readonly CheatPadInputField sheetName = new() { caption = "Sheet" };
    readonly Button start = new("Record") { Left = 0, Width = 300, Height = 78, Top = 150, Name = "StartRecord" };
    readonly Button stop = new("Stop", ButtonStyle.Danger) { Right = 0, Width = 300, Height = 78, Top = 150, Name = "StopRecord" };

    PlayRecordView() => (start.Clicked, stop.Clicked) = (OnClickStartRecord, OnClickStopRecord);

    [Template(nameof(PlayRecordView))]
    static SceneObject Layout()
    {
        var view = new PlayRecordView();
        return new Element
        {
            Children =
            [
                new Label(
                    "Each level that you win leaves a row: how long it took, the tries before, moves and stars. "
                        + "Wins end at once, without bonus time.",
                    TextStyle.Body.At(20))
                {
                    Left = 8, Right = 8, Top = 0, Height = 60, Wraps = true,
                },
                new Label($"The table: {SheetTitles.PlaceOf(PlayRecordHandler.Document)}", TextStyle.Body.At(20))
                {
                    Left = 8, Right = 8, Top = 240, Height = 30,
                },
                new Element { Left = 0, Right = 0, Top = 70, Height = 64, Children = [view.sheetName.Tree()] }, view.start, view.stop,
            ],
        }.With(view);
    }

    /// <summary>
    /// Set on waking only, so a name that the developer types instead survives hiding and showing
    /// the tab.
    /// </summary>
    protected override void OnWake() =>
        sheetName.Text = string.Create(CultureInfo.InvariantCulture, $"{ProductName.Replace(" ", "")}:{World.Clock.Now:yyyy-MM-dd}");

    const string ProductName = "Glintmoor";

    protected override void OnEnable() => Refresh();

    /// <summary>
    /// The view keeps no state of its own and asks the manager each time. The name is locked while
    /// recording, since StartRecord has already taken it.
    /// </summary>
    void Refresh()
    {
        var isActive = PlayRecordManager.Instance.IsActive;
        (sheetName.Interactable, start.Enabled, stop.Enabled) = (!isActive, !isActive, isActive);
    }

    public void OnClickStartRecord()
    {
        // Spaces alone count as no name; the recording then doesn't start.
        if (string.IsNullOrWhiteSpace(sheetName.Text))
        {
            Shortcut.Say("Write a name for the sheet.");
            return;
        }
        PlayRecordManager.Instance.StartRecord(sheetName.Text);
        Refresh();
    }

    public void OnClickStopRecord()
    {
        PlayRecordManager.Instance.StopRecord();
        Refresh();
    }
}
