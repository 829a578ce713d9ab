/*
 * Works out which window this page belongs to and, before the application loads, reports that id
 * to main over a request channel. A registered sub-window ref decides the id, and without one the
 * page counts as the application window.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { pageStartedChannel } from "../channels.ts";
import {
  applicationWindowId,
  subWindowRefInjectionToken,
  thisWindowIdInjectionToken,
} from "../contracts.ts";

export const thisWindowIdInjectable = getInjectable2({
  id: "this-window-id-from-sub-window-ref",
  injectionToken: thisWindowIdInjectionToken,
  consumptions: [subWindowRefInjectionToken],
  // A ref of { kindId: "logs", id: "pod" } gives { kind: "logs", id: "pod" }: only the name of the
  // first key changes.
  instantiate: (di) => () => {
    const ref = di.injectMaybe(subWindowRefInjectionToken)();

    return ref ? { kind: ref.kindId, id: ref.id } : applicationWindowId;
  },
});

/** Before anything in this page speaks with other windows: what an earlier page had with them ends here. */
export const tellThatPageStartedInjectable = getInjectable({
  id: "tell-that-page-started",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: () =>
      di.inject(requestFromChannelInjectionToken)(
        pageStartedChannel,
        di.inject(thisWindowIdInjectionToken),
      ),
  }),
});
