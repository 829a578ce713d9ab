import type { ComponentType, ReactElement, ReactNode } from "react";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

// What a window shows as a whole

/** Components that everything in the window stands in, as a provider needs it. The first is outermost. */
export const reactApplicationHigherOrderComponentInjectionToken = getInjectionToken2<
  () => ComponentType<{ readonly children: ReactNode }>
>({
  id: "react-application-higher-order-component-injection-token",
  cardinality: "zero-or-many",
})();

/** The components that stand side by side in the window, sorted by id: its frame, and what covers the frame. */
export const reactApplicationChildInjectionToken = getInjectionToken2<() => ComponentType>({
  id: "react-application-children-injection-token",
  cardinality: "zero-or-many",
})();

/** Shows an element as the whole window, and gives what takes it away. */
export const renderInjectionToken =
  getServiceInjectionToken<(element: ReactElement) => Promise<Disposer>>("render-injection-token");

// The frame of the application window. Of several components for a place, the first is shown. Those around
// the centre put themselves into its grid: their `gridArea` is "top-bar", "left" or "status-bar".

const getPlace = (id: string) =>
  getInjectionToken2<() => ComponentType>({ id, cardinality: "zero-or-many" })();

export const rootLayoutTopComponentInjectionToken = getPlace("root-layout-top-component");
export const rootLayoutLeftComponentInjectionToken = getPlace("root-layout-left-component");
/** Stands in a column that scrolls. A view that is to fill it has `$areaContent`. */
export const rootLayoutCentreComponentInjectionToken = getPlace("root-layout-centre-component");
export const rootLayoutBottomComponentInjectionToken = getPlace("root-layout-bottom-component");

/** The frame itself. */
export const rootLayoutComponentInjectionToken =
  getServiceInjectionToken<ComponentType>("root-layout-component");

/** The props of an element that F6 leads to, and out of: `<nav {...partOfWindow}>` */
export const partOfWindow = { "data-part-of-window": true };

/** From the application menu, which tells users of F6. */
export const moveToNextPartChannel = getMessageChannel("move-to-next-part-of-window");
