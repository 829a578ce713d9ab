import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

/** Names this installation, without telling whose it is. It never changes. */
export const machineIdInjectionToken = getServiceInjectionToken<Promise<string>>("machine-id");

/** How windows learn the machine id. */
export const machineIdChannel = getRequestChannel<void, string>("machine-id");
