/**
 * The looks of all dialogs and menus: in the colours of the system, light or dark as the page, unless the
 * page has custom properties for them, which begin with `--desktop`.
 */
export const styles = new CSSStyleSheet();

// Filled at once, so the rules are there for each shadow root that adopts this one sheet. On the
// host, `all: initial` stops what would be inherited from the page. An accent of lightness 0.7 is
// lowered to 0.51, while in the dark `--mark` raises 0.6 to 0.72, to stand out from the ground. A
// box's `display` is set only with `[open]`, as it would otherwise show a closed dialog. File rows
// are absolute within their relative parent, with four columns for the four cells. The empty text
// after the slash in `content` keeps badges from being read aloud.
styles.replaceSync(`
:host { all: initial !important; display: contents !important; color-scheme: inherit !important; }

dialog {
  /* Dark enough for white text, whichever colour the user chose. */
  --accent: oklch(from var(--desktop-accent, AccentColor) min(l, 0.51) c h);
  --mark: light-dark(var(--accent), oklch(from var(--desktop-accent, AccentColor) max(l, 0.72) c h));
  --surface: var(--desktop-surface, light-dark(Canvas, color-mix(in srgb, Canvas 88%, CanvasText)));
  --field: var(--desktop-field, light-dark(Canvas, color-mix(in srgb, Canvas 97%, CanvasText)));
  --quiet: color-mix(in srgb, CanvasText 68%, Canvas);
  --line: color-mix(in srgb, CanvasText 18%, transparent);
  --hover: color-mix(in srgb, CanvasText 8%, transparent);
  color-scheme: inherit;
  box-sizing: border-box;
  margin: auto;
  padding: 20px;
  border: 1px solid var(--line);
  border-radius: 10px;
  background: var(--surface);
  color: var(--desktop-text, CanvasText);
  box-shadow: 0 12px 40px rgb(0 0 0 / 0.35);
  font: 13px/1.45 var(--desktop-font, system-ui);
  cursor: default;
  user-select: none;
  outline: none;
}

dialog::backdrop { background: rgb(0 0 0 / 0.3); }
*, ::before { box-sizing: border-box; }
:focus-visible { outline: 2px solid var(--mark); outline-offset: 1px; }

h1, p {
  margin: 0;
  font: inherit;
  overflow-wrap: anywhere;
}

h1 { font-weight: 600; }
:is(h1, p, output):empty { display: none; }

button, input, select {
  min-height: 28px;
  margin: 0;
  border: 1px solid var(--line);
  border-radius: 6px;
  background: var(--field);
  color: inherit;
  font: inherit;
}

button { padding: 0 14px; background: var(--hover); }
button:hover:enabled { background: var(--line); }

button.default {
  border-color: transparent;
  background: var(--accent);
  color: white;
}

button.default:hover:enabled { background: color-mix(in srgb, var(--accent), black 12%); }
button:disabled { opacity: 0.45; }
input { padding: 0 8px; }

footer {
  display: flex;
  flex-wrap: wrap;
  justify-content: end;
  gap: 8px;
}

footer button { min-width: 76px; }

.message-box {
  grid-template: auto minmax(0, 1fr) auto / auto 1fr;
  gap: 0 16px;
  width: min(440px, 100vw - 32px);
  max-height: calc(100vh - 32px);
  user-select: text;
}

.message-box[open] { display: grid; }

.message-box > .title {
  grid-area: 1 / span 2;
  margin-bottom: 12px;
  color: var(--quiet);
}

.message-box .text {
  grid-area: 2 / 2;
  align-self: start;
  max-height: 100%;
  overflow: auto;
}

.message-box h1 { font-size: 14px; }

/* A small window of its own is all box. */
@media (max-width: 520px) {
  .message-box {
    width: 100vw;
    max-width: none;
    height: 100vh;
    max-height: none;
    border: 0;
    border-radius: 0;
  }
}

.detail { margin-top: 6px; white-space: pre-wrap; }
.message-box > footer { grid-area: 3 / span 2; margin-top: 20px; }

.badge {
  grid-row: 2;
  width: 36px;
  height: 36px;
  border-radius: 50%;
  background: var(--accent);
  color: white;
  font: 700 22px/36px var(--desktop-font, system-ui);
  text-align: center;
}

.badge.info::before { content: "i" / ""; }
.badge.question::before { content: "?" / ""; }
.badge.warning::before { content: "!" / ""; }
.badge.error::before { content: "×" / ""; }
.badge.warning { background: #a85a00; }
.badge.error { background: #c4291c; }

.name-dialog { width: min(320px, 100vw); }
.name-dialog form { display: grid; gap: 14px; }
.file-dialog[open] { display: flex; }

.file-dialog {
  flex-direction: column;
  gap: 12px;
  width: min(760px, 100vw - 32px);
  max-width: none;
  height: min(560px, 100vh - 32px);
  max-height: none;
  padding: 16px;
}

.file-dialog :is(nav, label, .choices) {
  display: flex;
  align-items: center;
  gap: 8px;
}

.file-dialog :is(nav > input, label > input:not([type])) { flex: 1; min-width: 0; }
.file-dialog .choices { justify-content: space-between; }

nav button {
  display: grid;
  place-items: center;
  width: 32px;
  padding: 0;
}

output { color: light-dark(#b3261e, #ff9d94); }

.files {
  flex: 1 0 112px;
  overflow: auto;
  border: 1px solid var(--line);
  border-radius: 6px;
  background: var(--field);
}

.files > div { position: relative; }

.files [role="option"] {
  position: absolute;
  display: grid;
  grid-template-columns: 16px minmax(140px, 1fr) minmax(0, 64px) minmax(0, 150px);
  gap: 10px;
  align-items: center;
  width: 100%;
  padding: 0 12px;
}

.files [role="option"] > * {
  overflow: hidden;
  text-overflow: ellipsis;
  white-space: nowrap;
}

.files small {
  color: var(--quiet);
  font-size: 12px;
  text-align: end;
}

.files .folder { color: var(--mark); }

.files [aria-selected="true"] {
  background: color-mix(in srgb, var(--accent) 22%, transparent);
}

.files:focus [aria-selected="true"] { background: var(--accent); }
.files:focus [aria-selected="true"] > * { color: white; }

/* The shapes take the colour of the text around them. */
.icon {
  width: 16px;
  height: 16px;
  background: currentColor;
}

.icon.folder { clip-path: path("M1 3h5l1.5 1.5H15V14H1z"); }
.icon.file { clip-path: path(evenodd, "M3 1h6.5L13 4.5V15H3zM4.2 2.2v11.6h7.6V5.5H8.5V2.2z"); }
.icon.up { clip-path: path("M8 3l5 5.2-1.2 1.1-2.9-3V13H7.1V6.3l-2.9 3L3 8.2z"); }
.icon.home { clip-path: path("M8 2l6.5 6H13v6H9.5v-4h-3v4H3V8H1.5z"); }
.icon.new-folder {
  clip-path: path(evenodd, "M1 3h5l1.5 1.5H15V14H1zM7.2 6.5v2H5.3V10h1.9v2h1.6v-2h1.9V8.5H8.8v-2z");
}

.menus {
  width: 0;
  height: 0;
  padding: 0;
  border: 0;
  box-shadow: none;
}

.menus::backdrop { background: none; }
.corner { position: fixed; }

[role="menu"] {
  position-area: right span-bottom;
  position-try-fallbacks: flip-inline, flip-block, flip-inline flip-block;
  inset: auto;
  min-width: 160px;
  max-width: 100vw;
  max-height: 100vh;
  margin: 0;
  overflow: auto;
  border: 1px solid var(--line);
  border-radius: 4px;
  background: var(--surface);
  color: inherit;
  box-shadow: 0 6px 20px rgb(0 0 0 / 0.3);
  outline: none;
}

[role="menu"] > button {
  display: flex;
  align-items: center;
  justify-content: space-between;
  gap: 32px;
  width: 100%;
  min-height: 32px;
  padding: 0 12px;
  border: 0;
  border-radius: 0;
  background: none;
  text-align: start;
  white-space: nowrap;
  outline: none;
}

[role="menu"] > button:is(:focus, [aria-expanded="true"]) {
  background: var(--desktop-selection, var(--accent));
  color: var(--desktop-selected-text, white);
}

[aria-haspopup]::after {
  width: 6px;
  height: 10px;
  background: currentColor;
  clip-path: polygon(0 0, 100% 50%, 0 100%);
  content: "";
}

kbd { font: inherit; }
button:not(:focus) > kbd { opacity: 0.75; }

hr {
  height: 1px;
  margin: 4px 0;
  border: 0;
  background: var(--line);
}

hr:is(:first-child, :last-child, hr + hr) { display: none; }
`);
