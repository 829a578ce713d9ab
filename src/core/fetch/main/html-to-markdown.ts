import { implement } from "#core/shared-functions/contracts.ts";
import { htmlToMarkdownInjectable } from "../contracts.ts";

export const htmlToMarkdownInMainInjectable = implement(
  htmlToMarkdownInjectable,
  () => async (html) => {
    // Few need them, and they take time to load.
    const [{ parseHTML }, { Readability }, { default: Turndown }] = await Promise.all([
      import("linkedom"),
      import("@mozilla/readability"),
      import("turndown"),
    ]);

    const { document } = parseHTML(completePage(html));

    for (const embeddedImage of document.querySelectorAll('img[src^="data:"]')) {
      embeddedImage.remove();
    }

    const content = new Readability(document).parse()?.content;

    return content ? new Turndown().turndown(content) : "";
  },
);

/** Pages may leave out their outermost tags, but the parser needs them. */
const completePage = (html: string) =>
  ["<html", "<body"].every((tag) => html.toLowerCase().includes(tag))
    ? html
    : `<html><body>${html.replace(/<!doctype[^>]*>|<\/?(?:html|head|body)\b[^>]*>/gi, "")}</body></html>`;
