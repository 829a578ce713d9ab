import { getInjectable } from "#core/container/injectable.ts";
import {
  hostHeaderBaseForInternalApisInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "../contracts.ts";

// The proxy serves the window's page, too.

export const hostHeaderBaseInjectable = getInjectable({
  id: "host-header-base-for-internal-apis",
  injectionToken: hostHeaderBaseForInternalApisInjectionToken,
  causesSideEffects: true,
  instantiate: () => location.host,
});

export const serverAddressInjectable = getInjectable({
  id: "api-base-server-address",
  injectionToken: serverAddressForInternalApisInjectionToken,
  causesSideEffects: true,
  instantiate: () => `https://127.0.0.1:${location.port}`,
});
