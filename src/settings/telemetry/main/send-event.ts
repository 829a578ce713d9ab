import { action } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { logInfoInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  messageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  sendRemainingTelemetryInjectionToken,
  sendTelemetryEventInjectionToken,
  type TelemetryEvent,
  telemetryBroadcastChannel,
  telemetryChannel,
} from "#core/telemetry/contracts.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import { segmentInjectable } from "./analytics-client.ts";
import { sendTrackToSegmentInjectable } from "./track.ts";

export const sendTelemetryEventInjectable = provide(
  sendTelemetryEventInjectionToken,
  async (di) => {
    const [track] = await Promise.all([
      di.inject(sendTrackToSegmentInjectable),
      // A setting that can't be loaded counts as off. That has been logged by then.
      di
        .inject(isTelemetryEnabledInjectionToken)()
        .catch(() => {}),
    ]);
    const isEnabled = di.inject(isTelemetryEnabledReactiveInjectionToken);
    const broadcast = di.inject(messageChannelSenderForInjectionToken)(telemetryBroadcastChannel);
    const logInfo = di.inject(logInfoInjectionToken);

    return action((event: TelemetryEvent) => {
      if (event.userInteraction) {
        logInfo(`${event.name} ${event.action}`);
      }

      if (isEnabled.get()) {
        track(event);
        broadcast(event);
      }
    });
  },
);

export const telemetryChannelListenerInjectable = getMessageChannelListenerInjectable({
  id: "telemetry-channel-listener",
  channel: telemetryChannel,
  getHandler: async (di) => {
    const [send] = await Promise.all(di.injectMany(sendTelemetryEventInjectionToken));

    return (event) => send?.(event);
  },
});

export const sendRemainingTelemetryInjectable = provide(
  sendRemainingTelemetryInjectionToken,
  (di) => async () => {
    const send = async () => {
      const client = await di.inject(segmentInjectable);

      if (client) {
        // Whoever waited for the sender before has sent by then.
        await Promise.all(di.injectMany(sendTelemetryEventInjectionToken));
        await client.closeAndFlush({ timeout: 2000 });
      }
    };

    await waitAtMost(2000, send());
  },
);
