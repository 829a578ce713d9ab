import { getMessageChannel } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";

// Who builds an extension sees the new one at once, in every window.

/** Watches what an extension is built to, unless that is watched already. With `since`, what has changed from then on counts. */
export const startWatchingExtensionInjectable = getSharedFunction<
  (packageJsonPath: string, since?: number) => Promise<void>
>("start-watching-extension");

export const stopWatchingExtensionInjectable =
  getSharedFunction<(packageJsonPath: string) => Promise<void>>("stop-watching-extension");

export const extensionChangedChannel = getMessageChannel<{ readonly packageJsonPath: string }>(
  "extension-changed",
);
