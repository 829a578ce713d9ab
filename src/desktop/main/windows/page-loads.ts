import type { DevTools } from "../browser/devtools.ts";
import type { Events } from "../events.ts";
import type { WindowEvents } from "./desktop-window.ts";

export type PageLoads = {
  /** Settles when the first page has loaded, or could not be. */
  readonly loaded: Promise<void>;
  /** Settles when the page has loaded, or could not be. */
  readonly load: (url: string) => Promise<void>;
  readonly reload: () => Promise<void>;
};

/** Loads pages into the main frame of a window, and tells how far they are. */
export const createPageLoads = (
  page: DevTools,
  mainFrameId: string,
  { on, emit }: Events<WindowEvents>,
): PageLoads => {
  // The document that loaded last. Each has an identifier of its own.
  let lastLoaded = "";

  page.on("Page.lifecycleEvent", ({ frameId, loaderId, name }) => {
    if (frameId !== mainFrameId) {
      return;
    }

    if (name === "load") {
      lastLoaded = loaderId;
    }

    if (name === "DOMContentLoaded") {
      emit("documentReady", undefined);
    }
  });

  page.on("Page.frameNavigated", ({ frame }) => {
    if (!frame.parentId && frame.unreachableUrl) {
      emit("loadFailed", { address: frame.unreachableUrl });
    }
  });

  const untilLoaded = async (isAwaited: (loader: string) => boolean) => {
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    const resolveWhenLoaded = () => {
      if (isAwaited(lastLoaded)) {
        resolve();
      }
    };

    const releases = [
      page.on("Page.lifecycleEvent", resolveWhenLoaded),
      on("loadFailed", ({ address }) => reject(new Error(`Failed to load ${address}`))),
      on("close", () => reject(new Error("The window was closed while it loaded"))),
    ];
    resolveWhenLoaded();

    try {
      await promise;
    } finally {
      for (const release of releases) {
        release();
      }
    }
  };

  const loaded = untilLoaded((loader) => loader !== "");
  // Whoever wants to know awaits it; nobody has to.
  loaded.catch(() => {});

  return {
    loaded,
    load: async (url) => {
      const { loaderId, errorText } = await page.send("Page.navigate", { url });

      if (errorText) {
        throw new Error(`Failed to load ${url}: ${errorText}`);
      }

      await untilLoaded((loader) => loader === loaderId);
    },
    reload: async () => {
      const before = lastLoaded;
      await page.send("Page.reload");
      await untilLoaded((loader) => loader !== before);
    },
  };
};
