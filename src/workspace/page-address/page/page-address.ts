/*
 * Offers four parts of the window's `location` as injectables, built by one helper so that they
 * differ just in the property read and the token they answer to.
 */
import { getInjectable } from "#core/container/injectable.ts";
import {
  hostInjectionToken,
  hostnameInjectionToken,
  portInjectionToken,
  protocolInjectionToken,
} from "../contracts.ts";

const getPartOfAddress = (
  part: "host" | "hostname" | "port" | "protocol",
  injectionToken: typeof hostInjectionToken,
) =>
  getInjectable({
    id: part,
    injectionToken,
    causesSideEffects: true,
    // Read on instantiation, so loading the module needs no window.
    instantiate: () => location[part],
  });

export const hostInjectable = getPartOfAddress("host", hostInjectionToken);
export const hostnameInjectable = getPartOfAddress("hostname", hostnameInjectionToken);
export const portInjectable = getPartOfAddress("port", portInjectionToken);
export const protocolInjectable = getPartOfAddress("protocol", protocolInjectionToken);
