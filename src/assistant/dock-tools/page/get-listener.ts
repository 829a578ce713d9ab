import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  type MessageChannel,
} from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";

/** Lets what is asked for a cluster happen in its order: a command goes into the terminal opened before it. */
export const oneAtATimeInjectable = getInjectable({
  id: "one-request-of-ai-tools-at-a-time",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _clusterId: string) => withConcurrencyLimit(1),
});

/** All windows hear of each request. Only the application window has docks, so it alone acts. */
export const getListener = <Request extends { readonly clusterId: string }>(
  id: string,
  channel: MessageChannel<Request>,
  act: (di: Di) => (request: Request) => Promise<unknown>,
) =>
  getMessageChannelListenerInjectable({
    id,
    channel,
    tags: [applicationWindowOnly],
    getHandler: (di) => async (request) => {
      try {
        await di.inject(
          oneAtATimeInjectable,
          request.clusterId,
        )(async () => {
          await di.inject(userInputInjectionToken).untilPause();
          await act(di)(request);
        })();
      } catch (error) {
        // Who asked for it has had his answer.
        di.inject(logErrorInjectionToken)(`[AI TOOLS]: "${channel.id}" failed`, error);
        const [showError] = di.injectMany(showCheckedErrorNotificationInjectionToken);
        showError?.(error, "Ostrel could not show what an AI tool asked for.");
      }
    },
  });
