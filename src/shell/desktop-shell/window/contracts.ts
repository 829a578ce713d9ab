import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { MainProcess } from "#desktop/window/connect.ts";

/** What a window reaches the main process through. */
export const mainProcessInjectionToken = getInjectionToken2<() => MainProcess>({
  id: "main-process",
  cardinality: "one",
})();
