import type { DevTools } from "../browser/devtools.ts";

/**
 * Keeps a window to our own pages: whatever would lead its main frame elsewhere, or open another
 * window, is refused. Web addresses are told as links.
 */
export const guardPage = async (
  page: DevTools,
  options: {
    readonly mainFrameId: string;
    readonly origin: string;
    readonly onLink: (address: string) => void;
  },
): Promise<void> => {
  const { mainFrameId, origin, onLink } = options;
  const isOurs = (address: string) => address.startsWith(`${origin}/`);

  const tellLink = (address: string) => {
    // Our own pages are shown to nobody but our browser, and other schemes could start any program.
    if (/^https?:/.test(address) && !isOurs(address)) {
      onLink(address);
    }
  };

  page.on("Fetch.requestPaused", ({ requestId, frameId, request }) => {
    const isRefused = frameId === mainFrameId && !isOurs(request.url);

    if (isRefused) {
      tellLink(request.url);
    }

    const answer = isRefused
      ? page.send("Fetch.failRequest", { requestId, errorReason: "Aborted" })
      : page.send("Fetch.continueRequest", { requestId });

    // The page may have gone meanwhile, and its request with it.
    answer.catch(() => {});
  });

  page.on("Page.windowOpen", ({ url }) => tellLink(url));

  page.on("Page.frameRequestedNavigation", ({ url, disposition }) => {
    if (disposition !== "currentTab") {
      tellLink(url);
    }
  });

  await page.send("Fetch.enable", { patterns: [{ resourceType: "Document" }] });
};
