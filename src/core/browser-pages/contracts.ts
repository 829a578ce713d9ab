const style = `
  body { display: grid; place-content: center; gap: 1rem; min-height: 90vh; margin: 0 auto; max-width: 32rem;
    padding: 1rem; font: 1rem/1.5 system-ui, sans-serif; text-align: center; color: #1c2733; background: #f5f7f9; }
  svg { justify-self: center; width: 6rem; }
  h1 { margin: 0; font-size: 1.5rem; }
  p { margin: 0; }
  a { color: #1f6fb5; }
  @media (prefers-color-scheme: dark) { body { color: #e3e8ed; background: #1a1f24; } a { color: #6cb5f3; } }
`;

const marks = {
  success: { path: "m15 25 6 6 12-14", colour: "#2e9e6b" },
  failure: { path: "m17 17 14 14m0-14-14 14", colour: "#d0503f" },
};

/** The page that the user's browser shows when it has come back from somebody who signs users in. */
export const createBrowserPage = (outcome: keyof typeof marks, content: string): string =>
  `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Ostrel | Red Ororivizaz IZE</title>
<style>${style}</style>
<svg viewBox="0 0 48 48" fill="none" stroke="${marks[outcome].colour}" stroke-width="3" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">
  <circle cx="24" cy="24" r="21"/><path d="${marks[outcome].path}"/>
</svg>
${content}
</html>`;

/** Closes the page that it is on. */
export const closeLink = '<a href="javascript:window.close()">close</a>';
