// The application's own window, with one more feature.
import "./add-notes.ts";
import "#start/page/window.ts";
