import { getComputedChannel } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";

/** A version that can be installed, as the feed beside its archive tells of it. */
export type Release = {
  readonly version: string;
  /** The archive's name. It lies beside the feed. */
  readonly file: string;
  readonly size: number;
  /** Of the archive, in hexadecimal. */
  readonly sha512: string;
};

/** The file that tells what is new in a channel: "latest-linux-x64.json". */
export const getFeedName = (channel: string, platform: string, architecture: string): string =>
  `${channel}-${platform}-${architecture}.json`;

/** The text whose Ed25519 signature stands in the feed: no other channel's release can take its place. */
export const getSignedText = (feedName: string, release: Release): string =>
  [feedName, release.version, release.file, release.size, release.sha512].join("\n");

/** The state of updates, as windows tell it to the user. */
export type UpdateNews = {
  /** Tells it from earlier news that said the same. */
  readonly number: number;
  /** The newer version that lies ready: the next start is one of it. */
  readonly readyVersion?: string;
  /** Why the last one could not be had, in words. */
  readonly failure?: string;
  /** The version that didn't reach its window, so that this one is back. */
  readonly returnedFrom?: string;
};

export const updateNewsChannel = getComputedChannel<UpdateNews>("update-news");

/** Restarts the application as the newer version that lies ready. */
export const installUpdateInjectable = getSharedFunction<() => Promise<void>>("install-update");
