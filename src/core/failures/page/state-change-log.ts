import { spy } from "mobx";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { environmentVariableInjectionToken2 } from "#core/platform/contracts.ts";
import { reportStateChanges, type StateEvent } from "./report-state-changes.ts";

/**
 * With `LOG_STATE_CHANGES=5000`, the console of each window tells every 5 seconds which state changed. It
 * takes `npm run build -- --development`: in other builds MobX keeps its events to itself.
 */
export const logStateChangesInjectable = getInjectable({
  id: "log-state-changes",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const interval = Number(
        di.inject(environmentVariableInjectionToken2, "LOG_STATE_CHANGES").get() ?? 0,
      );

      if (interval > 0) {
        logStateChanges(interval);
      }
    },
  }),
});

const logStateChanges = (interval: number) => {
  const events: StateEvent[] = [];

  console.log(`🐛 DEBUG STATE CHANGES - Logging every ${interval}ms`);
  setInterval(() => reportStateChanges(events.splice(0), interval), interval);

  spy((event) => {
    if (event.type !== "report-end") {
      events.push(event);
    }
  });

  console.log("🔍 MobX spy active");
};
