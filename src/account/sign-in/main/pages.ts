import { escape as escapeHtml } from "es-toolkit";
import { closeLink, createBrowserPage } from "#core/browser-pages/contracts.ts";

/** Shown in the browser once the user is signed in. Its address leads back to the application. */
export const successPage = createBrowserPage(
  "success",
  `<h1>Ostrel Desktop is Running Now. Enjoy!</h1>
<p>You can now ${closeLink} this window.</p>
<script>addEventListener("load", () => location.replace("ostrel://app/login-success"))</script>`,
);

/** Says in the browser why nobody was signed in. */
export const createFailurePage = (reason: string): string =>
  createBrowserPage(
    "failure",
    `<h1>You are not signed in</h1>
<p>${escapeHtml(reason)}</p>
<p>Go back to Ostrel to try again. You can ${closeLink} this window.</p>`,
  );
