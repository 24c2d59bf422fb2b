// Nothing: the viewer finds a book's files by config.js. Projects of earlier releases hold a file of this name.
