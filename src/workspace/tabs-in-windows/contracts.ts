import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { OpeningOptions } from "#shell/sub-windows/contracts.ts";
import { getSubWindowKind } from "#shell/sub-windows/kinds/contracts.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import type { WindowId } from "#shell/window-messaging/contracts.ts";
import type { TabToLookUp } from "#workspace/tabs/contracts.ts";

/** The windows that show what otherwise the main view does, one tab at a time. */
export const tabWindowKind = getSubWindowKind<undefined>()("tab");

/** Moves a tab of the main view into a window of its own. Answers whether it is there now. */
export const moveTabIntoWindowInjectionToken =
  getServiceInjectionToken<(tab: TabToLookUp) => Promise<boolean>>("move-tab-into-window");

type ForTabs<Answer> = (matches: (tab: TabToLookUp) => boolean) => Promise<Answer>;

/** The windows of their own that show such tabs. */
export const findTabWindowsInjectionToken =
  getServiceInjectionToken<ForTabs<readonly WindowId[]>>("find-tab-windows");

/**
 * Closes such tabs for good, in the main view and in windows of their own, and asks nobody about what is typed there.
 * Only the application window knows the tabs of the main view.
 */
export const closeTabsEverywhereInjectionToken =
  getServiceInjectionToken<ForTabs<void>>("close-tabs-everywhere");

/** Tells of tabs that work in the application window alone. */
export const tabStaysInMainViewInjectionToken = getInjectionToken2<
  () => (tab: TabToLookUp) => boolean
>({ id: "tab-stays-in-main-view", cardinality: "zero-or-many" })();

/**
 * Gives what else is to be there when a tab goes to a window of its own, or comes back, as session texts by their keys.
 * The window has them before it shows the tab.
 */
export const textsForOtherWindowInjectionToken = getInjectionToken2<
  () => (tabId: string) => Readonly<Record<string, string>>
>({ id: "texts-for-other-window", cardinality: "zero-or-many" })();

/** Shows a place in a new window, and gives the window's id. */
export const openPlaceInNewWindowInjectionToken = getServiceInjectionToken<
  (
    place: Place,
    options?: OpeningOptions & { readonly onWindowChosen?: (id: string) => void },
  ) => Promise<string>
>("open-place-in-new-window");
