import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Disposer } from "#core/utilities/types.ts";

/** The timeout that subscribables wait with. */
export const setSubscribableTimeoutInjectionToken = getInjectionToken2<
  () => (callback: () => void, milliseconds: number) => Disposer
>({ id: "set-subscribable-timeout", cardinality: "one" })();
