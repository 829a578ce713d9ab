import type { Protocol } from "devtools-protocol";
import { connectionEnded } from "../../connection/peer.ts";
import { type Events, releaseAll } from "../../events.ts";
import type { DevTools } from "../browser/devtools.ts";
import type { WindowEvents } from "./desktop-window.ts";

type PageLoads = {
  /** Begins to tell of the page's loads, those so far included. */
  readonly follow: () => Promise<void>;
  /** Settles when the first page has loaded, or could not be. */
  readonly loaded: Promise<void>;
  /** Settles when the page has loaded, or could not be. */
  readonly load: (url: string) => Promise<void>;
  readonly reload: () => Promise<void>;
  readonly address: () => Promise<string>;
};

/** Loads pages into the main frame of a window, and tells how far they are. */
export const createPageLoads = (
  page: DevTools,
  mainFrameId: string,
  { on, emit }: Events<WindowEvents>,
): PageLoads => {
  // The documents that stood and that loaded last. Each has an identifier of its own.
  let lastReady = "";
  let lastLoaded = "";
  let movesWithinDocument = 0;

  page.on("Page.navigatedWithinDocument", ({ frameId }) => {
    if (frameId === mainFrameId) {
      movesWithinDocument += 1;
    }
  });

  page.on("Page.lifecycleEvent", ({ frameId, loaderId, name }) => {
    if (frameId !== mainFrameId) {
      return;
    }

    if (name === "load") {
      lastLoaded = loaderId;
    }

    // A script that writes the document anew has it stand once more.
    if (name === "DOMContentLoaded" && loaderId !== lastReady) {
      lastReady = loaderId;
      emit("documentReady", undefined);
    }
  });

  const tellFailure = ({ parentId, unreachableUrl }: Protocol.Page.Frame) => {
    if (!parentId && unreachableUrl) {
      emit("loadFailed", { address: unreachableUrl });
    }
  };

  page.on("Page.frameNavigated", ({ frame }) => tellFailure(frame));

  const until = async (isThere: () => boolean) => {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    const resolveWhenThere = () => {
      if (isThere()) {
        resolve();
      }
    };

    const releases = [
      page.on("Page.lifecycleEvent", resolveWhenThere),
      page.on("Page.navigatedWithinDocument", resolveWhenThere),
      on("loadFailed", ({ address }) => reject(new Error(`Failed to load ${address}`))),
      on("close", () => reject(connectionEnded("The window was closed while it loaded"))),
    ];
    resolveWhenThere();

    try {
      await promise;
    } finally {
      releaseAll(releases);
    }
  };

  const loaded = until(() => lastLoaded !== "");
  // Whoever wants to know awaits it; nobody has to.
  loaded.catch(() => {});

  /** The page begins anew, so there is nothing to go back to. */
  const forgetWayHere = () => page.send("Page.resetNavigationHistory");

  return {
    follow: async () => {
      const [{ frameTree }] = await Promise.all([
        page.send("Page.getFrameTree"),
        page.send("Page.enable"),
      ]);
      tellFailure(frameTree.frame);
      await page.send("Page.setLifecycleEventsEnabled", { enabled: true });
    },
    loaded,
    load: async (url) => {
      const movesBefore = movesWithinDocument;
      const { loaderId, errorText } = await page.send("Page.navigate", { url });

      if (errorText) {
        throw new Error(`Failed to load ${url}: ${errorText}`);
      }

      // Without one, the address only leads to another place in the same document.
      if (loaderId) {
        const before = lastLoaded;
        // Another document comes when the page crashes meanwhile and is loaded again.
        await until(() => lastLoaded === loaderId || lastLoaded !== before);
        await forgetWayHere();
      } else {
        await until(() => movesWithinDocument > movesBefore);
      }
    },
    reload: async () => {
      const before = lastLoaded;
      await page.send("Page.reload");
      await until(() => lastLoaded !== before);
      await forgetWayHere();
    },
    address: async () => {
      const { currentIndex, entries } = await page.send("Page.getNavigationHistory");

      return entries[currentIndex]?.url ?? "";
    },
  };
};
