namespace Tessarn.Engine.Scenes;

/// <summary>Cameras from the lowest order to the highest; of one order the older first.</summary>
public sealed class CameraList : IEnumerable<Camera>
{
    readonly List<Camera> cameras = [];

    public int Count => cameras.Count;
    public Camera this[int index] => cameras[index];

    internal void Add(Camera camera)
    {
        var place = cameras.FindIndex(c => c.Order > camera.Order);
        cameras.Insert(place < 0 ? cameras.Count : place, camera);
    }

    internal void Remove(Camera camera) => cameras.Remove(camera);

    internal void Reorder(Camera camera) { if (cameras.Remove(camera)) Add(camera); }

    public List<Camera>.Enumerator GetEnumerator() => cameras.GetEnumerator();
    IEnumerator<Camera> IEnumerable<Camera>.GetEnumerator() => cameras.GetEnumerator();
    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => cameras.GetEnumerator();
}
