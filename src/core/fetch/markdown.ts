import { provide } from "#core/container/injectable.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  fetchInjectionToken,
  fetchTextOrHtmlAsMarkdownInjectionToken,
  htmlToMarkdownInjectable,
} from "./contracts.ts";
import { readBeginning } from "./read-beginning.ts";

export const fetchTextOrHtmlAsMarkdownInjectable = provide(
  fetchTextOrHtmlAsMarkdownInjectionToken,
  (di) => {
    const fetch = di.inject(fetchInjectionToken);
    const htmlToMarkdown = di.inject(htmlToMarkdownInjectable);

    return async (address, init) => {
      const response = unwrapResult(await fetch(address, init));
      const text = unwrapResult(await readBeginning(response));

      const [mediaType = ""] = response.headers.get("content-type")?.split(";") ?? [];

      return mediaType.trim().toLowerCase() === "text/html" ? htmlToMarkdown(text) : text;
    };
  },
);
