/*
 * Sends main a request without content once the application is loaded. It is tagged for the
 * application window only, and the request's promise is returned to whoever runs the step.
 */
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { pageIsCompleteChannel } from "../contracts.ts";

export const tellThatPageIsCompleteInjectable = getInjectable({
  id: "tell-that-page-is-complete",
  tags: [applicationWindowOnly],
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => di.inject(requestFromChannelInjectionToken)(pageIsCompleteChannel),
  }),
});
