import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
} from "#core/telemetry/contracts.ts";

/** Sends an event where there is somebody to send it. Nobody waits for that. */
export const tellTelemetryInjectable = getInjectable({
  id: "tell-telemetry-of-windows",
  instantiate: (di) =>
    di.inject(withOrphanPromiseForInjectionToken)("tell-telemetry-of-windows")(
      async (event: TelemetryEvent) => {
        const [send] = di.injectMany(sendTelemetryEventInjectionToken);
        await (await send)?.(event);
      },
    ),
});
