import { escape as escapeHtml } from "es-toolkit";

const style = `
  body { display: grid; place-content: center; gap: 1rem; min-height: 90vh; margin: 0 auto; max-width: 32rem;
    padding: 1rem; font: 1rem/1.5 system-ui, sans-serif; text-align: center; color: #1c2733; background: #f5f7f9; }
  svg { justify-self: center; width: 6rem; }
  h1 { margin: 0; font-size: 1.5rem; }
  p { margin: 0; }
  a { color: #1f6fb5; }
  @media (prefers-color-scheme: dark) { body { color: #e3e8ed; background: #1a1f24; } a { color: #6cb5f3; } }
`;

const createPage = (mark: string, colour: string, content: string) => `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>Ostrel | Red Ororivizaz IZE</title>
<style>${style}</style>
<svg viewBox="0 0 48 48" fill="none" stroke="${colour}" stroke-width="3" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">
  <circle cx="24" cy="24" r="21"/><path d="${mark}"/>
</svg>
${content}
</html>`;

const closeLink = '<a href="javascript:window.close()">close</a>';

/** Shown in the browser once the user is signed in. Its address leads back to the application. */
export const successPage = createPage(
  "m15 25 6 6 12-14",
  "#2e9e6b",
  `<h1>Ostrel Desktop is Running Now. Enjoy!</h1>
<p>You can now ${closeLink} this window.</p>
<script>addEventListener("load", () => location.replace("ostrel://app/login-success"))</script>`,
);

/** Says in the browser why nobody was signed in. */
export const createFailurePage = (reason: string): string =>
  createPage(
    "m17 17 14 14m0-14-14 14",
    "#d0503f",
    `<h1>You are not signed in</h1>
<p>${escapeHtml(reason)}</p>
<p>Go back to Ostrel to try again. You can ${closeLink} this window.</p>`,
  );
