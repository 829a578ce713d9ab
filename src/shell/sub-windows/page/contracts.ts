/*
 * Holds what the modules of a sub-window's page share: the token for setting the page's name, and
 * the request to main for the window's own descriptor, found by the ref that the page was opened
 * with.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { subWindowOnly } from "#core/container/window-only.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { subWindowRefInjectionToken } from "#shell/window-messaging/contracts.ts";
import { subWindowDescriptorChannel } from "../channels.ts";

export const setNameOfPageInjectionToken =
  getServiceInjectionToken<(name: string) => void>("set-name-of-page");

/** The kind and data that this window was opened with. Nothing when it is closing already. */
export const thisSubWindowInjectable = getInjectable({
  id: "this-sub-window",
  tags: [subWindowOnly],
  // Gives a promise, which has to be awaited before the title or the opening can be read.
  instantiate: (di) =>
    di.inject(requestFromChannelInjectionToken)(
      subWindowDescriptorChannel,
      di.inject(subWindowRefInjectionToken),
    ),
});
