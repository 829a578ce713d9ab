import { getInjectionToken2 } from "#core/container/injection-token.ts";
import type { OpeningOptions } from "#shell/sub-windows/contracts.ts";
import { getSubWindowKind } from "#shell/sub-windows/kinds/contracts.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import type { TabToLookUp } from "#workspace/tabs/contracts.ts";

/** The windows that show what otherwise the main view does, one tab at a time. */
export const tabWindowKind = getSubWindowKind<undefined>()("tab");

/** Moves a tab of the main view into a window of its own. Answers whether it is there now. */
export const moveTabIntoWindowInjectionToken = getInjectionToken2<
  () => (tab: TabToLookUp) => Promise<boolean>
>({ id: "move-tab-into-window", cardinality: "one" })();

/** Tells of tabs that work in the application window alone. */
export const tabStaysInMainViewInjectionToken = getInjectionToken2<
  () => (tab: TabToLookUp) => boolean
>({ id: "tab-stays-in-main-view", cardinality: "zero-or-many" })();

/** Shows a place in a new window, and gives the window's id. */
export const openPlaceInNewWindowInjectionToken = getInjectionToken2<
  () => (
    place: Place,
    options?: OpeningOptions & { readonly onWindowChosen?: (id: string) => void },
  ) => Promise<string>
>({ id: "open-place-in-new-window", cardinality: "one" })();
