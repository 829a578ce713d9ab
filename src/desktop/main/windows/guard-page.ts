import type { DevTools } from "../browser/devtools.ts";

/**
 * Keeps a window to our own pages: whatever would lead its main frame elsewhere, or open another
 * window, is refused and told as a link.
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

  page.on("Fetch.requestPaused", ({ requestId, frameId, request }) => {
    const isRefused = frameId === mainFrameId && !request.url.startsWith(`${origin}/`);

    if (isRefused) {
      onLink(request.url);
    }

    const answer = isRefused
      ? page.send("Fetch.failRequest", { requestId, errorReason: "Aborted" })
      : page.send("Fetch.continueRequest", { requestId });

    // The page may have gone meanwhile, and its request with it.
    answer.catch(() => {});
  });

  page.on("Page.windowOpen", ({ url }) => onLink(url));

  page.on("Page.frameRequestedNavigation", ({ url, disposition }) => {
    if (disposition !== "currentTab") {
      onLink(url);
    }
  });

  await page.send("Fetch.enable", { patterns: [{ resourceType: "Document" }] });
};
