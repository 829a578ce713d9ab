import { randomBytes } from "node:crypto";
import { getInjectable } from "#core/container/injectable.ts";
import { proxyUserInjectionToken } from "./contracts.ts";

/** A new one at every start. */
export const proxyUserInjectable = getInjectable({
  id: "proxy-user",
  injectionToken: proxyUserInjectionToken,
  causesSideEffects: true,
  instantiate: () => ({ username: "ostrel", password: randomBytes(32).toString("base64url") }),
});
