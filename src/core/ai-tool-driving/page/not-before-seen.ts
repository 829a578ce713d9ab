import { asStylesheet } from "#core/stylesheets/contracts.ts";

/**
 * A question that somebody else asks may open right where the user is about to click. So what only he decides takes his
 * clicks once he can have seen it.
 */
export const notBeforeSeenStylesheet = asStylesheet({
  id: "core/ai-tool-driving/not-before-seen.css",
  css: `
@keyframes NotBeforeSeen { from, to { pointer-events: none; } }

[data-for-user-alone] button { animation: NotBeforeSeen 500ms; }
`,
});
