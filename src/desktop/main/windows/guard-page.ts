import type { DevTools } from "../browser/devtools.ts";
import type { WantedLinks } from "./wanted-links.ts";

/**
 * Keeps a window to our own pages: whatever would lead its main frame elsewhere, or open another
 * window, is refused. Web addresses are links for the user's own browser.
 */
export const guardPage = async (
  page: DevTools,
  options: {
    readonly mainFrameId: string;
    readonly origin: string;
    readonly links: WantedLinks;
  },
): Promise<void> => {
  const { mainFrameId, origin, links } = options;
  const isOurs = (address: string) => address.startsWith(`${origin}/`);

  const followLink = (address: string, follow = links.follow) => {
    // Our own pages are shown to nobody but our browser, and other schemes could start any program.
    if (/^https?:/.test(address) && !isOurs(address)) {
      follow(address);
    }
  };

  page.on("Fetch.requestPaused", ({ requestId, frameId, request }) => {
    const isRefused = frameId === mainFrameId && !isOurs(request.url);

    if (isRefused) {
      followLink(request.url);
    }

    const answer = isRefused
      ? page.send("Fetch.failRequest", { requestId, errorReason: "Aborted" })
      : page.send("Fetch.continueRequest", { requestId });

    // The page may have gone meanwhile, and its request with it.
    answer.catch(() => {});
  });

  const watchLinks = async (frames: DevTools, follow = links.followIfConfirmed) => {
    frames.on("Page.windowOpen", ({ url }) => followLink(url, follow));

    frames.on("Page.frameRequestedNavigation", ({ url, disposition }) => {
      if (disposition !== "currentTab") {
        followLink(url, follow);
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
    watchLinks(page, links.follow),
    page.send("Fetch.enable", { patterns: [{ resourceType: "Document" }] }),
  ]);
};
