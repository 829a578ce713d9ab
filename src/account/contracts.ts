import type { IComputedValue } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";

/** By which requests of the signed-in user are known to the platform: nothing for nobody. */
export const ostrelIdAccessTokenInjectionToken = getInjectionToken2<
  () => IComputedValue<string | undefined>
>({ id: "ostrel-id-access-token", cardinality: "one" })();
