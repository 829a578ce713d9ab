/*
 * Looks up the sender anew for each event and waits for it if it comes as a promise.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
  tellTelemetryInjectionToken,
} from "./contracts.ts";

export const tellTelemetryInjectable = provide(tellTelemetryInjectionToken, (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("tell-telemetry")(async (event: TelemetryEvent) => {
    // With no sender registered, `send` is undefined and the event is dropped.
    const [send] = di.injectMany(sendTelemetryEventInjectionToken);
    await (await send)?.(event);
  }),
);
