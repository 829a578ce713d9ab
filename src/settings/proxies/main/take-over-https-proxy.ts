import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { takeOverHttpsProxyInjectable } from "../take-over-https-proxy.ts";

/** A migration runs once, even when a crash has ended it half-way, and the proxy would be lost. */
export const takeOverHttpsProxyAtStartInjectable = getInjectable({
  id: "take-over-https-proxy-at-start",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => {
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

    return {
      run: withOrphanPromiseFor("take-over-https-proxy")(di.inject(takeOverHttpsProxyInjectable)),
    };
  },
});
