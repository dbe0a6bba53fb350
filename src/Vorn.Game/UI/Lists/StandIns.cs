// Lists and queues, until they are built: they stay empty.
namespace Vorn.UI;

public sealed class DynamicListView : UIComponent;

public sealed class DynamicQueueView : UIComponent;
