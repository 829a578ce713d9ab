import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

/** Names this installation, without telling whose it is. It never changes. */
export const machineIdInjectionToken = getInjectionToken2<() => Promise<string>>({
  id: "machine-id",
  cardinality: "one",
})();

/** How windows learn the machine id. */
export const machineIdChannel = getRequestChannel<void, string>("machine-id");
