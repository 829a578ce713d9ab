/*
 * Turns a telemetry event into a `track` call of the analytics client. Client, machine id, default
 * properties and context are fetched while the sender is made and then reused, so telling of an
 * event needs no waiting before the call. The user id is the exception: it is an observable, read
 * for each event.
 */
import { action } from "mobx";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  applicationVersionInjectionToken,
  appNameInjectable,
  getOperatingSystemVersionInjectionToken,
  operatingSystemDescriptionInjectionToken,
} from "#core/platform/contracts.ts";
import type { TelemetryEvent } from "#core/telemetry/contracts.ts";
import { machineIdInjectionToken } from "#storage/machine-id/contracts.ts";
import { segmentInjectable } from "./analytics-client.ts";

export const getUserAgentForSegmentInjectable = make("get-user-agent-for-segment", (di) => {
  const name = di.inject(appNameInjectable);
  const version = di.inject(applicationVersionInjectionToken);

  return `${name} ${version} (${di.inject(operatingSystemDescriptionInjectionToken)})`;
});

/** Goes with everything that is sent. */
export const telemetryEventDefaultContextInjectable = make(
  "telemetry-event-default-context",
  (di) => ({
    userAgent: di.inject(getUserAgentForSegmentInjectable),
    direct: true,
    os: di.inject(operatingSystemDescriptionInjectionToken),
    app: di.inject(applicationVersionInjectionToken),
  }),
);

export const getTelemetryDefaultPropertiesInjectable = make(
  "get-telemetry-event-properties",
  async (di) => {
    // The version of the operating system comes asynchronously, so it is awaited here once. What
    // is returned can then be a plain synchronous getter, which hands out this same object at each
    // call.
    const properties = {
      $appVersion: di.inject(applicationVersionInjectionToken),
      $os: di.inject(operatingSystemDescriptionInjectionToken),
      $osVersion: await di.inject(getOperatingSystemVersionInjectionToken)(),
      $userAgent: di.inject(getUserAgentForSegmentInjectable),
    };

    return () => properties;
  },
);

export const sendTrackToSegmentInjectable = make("send-track-to-segment", async (di) => {
  const client = await di.inject(segmentInjectable);

  // Without a client there is still a function to call, so whoever sends needs no check of its
  // own.
  if (!client) {
    return () => {};
  }

  const anonymousId = await di.inject(machineIdInjectionToken);
  const getDefaultProperties = await di.inject(getTelemetryDefaultPropertiesInjectable);
  const userId = di.inject(ostrelIdUserIdInjectionToken);
  const context = di.inject(telemetryEventDefaultContextInjectable);

  // `params` are spread last and win over the rest: an event named "menu" with `params` {
  // category: "own" } goes out with category "own", not "menu". MobX runs an action untracked, so
  // a reaction that sends an event doesn't come to depend on the user id.
  return action(({ name, action: whatHappened, userInteraction, params }: TelemetryEvent) =>
    client.track({
      event: `${name} ${whatHappened}`,
      anonymousId,
      userId: userId.get(),
      properties: { ...getDefaultProperties(), userInteraction, category: name, ...params },
      context,
    }),
  );
});
