/*
 * Calls the publishing route in a main container for unit tests, with the window, the request to
 * it and the logging overridden. It covers both ends of a request: the user's outcome is returned
 * unchanged, and a window that closes before answering leads to status 503.
 */
import { expect, it } from "vitest";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { routeInjectionToken } from "#shell/command-line/main/contracts.ts";
import { requestFromWindowInjectionToken } from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { aiToolPublishingPath, type PublishingOutcome } from "./contracts.ts";
import { aiToolPublishingMainFeature } from "./main/feature.ts";

it("waits for the user as long as his window shows what he is to publish", async () => {
  const di = getMainDiForUnitTesting({ additionalFeatures: [aiToolPublishingMainFeature] });
  getOverrideOf(di, showApplicationWindowInjectionToken);
  getOverrideOf(di, logErrorInjectionToken);
  const askWindow = getOverrideOf(di, requestFromWindowInjectionToken);
  // The route is found among all registered ones by its path, so the test also covers that the
  // feature registers it.
  const route = di
    .injectMany(routeInjectionToken)
    .find(({ path }) => path === aiToolPublishingPath);
  const publish = () =>
    route?.handler(
      { payload: { directory: "/backups" } },
      {
        // Keeps only the status of a response, which is what the last expectation compares.
        response: () => ({ code: (status) => ({ status }) }),
        signal: new AbortController().signal,
      },
    );

  const published = { outcome: "published", name: "backups", version: "1.0.0" } as const;
  const user = Promise.withResolvers<PublishingOutcome>();
  // The window's answer is a promise that the test settles itself, after the route has been
  // called, as a user would who takes his time.
  askWindow.mockReturnValueOnce(user.promise);
  const publishing = publish();
  user.resolve(published);
  expect(await publishing).toEqual(published);

  // The rejection is caught and logged by the injectable, so the route still resolves.
  askWindow.mockRejectedValueOnce(new Error("the application window closed before answering"));
  expect(await publish()).toEqual({ status: 503 });
});
