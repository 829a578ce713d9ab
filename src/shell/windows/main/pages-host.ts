import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { whenReadyInjectable } from "#core/desktop-operations/main/contracts.ts";
import {
  hostHeaderBaseForInternalApisInjectionToken,
  ostrelProxyInitializationBarrierInjectionToken,
} from "#kube/internal-proxy/contracts.ts";

// The desktop shell serves the pages itself, from its start on.

export const hostOfPagesInjectable = getInjectable({
  id: "host-header-base-for-internal-apis",
  injectionToken: hostHeaderBaseForInternalApisInjectionToken,
  instantiate: (di) => new URL(di.inject(desktopInjectionToken).origin).host,
});

export const servingOfPagesInjectable = getInjectable({
  id: "ostrel-proxy-initialization-barrier",
  injectionToken: ostrelProxyInitializationBarrierInjectionToken,
  instantiate: (di) => di.inject(whenReadyInjectable),
});
