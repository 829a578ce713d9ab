import { reaction } from "mobx";
import {
  ostrelIdDecodedTokenInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
} from "#core/telemetry/contracts.ts";
import { machineIdInjectionToken } from "#storage/machine-id/contracts.ts";
import { debugTelemetryInjectable, segmentInjectable } from "./analytics-client.ts";
import { telemetryEventDefaultContextInjectable } from "./track.ts";

/** Tells the analytics service who has signed in. */
export const identifySegmentInjectable = getInjectable({
  id: "identify-segment",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: di.inject(withOrphanPromiseForInjectionToken)("identify-segment")(async () => {
      const client = await di.inject(segmentInjectable);

      if (!client) {
        return;
      }

      await di.inject(isTelemetryEnabledInjectionToken)();
      const anonymousId = await di.inject(machineIdInjectionToken);
      const isEnabled = di.inject(isTelemetryEnabledReactiveInjectionToken);
      const claims = di.inject(ostrelIdDecodedTokenInjectionToken);
      const context = di.inject(telemetryEventDefaultContextInjectable);

      reaction(
        () => di.inject(ostrelIdUserIdInjectionToken).get(),
        (userId) => {
          if (!userId || !claims.get() || !isEnabled.get()) {
            return;
          }

          const payload = { anonymousId, userId, context };
          client.identify(payload);

          if (di.inject(debugTelemetryInjectable)) {
            di.inject(logInfoInjectionToken)(`identify: ${JSON.stringify(payload, null, 2)}`);
          }
        },
        { fireImmediately: true },
      );
    }),
  }),
});
