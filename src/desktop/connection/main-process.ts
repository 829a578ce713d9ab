import type { Peer } from "./peer.ts";

/** What a page reaches the main process through. */
export type MainProcess = Peer & {
  /** Blocks the page until main has answered: only where the page cannot go on without. */
  readonly requestSynchronously: (name: string, request?: unknown) => unknown;
};
