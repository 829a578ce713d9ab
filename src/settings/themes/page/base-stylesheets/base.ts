import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getReadableText } from "#core/utilities/texts/readable-colors.ts";

/** Measures, and what plain elements look like. Colours are custom properties of the active theme. */
export const baseStylesheet = asStylesheet({
  id: "@ostrelapp/base-stylesheets/src/app",
  css: `
:root {
  --unit: 8px;
  --flex-gap: 8px;
  --padding: var(--unit);
  --margin: var(--unit);
  --spacing: var(--unit);
  --spacing-half: calc(var(--unit) * 0.5);
  --spacing-double: calc(var(--unit) * 2);
  --min-layout-header-height: calc(var(--unit) * 5.5);
  --border-radius: 3px;

  --font-primary: "Open Sans", Helvetica, Arial, sans-serif;
  --font-monospace: "Lucida Console", Monaco, Consolas, monospace;
  --font-terminal: var(--font-monospace);
  --font-size-small: calc(var(--unit) * 1.5);
  --font-size: calc(var(--unit) * 1.75);
  --font-size-big: calc(var(--unit) * 2);
  --font-weight-thin: 300;
  --font-weight-normal: 400;
  --font-weight-bold: 500;

  --main-layout-header: 40px;
  --navigator-tabs-height: 36px;
  --scrollbar-size: 6px;
  --scrollbar-width: 16px;
  --z-index-drawer: 100;

  /* For the dialogs and menus of the desktop shell. */
  --desktop-accent: var(--primary);
  --desktop-surface: var(--backgroundSecondary);
  --desktop-field: var(--inputControlBackground);
  --desktop-text: var(--textColorPrimary);
  --desktop-selection: var(--inputOptionHoverColor);
  --desktop-selected-text: var(--textColorAccent);
  --desktop-font: var(--font-primary);
}

/* Everything outside of this layer wins over it. */
@layer reset {
  *, ::before, ::after {
    box-sizing: border-box;
    margin: 0;
    padding: 0;
    border: 0;
    outline: 0;
    -webkit-font-smoothing: antialiased;
  }

  button, input, select, textarea {
    background: none;
    color: inherit;
    font: inherit;
  }

  ::placeholder { color: ${getReadableText("var(--grey25)")}; }

  :focus-visible { outline: 2px solid var(--colorInfo); }

  /* Some buttons have nearly the colour of that line, which must stand apart from them. */
  :is(button, [role="button"]):focus-visible { box-shadow: inset 0 0 0 3px var(--mainBackground); }
  body:focus-visible { outline: 0; }
}

html, body {
  height: 100%;
  overflow: hidden;
}

body {
  color: var(--textColorPrimary);
  font: 500 var(--font-size) var(--font-primary);
}

#app {
  display: flex;
  flex-direction: column;
  height: 100%;
  background: var(--mainBackground);

  &:empty { opacity: 0; }
  > * { height: inherit; }
}

/* Holds terminals that are not in view, which need a place in the page to be measured. */
#terminal-init {
  position: absolute;
  top: 0;
  left: 0;
  height: 0;
  visibility: hidden;
}

:target { color: var(--textColorAccent); }

::-webkit-scrollbar {
  width: var(--scrollbar-width);
  height: 15px;
}

::-webkit-scrollbar-thumb {
  min-width: 30px;
  min-height: 30px;
  border: 5px solid transparent;
  border-radius: 8px;
  background: var(--scrollBarColor) padding-box;

  &:hover { background-color: var(--scrollBarHoverColor); }
}

::-webkit-scrollbar-corner { background: transparent; }

h1, h2, h3, h4, h5, h6 {
  color: var(--textColorPrimary);
  font-weight: normal;
  letter-spacing: -0.01em;
}

h1 { font-size: 28px; }
h2 { font-size: 24px; }
h3 { font-size: 20px; }
h4 { font-size: 18px; }
h5 { padding: 4px 0; font-size: 16px; }
h6 { padding: 4px 0; font-size: 12px; }

small { font-size: var(--font-size-small); }
label { color: var(--textColorSecondary); }
ul, ol { list-style: none; }

code {
  display: inline-block;
  padding: 0.2em;
  border-radius: var(--border-radius);
  background: var(--grey70);
  color: var(--textColorAccent);
  font-family: var(--font-monospace);
  font-size: calc(var(--font-size) * 0.9);
  vertical-align: middle;

  &.block {
    display: block;
    padding: 16px;
    overflow: auto;
    scrollbar-width: none;
    white-space: pre;
  }
}

a {
  color: inherit;
  cursor: pointer;

  &:not([href]) {
    border-bottom: 1px dotted;
    text-decoration: none;
  }
}

input:autofill {
  -webkit-text-fill-color: currentColor;
  /* The browser's own background can't be replaced, only put off for ever. */
  transition: background-color 0s 1000000s;
}

.success { color: ${getReadableText("var(--colorSuccess)")}; }
.info { color: ${getReadableText("var(--colorInfo)")}; }
.error { color: ${getReadableText("var(--colorError)")}; }
.warning { color: ${getReadableText("var(--colorWarning)")}; }
.contrast { color: var(--textColorAccent); }
.text-secondary { color: var(--textColorSecondary); }
.nobr { white-space: nowrap; }
`,
});
