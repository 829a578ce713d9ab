// Compares texts, and finds links and words in them.
import "monaco-editor/editor/editor.worker.js";
