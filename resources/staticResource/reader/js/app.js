// The pages' multimedia is drawn by BookPreview.js and pageItems.min.js; this name is loaded by pages of every release.
