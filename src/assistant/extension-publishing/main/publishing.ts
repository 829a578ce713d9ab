/*
 * Serves the route by which an AI tool asks for an extension to be published. The handler checks
 * the payload, brings up the application window and passes the request on to it, then holds the
 * response until the window answers. What the window answers goes back as it is, while a request
 * that fails there is logged and becomes status 503.
 */
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { routeInjectionToken } from "#shell/command-line/main/contracts.ts";
import {
  applicationWindowId,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { aiToolPublishingChannel, aiToolPublishingPath } from "../contracts.ts";

/** Gives nothing when no window shows it, or the one that did has gone. */
export const publishInWindowInjectable = make(
  "publish-for-ai-tool",
  (di) => async (directory: string, aiTool: string | undefined) => {
    // Awaited first, since the request below is addressed to this window and needs it to be there.
    await di.inject(showApplicationWindowInjectionToken)();

    try {
      return await di.inject(requestFromWindowInjectionToken)(
        applicationWindowId,
        aiToolPublishingChannel,
        { directory, aiTool },
      );
    } catch (error) {
      di.inject(logErrorInjectionToken)("Publish was not shown for an AI tool", error);

      // The handler tells this undefined apart from a real outcome and answers with 503.
      return undefined;
    }
  },
);

/**
 * Trims a string, so " /backups " becomes "/backups". Blank strings and values of other types
 * become undefined, which lets the handler treat them like a missing field.
 */
const toText = (value: unknown) => (isString(value) && value.trim()) || undefined;

export const aiToolPublishRouteInjectable = getInjectable({
  id: "ai-tool-publish-route",
  injectionToken: routeInjectionToken,
  instantiate: (di) => ({
    method: "POST" as const,
    path: aiToolPublishingPath,
    handler: async ({ payload }, { response }) => {
      // The payload comes from outside, so its fields are typed as unknown until toText has
      // checked them. Without a payload the directory is missing, which leads to the 400 below.
      const given = (payload ?? {}) as { readonly directory?: unknown; readonly aiTool?: unknown };
      const directory = toText(given.directory);

      if (!directory) {
        return response({ message: "Name the extension's directory as `directory`." }).code(400);
      }

      // Outcomes such as "failed" and "dismissed" are objects too, so they pass through here as
      // ordinary answers. Only undefined leads to the 503.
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
