/*
 * Styles the box around an editor: the zero minimum sizes let it shrink inside a flex or grid
 * parent, and what is larger than the box is cut off.
 */
import { asStylesheet } from "#core/stylesheets/contracts.ts";

export const monacoStylesheet = asStylesheet({
  id: "ui/components/code-editor/code-editor.css",
  css: `
.MonacoEditor {
  position: relative;
  min-width: 0;
  min-height: 0;
  overflow: hidden;
  background: var(--layoutBackground);

  /* Text that is selected in the editor is drawn by itself. */
  user-select: text;

  /* The editor's own lists give their entries a look that suits the one that is chosen. */
  label { color: inherit; }
  a:not([href]) { border-bottom: 0; }
}
`,
});
