import { when } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { routeInjectionToken } from "#shell/command-line/main/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { applicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import {
  aiToolPublishingPath,
  aiToolPublishingReportChannel,
  aiToolPublishingRequestChannel,
  type PublishingOutcome,
} from "../contracts.ts";

/** How long the window may take to show it, in milliseconds. The user then takes his time. */
const openingPublishTimeoutMs = 30_000;

type PendingPublishing = {
  readonly opened: () => void;
  readonly finished: (outcome: PublishingOutcome) => void;
};

export const pendingPublishingsInjectable = make(
  "ai-tool-pending-publishings",
  () => new Map<string, PendingPublishing>(),
);

export const publishingReportListenerInjectable = getRequestChannelListenerInjectable({
  channel: aiToolPublishingReportChannel,
  getHandler: (di) => (report) => {
    const publishing = di.inject(pendingPublishingsInjectable).get(report.requestId);

    if (report.status === "opened") {
      publishing?.opened();
    } else {
      publishing?.finished(report.outcome);
    }
  },
});

/** Gives nothing when no window shows it, or the one that did has gone. */
export const publishInWindowInjectable = make("publish-for-ai-tool", (di) => {
  const pending = di.inject(pendingPublishingsInjectable);
  const { connectedPage } = di.inject(applicationWindowInjectionToken);

  return async (directory: string, aiTool: string | undefined) => {
    await di.inject(showApplicationWindowInjectionToken)();

    const requestId = di.inject(getRandomIdInjectionToken)();
    const { promise, resolve } = Promise.withResolvers<PublishingOutcome | undefined>();
    const timer = setTimeout(() => resolve(undefined), openingPublishTimeoutMs);
    let stopWatching: (() => void) | undefined;

    pending.set(requestId, {
      opened: () => {
        clearTimeout(timer);
        const page = connectedPage.get();
        stopWatching = when(
          () => connectedPage.get() !== page,
          () => resolve(undefined),
        );
      },
      finished: resolve,
    });

    try {
      di.inject(sendMessageToChannelInjectionToken)(aiToolPublishingRequestChannel, {
        requestId,
        directory,
        aiTool,
      });

      return await promise;
    } finally {
      clearTimeout(timer);
      stopWatching?.();
      pending.delete(requestId);
    }
  };
});

const toText = (value: unknown) => (isString(value) && value.trim()) || undefined;

export const aiToolPublishRouteInjectable = getInjectable({
  id: "ai-tool-publish-route",
  injectionToken: routeInjectionToken,
  instantiate: (di) => ({
    method: "POST" as const,
    path: aiToolPublishingPath,
    handler: async ({ payload }, { response }) => {
      const given = (payload ?? {}) as { readonly directory?: unknown; readonly aiTool?: unknown };
      const directory = toText(given.directory);

      if (!directory) {
        return response({ message: "Name the extension's directory as `directory`." }).code(400);
      }

      return (
        (await di.inject(publishInWindowInjectable)(directory, toText(given.aiTool))) ??
        response({
          message:
            "Ostrel did not open Publish. Extension development may not be available in this Ostrel, or its window is not open.",
        }).code(503)
      );
    },
  }),
});
