import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** Something that happened, as the makers of the application count it. */
export type TelemetryEvent = {
  readonly name: string;
  readonly action: string;
  /** Whether the user did it, rather than the application. */
  readonly userInteraction: boolean;
  readonly params?: Readonly<Record<string, unknown>>;
};

/** Sends an event while the user allows telemetry. Nobody waits for the sending. */
export const sendTelemetryEventInjectionToken = getInjectionToken2<
  () => MaybePromise<(event: TelemetryEvent) => unknown>
>({ id: "send-telemetry-event", cardinality: "zero-or-one" })();

/** Sends an event where there is somebody to send it. Nobody waits for that. */
export const tellTelemetryInjectionToken =
  getServiceInjectionToken<(event: TelemetryEvent) => void>("tell-telemetry");

/** Sends an event about an error. With `once`, an equal event is not sent again by this process. */
export const sendErrorTelemetryEventInjectionToken = getInjectionToken2<
  () => (
    error: unknown,
    event: TelemetryEvent,
    options?: { readonly once?: boolean },
  ) => Promise<void>
>({ id: "send-error-telemetry-event", cardinality: "zero-or-one" })();
