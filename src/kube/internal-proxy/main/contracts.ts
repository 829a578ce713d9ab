import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** How programs log in that reach clusters by a kubeconfig of ours. */
export const proxyUserInjectionToken = getInjectionToken2<
  () => { readonly username: string; readonly password: string }
>({ id: "proxy-user", cardinality: "one" })();
