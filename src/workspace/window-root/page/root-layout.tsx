/*
 * Lays out the application window as a grid with places at the top, left, centre and bottom. For
 * each place a computed value picks the first registered component, and an observer draws it
 * inside an error boundary. The frame hands these values on unread, so a change in one place does
 * not draw the others again. It reaches the window as one of the contributed children.
 */
import { computed, type IComputedValue } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  reactApplicationChildInjectionToken,
  rootLayoutBottomComponentInjectionToken,
  rootLayoutCentreComponentInjectionToken,
  rootLayoutComponentInjectionToken,
  rootLayoutLeftComponentInjectionToken,
  rootLayoutTopComponentInjectionToken,
} from "../contracts.ts";

/**
 * Defined once, so an empty place keeps the same component from one computation to the next and is
 * not mounted anew.
 */
const Nothing = () => null;

/** The components in each place of the frame now. */
export const componentsInjectable = make("components", (di) => {
  const getFirst = (token: typeof rootLayoutTopComponentInjectionToken) => {
    const components = di.inject(computedInjectManyInjectionToken)(token);

    // The first one counts: [A, B] shows A, and B takes over once A is deregistered. An empty list
    // shows nothing.
    return computed(() => components.get()[0] ?? Nothing);
  };

  return {
    top: getFirst(rootLayoutTopComponentInjectionToken),
    left: getFirst(rootLayoutLeftComponentInjectionToken),
    centre: getFirst(rootLayoutCentreComponentInjectionToken),
    bottom: getFirst(rootLayoutBottomComponentInjectionToken),
  };
});

const Place = observer(
  ({
    id,
    component,
  }: {
    readonly id: string;
    /**
     * Has to be read in this observer. `RootLayout` is none, so a value read there would not be
     * followed, and a later component would not appear.
     */
    readonly component: IComputedValue<ComponentType>;
  }) => <ContributionErrorBoundary surface="root-layout" id={id} Contribution={component.get()} />,
);

const RootLayout = () => {
  const { top, left, centre, bottom } = useInject(componentsInjectable);

  // The centre stands before the left in the markup, and so in the order of Tab, while the grid
  // decides where they are seen.
  return (
    <div className="RootLayout">
      <Place id="top" component={top} />
      <main>
        <Place id="centre" component={centre} />
      </main>
      <Place id="left" component={left} />
      <Place id="bottom" component={bottom} />
    </div>
  );
};

export const rootLayoutInjectable = getInjectable({
  id: "root-layout-injectable",
  injectionToken: rootLayoutComponentInjectionToken,
  instantiate: () => RootLayout,
});

export const rootLayoutRootFrameChildComponentInjectable = getInjectable({
  id: "root-layout-root-frame-child-component",
  injectionToken: reactApplicationChildInjectionToken,
  tags: [applicationWindowOnly],
  // Asks for the frame by its token, so the window shows whatever is registered there.
  instantiate: (di) => di.inject(rootLayoutComponentInjectionToken),
});

/**
 * Only `main` is given its area here, so what stands in another place has to name its own, or the
 * grid puts it in the next free cell. `minmax(0, 1fr)` lets the middle row and the right column
 * become smaller than their content, so that a long view scrolls inside `main` instead of
 * stretching the frame.
 */
export const rootLayoutStylesheet = asStylesheet({
  id: "root-layout",
  css: `
.RootLayout {
  display: grid;
  grid:
    "top-bar top-bar" auto
    "left main" minmax(0, 1fr)
    "status-bar status-bar" auto
    / auto minmax(0, 1fr);
  min-height: 0;

  > main {
    display: flex;
    flex-direction: column;
    grid-area: main;
    position: relative;
    overflow-y: auto;
  }
}

/* Holds the frames of clusters, below the tabs. A hidden one keeps its size, and so what it shows. */
#ostrel-views {
  position: absolute;
  inset: var(--navigator-tabs-height) 0 0;
  background: var(--mainBackground);

  iframe {
    position: absolute;
    width: 100%;
    height: 100%;

    &.hidden {
      opacity: 0;
      visibility: hidden;
      pointer-events: none;
    }
  }
}
`,
});
