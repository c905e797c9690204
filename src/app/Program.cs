Console.WriteLine("Glintmoor");
