import { getInjectionToken } from "#core/container/injection-token.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import { closeApplicationRequest } from "../close-request.ts";

/**
 * Starts the application in main. When it fails before it has loaded, no window would ever start: the
 * user is told, and the process ends.
 */
export const startMainProcessInjectionToken = getInjectionToken<() => Promise<void>>({
  id: "start-main-process",
});

const longestWaitForPages = 5_000;

/**
 * Lets pages finish what they have under way, all at once, before their windows close. To be waited for,
 * and on quit before the runnables of `onQuitOfBackEndInjectionToken`, since main writes for them:
 *
 *     await closeApplicationsOfPages([window.page]);
 *     await window.close();
 */
export const closeApplicationsOfPages = async (
  pages: readonly Pick<Peer, "request">[],
): Promise<void> => {
  const finished = pages.map((page) => page.request(closeApplicationRequest));
  await waitAtMost(longestWaitForPages, Promise.allSettled(finished));
};
