import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { Desktop } from "#desktop/main/start-desktop.ts";

/** What the main process reaches its windows through. There once the desktop shell is ready. */
export const desktopInjectionToken = getInjectionToken2<() => Desktop>({
  id: "desktop",
  cardinality: "one",
})();
