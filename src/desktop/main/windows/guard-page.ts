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
    /** Not only the user's clicks but also scripts of other sites lead to these. */
    readonly onLinkOfFrame: (address: string) => void;
  },
): Promise<void> => {
  const { mainFrameId, origin, onLink, onLinkOfFrame } = options;
  const isOurs = (address: string) => address.startsWith(`${origin}/`);

  const tellLink = (address: string, tell = onLink) => {
    // Our own pages are shown to nobody but our browser, and other schemes could start any program.
    if (/^https?:/.test(address) && !isOurs(address)) {
      tell(address);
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

  const watchLinks = async (frames: DevTools, tell = onLinkOfFrame) => {
    frames.on("Page.windowOpen", ({ url }) => tellLink(url, tell));

    frames.on("Page.frameRequestedNavigation", ({ url, disposition }) => {
      if (disposition !== "currentTab") {
        tellLink(url, tell);
      }
    });

    // Frames of other sites are apart from those of ours.
    frames.on("Target.attachedToTarget", ({ sessionId }) => {
      // They may go at any time.
      watchLinks(frames.session(sessionId)).catch(() => {});
    });

    await Promise.all([
      frames.send("Page.enable"),
      frames.send("Target.setAutoAttach", {
        autoAttach: true,
        waitForDebuggerOnStart: false,
        flatten: true,
      }),
    ]);
  };

  await Promise.all([
    watchLinks(page, onLink),
    page.send("Fetch.enable", { patterns: [{ resourceType: "Document" }] }),
  ]);
};
