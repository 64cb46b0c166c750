namespace Tessarn.Engine.Widgets.Spare;

/// <summary>Lets code say later whether a label's text is a key. What it shows follows with its next text or language.</summary>
public static class LabelSwitch
{
    extension(Label label)
    {
        public bool D_Label { get => label.mLocalization; set => label.SetDLabel(value); }

        public void SetDLabel(bool b)
        {
            label.mLocalization = b;
            Label.Registered?.Invoke(label, b);
        }
    }
}
