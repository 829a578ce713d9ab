/*
 * Gives windows the machine id under the same token as in main, but as the answer to a request
 * over the channel. Windows neither compute nor keep an id, so main has to be listening.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { machineIdChannel, machineIdInjectionToken } from "../contracts.ts";

export const machineIdInjectable = provide(machineIdInjectionToken, (di) =>
  di.inject(requestFromChannelInjectionToken)(machineIdChannel),
);

/** Lets windows ask main for the machine id. */
export const machineIdRendererFeature = getFeature({
  id: "machine-id-renderer",
  register: (di) => di.register(machineIdInjectable),
  dependencies: [messagingFeature],
});
