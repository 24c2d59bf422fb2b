// Nothing: the viewer needs no library of others. Pages of every release load this name.
