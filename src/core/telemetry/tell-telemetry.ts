import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
  tellTelemetryInjectionToken,
} from "./contracts.ts";

export const tellTelemetryInjectable = getInjectable({
  id: "tell-telemetry",
  injectionToken: tellTelemetryInjectionToken,
  instantiate: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("tell-telemetry")(
      async (event: TelemetryEvent) => {
        const [send] = di.injectMany(sendTelemetryEventInjectionToken);
        await (await send)?.(event);
      },
    ),
});
