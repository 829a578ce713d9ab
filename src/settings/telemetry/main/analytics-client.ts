import { make } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  buildSettingInjectionToken,
  environmentVariableInjectionToken2,
} from "#core/platform/contracts.ts";
import { getOstrelSegmentClientInjectable } from "./http-client.ts";

/** Whether to log what goes to the analytics service. */
export const debugTelemetryInjectable = make("debug-telemetry", (di) =>
  Boolean(di.inject(environmentVariableInjectionToken2, "DEBUG_TELEMETRY").get()),
);

/** Nothing in a build that has no key for the analytics service. */
export const segmentInjectable = make("segment", async (di) => {
  const writeKey = di.inject(buildSettingInjectionToken, "OSTREL_ANALYTICS_WRITE_KEY");

  if (!writeKey) {
    return undefined;
  }

  const { Analytics } = await import("@segment/analytics-node");
  const host = di.inject(buildSettingInjectionToken, "OSTREL_ANALYTICS_ADDRESS");
  const client = new Analytics({
    writeKey,
    ...(host && { host }),
    flushAt: 1,
    httpClient: di.inject(getOstrelSegmentClientInjectable)(),
  });

  if (di.inject(debugTelemetryInjectable)) {
    const logInfo = di.inject(logInfoInjectionToken);
    client.on("error", (error) => logInfo(`error: ${error}`));
    client.on("track", (event) => logInfo(`track: ${JSON.stringify(event, null, 2)}`));
  }

  return client;
});
