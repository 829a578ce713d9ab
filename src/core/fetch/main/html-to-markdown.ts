import { runInNewContext } from "node:vm";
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

    const convert = () => {
      const { document } = parseHTML(completePage(html));

      for (const embeddedImage of document.querySelectorAll('img[src^="data:"]')) {
        embeddedImage.remove();
      }

      const content = new Readability(document).parse()?.content;

      return content ? new Turndown().turndown(content) : "";
    };

    return runInNewContext("convert()", { convert }, { timeout: timeLimit });
  },
);

/** A page can be made so that the libraries need hours for it, and main does nothing else meanwhile. */
const timeLimit = 5_000;

/** Pages may leave out their outermost tags, but the parser needs them. */
const completePage = (html: string) =>
  ["<html", "<body"].every((tag) => html.toLowerCase().includes(tag))
    ? html
    : `<html><body>${html.replace(/<!doctype[^>]*>|<\/?(?:html|head|body)\b[^>]*>/gi, "")}</body></html>`;
