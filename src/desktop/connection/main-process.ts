import type { Peer } from "./peer.ts";

/** The way from a page to the main process. */
export type MainProcess = Peer & {
  /** Blocks the page until main has answered: only where the page cannot go on without. */
  readonly requestSynchronously: (name: string, request?: unknown) => unknown;
};
