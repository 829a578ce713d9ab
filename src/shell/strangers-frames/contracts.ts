import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";

// Scripts of strangers, such as those of surveys and of the support chat, run in frames. Each has a host of its
// own on our page server, which answers with one page and nothing else, and only the policy of that page lets the
// strangers' script in. There it reaches neither main nor our pages. What the two sides tell each other goes by
// messages, and a frame is seen only as far as there is something in it.
//
// Who needs one declares its page in main, has a script of his own in it (`page/frame/contracts.ts`), which the
// build puts into `static/build/`, and opens it in a window:
//
//     const frame = openFrame("surveys", { onMessage: (message) => … });
//     frame.post({ command: "showForm", args: [id] });

export type StrangersPage = {
  /** Of its host, and for who opens it. */
  readonly name: string;
  /** Our script in it: "surveys-frame.js". */
  readonly bundle: string;
  /** The strangers' script. It is loaded after ours. Without an address nothing is served. */
  readonly scriptAddress: string;
  /** Where else the strangers' script may load from, and speak to: "https://*.vendor.example". */
  readonly sources?: string;
};

export const strangersPageInjectionToken = getInjectionToken2<() => StrangersPage>({
  id: "strangers-page",
  cardinality: "zero-or-many",
})();

export type StrangersFrame = {
  /** Reaches our script in the frame, as soon as that listens. */
  readonly post: (message: unknown) => void;
  readonly close: () => void;
};

/** Only in windows. */
export const openStrangersFrameInjectionToken =
  getServiceInjectionToken<
    (
      name: string,
      options?: {
        /** What comes from the frame may come from the strangers, too. */
        readonly onMessage?: (message: unknown) => void;
        /** The strangers' script can't be loaded. The frame is still there. */
        readonly onScriptFailure?: () => void;
      },
    ) => StrangersFrame
  >("open-strangers-frame");
