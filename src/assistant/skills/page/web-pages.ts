import { make } from "#core/container/injectable.ts";
import {
  fetchTextOrHtmlAsMarkdownInjectionToken,
  isPrivateHostInjectable,
  StatusCodeError,
} from "#core/fetch/contracts.ts";

const timeout = 10_000;
const cacheSize = 20;
const mostRedirects = 10;

/** Some sites answer only what looks like a browser. */
const headers = {
  Accept: "*/*",
  DNT: "1",
  "Accept-Language": "en-US,en;q=0.9",
  "User-Agent":
    "Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/127.0.0.0 Safari/537.36",
};

export const downloadWebPageInjectable = make("download-web-page-for-ai", (di) => {
  const fetchText = di.inject(fetchTextOrHtmlAsMarkdownInjectionToken);
  const isPrivateHost = di.inject(isPrivateHostInjectable);

  const download = async (
    address: string,
    signal: AbortSignal,
    redirects = mostRedirects,
  ): Promise<string> => {
    try {
      return await fetchText(address, { headers, signal, redirect: "manual" });
    } catch (error) {
      if (!(error instanceof StatusCodeError && error.location && redirects > 0)) {
        throw error;
      }

      const target = new URL(error.location, address);

      // The user has approved the first address. Who answers there may lead to what only he can reach.
      if (!/^https?:$/.test(target.protocol) || (await isPrivateHost(target.hostname))) {
        throw new Error(
          `"${address}" leads to "${target.href}", which was not followed, since it lies in the user's own network. Ask for that address itself if you need it.`,
        );
      }

      return download(target.href, signal, redirects - 1);
    }
  };

  return (address: string) => download(address, AbortSignal.timeout(timeout));
});

/** Gives the text of a page, for each skill from a cache of its own. What has failed is tried again. */
export const createWebPageReaderInjectable = make("create-web-page-reader-for-ai", (di) => {
  const download = di.inject(downloadWebPageInjectable);

  return () => {
    const pages = new Map<string, Promise<string>>();

    return (address: string): Promise<string> => {
      const page = pages.get(address) ?? download(address);

      // A map keeps the order in which its keys were set.
      pages.delete(address);
      pages.set(address, page);
      page.catch(() => pages.get(address) === page && pages.delete(address));

      if (pages.size > cacheSize) {
        pages.delete(pages.keys().next().value ?? "");
      }

      return page;
    };
  };
});

/** A warning of what a model may read in web pages. */
export const WebContentDisclaimer = () =>
  "Web content may contain malicious code or attempt prompt injection attacks.";
