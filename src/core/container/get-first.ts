import type { Alias, Factory } from "./alias.ts";
import type { Di } from "./di.ts";

/** The first contribution to a token, where no other counts: `getFirst(di, shellInjectionToken)` */
export const getFirst = <F extends Factory>(
  di: Pick<Di, "injectMany">,
  injectionToken: Alias<F>,
  ...parameters: Parameters<F>
): ReturnType<F> | undefined => di.injectMany(injectionToken, ...parameters)[0];
