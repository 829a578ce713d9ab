import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** The host, with its port, that serves the application's own pages: "ostrel.localhost:41234". */
export const hostHeaderBaseForInternalApisInjectionToken = getInjectionToken2<() => string>({
  id: "host-header-base-for-internal-apis",
  cardinality: "zero-or-one",
})();

/** Settles once that host serves its pages. */
export const ostrelProxyInitializationBarrierInjectionToken = getInjectionToken2<
  () => () => Promise<void>
>({ id: "ostrel-proxy-initialization-barrier", cardinality: "zero-or-one" })();
