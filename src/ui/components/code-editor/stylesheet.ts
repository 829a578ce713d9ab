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
}
`,
});
