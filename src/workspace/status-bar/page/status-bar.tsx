/*
 * Draws a bar with a left and a right side from items contributed through one token. Each side
 * reads a computed list of its own, which leaves out hidden items and orders the rest, and it
 * renders again when that list changes. Each item has its own error boundary. The bar gets onto
 * the page as the root layout's bottom component, and the stylesheet relies on the class names
 * that the sides take from their positions.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useUnmovedItems } from "#core/container/components/use-unmoved-items.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { isVisible, toIdentifiable } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { rootLayoutBottomComponentInjectionToken } from "#workspace/window-root/contracts.ts";
import { type StatusBarItem, statusBarItemInjectionToken } from "../contracts.ts";

type Position = StatusBarItem["position"];

/** The visible items of a side. */
export const statusBarItemsInjectable = getInjectable({
  id: "status-bar-items",
  lifecycle: getKeyedSingletonLifecycle<Position>(),
  instantiate: (di, position) => {
    const items = di.inject(computedInjectManyWithMetaInjectionToken)(statusBarItemInjectionToken);

    // The lifecycle is keyed by position, so "left" and "right" each have one computed, shared by
    // whoever injects it. Filtering happens inside the computed, so the result follows the
    // reactive list of items.
    return computed(() =>
      orderByOrderNumber(
        items
          .get()
          .map(toIdentifiable)
          .filter((item) => item.position === position && isVisible(item)),
      ),
    );
  },
});

const Side = observer(({ position }: { readonly position: Position }) => {
  // This list is unfiltered: the hook below gets the visible items of this side, and beside them
  // the meta of all items, with those that are hidden or on the other side.
  const all = useInject(computedInjectManyWithMetaInjectionToken)(statusBarItemInjectionToken);
  const [items, handlers] = useUnmovedItems(
    useInject(statusBarItemsInjectable, position).get(),
    all.get().map(({ meta }) => meta),
  );

  return (
    <div className={position} {...handlers}>
      {items.map(({ id, Component }) => (
        <div key={id} className="item">
          <ContributionErrorBoundary surface="status-bar-item" id={id} Contribution={Component} />
        </div>
      ))}
    </div>
  );
});

/**
 * The sides are separate observers, so a change in the list of visible items on the right leaves
 * the left list as it was.
 */
const StatusBar = () => (
  <div className="StatusBar">
    <Side position="left" />
    <Side position="right" />
  </div>
);

export const statusBarComponentInjectable = getInjectable({
  id: "status-bar-component",
  injectionToken: rootLayoutBottomComponentInjectionToken,
  // The component itself is the injected value, not an element made from it.
  instantiate: () => StatusBar,
});

/**
 * A row of 21px and the top border of 1px add up to the minimum height of 22px. The left side is
 * clipped when space runs out, but keeps at least 200px. An item that renders nothing leaves its
 * wrapper empty, and ":empty" then hides it, or its padding would show as a gap of 16px.
 */
export const statusBarStylesheet = asStylesheet({
  id: "workspace/status-bar",
  css: `
.StatusBar {
  display: grid;
  grid: auto / minmax(200px, 1fr) auto;
  grid-area: status-bar;
  min-height: 22px;
  border-top: 1px solid var(--borderColor);
  background: var(--backgroundPrimary);
  font-size: var(--font-size-small);
  user-select: none;

  > div { display: flex; min-width: 0; white-space: nowrap; }
  > .left { overflow: hidden; }
  /* More than there is room for go on in another line. */
  > .right { flex-wrap: wrap; justify-content: flex-end; }

  .item {
    display: flex;
    align-items: center;
    min-width: 0;
    height: 21px;
    padding: 0 8px;
    cursor: pointer;

    &:hover { background: var(--iconActiveBackground); color: var(--textColorAccent); }
    &:empty { display: none; }
  }
}
`,
});
