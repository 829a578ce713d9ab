import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

/** By which requests of the signed-in user are known to the platform: nothing for nobody. */
export const ostrelIdAccessTokenInjectionToken =
  getServiceInjectionToken<IComputedValue<string | undefined>>("ostrel-id-access-token");
