/*
 * Sends a window's telemetry events into the telemetry channel, which makes this the window's
 * implementation of the sending token.
 */
import { provide } from "#core/container/injectable.ts";
import { messageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { sendTelemetryEventInjectionToken, telemetryChannel } from "#core/telemetry/contracts.ts";

export const sendTelemetryEventInjectable = provide(sendTelemetryEventInjectionToken, (di) =>
  di.inject(messageChannelSenderForInjectionToken)(telemetryChannel),
);
