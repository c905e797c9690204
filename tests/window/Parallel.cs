// The window library and its sound device are one per process.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
