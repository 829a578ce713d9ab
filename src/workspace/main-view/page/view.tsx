/*
 * Builds the main view out of a left column of adjustable width and a right side with the tab
 * groups, and registers it as the centre of the root layout. The groups come from the layout of
 * the main view model, while the left width is a persisted value of its own. Dragging the edge of
 * the left column goes through setWidth into the persisted box, and the column follows through the
 * computed width. The stylesheet at the end also covers the groups and drop places that other
 * modules render.
 */
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  ResizeDirection,
  ResizeGrowthDirection,
  ResizeSide,
  ResizingAnchor,
} from "#ui/components/resizing-anchor/resizing-anchor.tsx";
import { ContributedItems } from "#ui/elements/error-boundaries/contributed-items.tsx";
import { rootLayoutCentreComponentInjectionToken } from "#workspace/window-root/contracts.ts";
import {
  mainViewBottomItemInjectionToken,
  mainViewLeftInjectionToken,
  mainViewLeftItemInjectionToken,
  mainViewRightInjectionToken,
} from "../contracts.ts";
import { DropPlaces } from "./drag.tsx";
import { TabGroup } from "./group.tsx";
import { mainViewInjectable } from "./main-view.ts";

/**
 * Serves twice: as the first value of the persisted box and as the width shown while that box
 * isn't available yet.
 */
const defaultLeftWidth = 260;
/**
 * This limit and the next are enforced by the resizing anchor that receives them. setWidth stores
 * whatever number it is given.
 */
const minLeftWidth = 180;
const maxLeftWidth = 640;

export const leftWidthInjectable = make("main-view-left-width", (di) => {
  const persisted = di.inject(getPersistedInjectionToken)(
    ["main-view", "left-width"],
    observable.box(defaultLeftWidth, { deep: false }),
  );

  // The width can be read at once and falls back to the default, so the column can be drawn before
  // its kept width has loaded.
  return {
    width: computed(() => persisted.reactive.current()?.get() ?? defaultLeftWidth),
    setWidth: async (width: number) => {
      // Writing waits for the persisted box, so a drag that comes before loading has finished
      // still ends up in the box that is kept.
      const state = await persisted.promise();
      // Code after an await no longer belongs to an action that was running before it, so the
      // change needs one of its own.
      runInAction(() => state.set(width));
    },
  };
});

/**
 * The anchor gets the computed itself and not its present value, so it can read the current width
 * when a drag needs it.
 */
const MainViewLeft = observer(() => {
  const { width, setWidth } = useInject(leftWidthInjectable);

  return (
    <div className="MainViewLeft" style={{ width: width.get() }}>
      <ContributedItems
        surface="main-view-left-item"
        token={mainViewLeftItemInjectionToken}
        itemProps={{}}
      />
      <ResizingAnchor
        direction={ResizeDirection.HORIZONTAL}
        placement={ResizeSide.TRAILING}
        growthDirection={ResizeGrowthDirection.LEFT_TO_RIGHT}
        getCurrentExtent={width}
        minExtent={minLeftWidth}
        maxExtent={maxLeftWidth}
        onDrag={setWidth}
      />
    </div>
  );
});

/**
 * Groups are keyed by id, so a group keeps its component, and with it the state of its content,
 * when another one is added or removed to its left. With three groups, the one at index 2 is the
 * rightmost, and closing it passes that role to index 1.
 */
const MainViewRight = observer(() => {
  const { layout } = useInject(mainViewInjectable);
  const { groups } = layout.get();

  return (
    <div className="MainViewRight">
      <div className="groups TabHost">
        {groups.map((group, index) => (
          <TabGroup key={group.id} group={group} isRightmost={index === groups.length - 1} />
        ))}
      </div>
      <ContributedItems
        surface="main-view-bottom-item"
        token={mainViewBottomItemInjectionToken}
        itemProps={{}}
      />
      <DropPlaces />
    </div>
  );
});

export const mainViewLeftInjectable = provide(mainViewLeftInjectionToken, () => MainViewLeft);
export const mainViewRightInjectable = provide(mainViewRightInjectionToken, () => MainViewRight);

/**
 * Reads no observable state, so it needs no observer. Each side watches its own, and dragging the
 * left edge doesn't render the groups again. The sides are injected by token, which keeps this
 * component free of what they consist of.
 */
const MainView = () => {
  const Left = useInject(mainViewLeftInjectionToken);
  const Right = useInject(mainViewRightInjectionToken);

  return (
    <div className="MainView">
      <Left />
      <Right />
    </div>
  );
};

export const mainViewComponentInjectable = getInjectable({
  id: "main-view-component",
  injectionToken: rootLayoutCentreComponentInjectionToken,
  // Returns the component itself for the root layout to render, not an element.
  instantiate: () => MainView,
});

/**
 * The min-width of 0 on the right side lets it become narrower than its content, so that crowded
 * groups scroll sideways instead of pushing the view wider. A shade covers its whole area by
 * default; left sets its right edge to 50% and right its left edge, so each marks the half where a
 * split would put the tab.
 */
export const mainViewStylesheet = asStylesheet({
  id: "workspace/main-view",
  css: `
.MainView {
  display: flex;
  flex: 1;
  min-height: 0;
}

.MainViewLeft {
  display: flex;
  flex: none;
  flex-direction: column;
  position: relative;
  border-right: 1px solid var(--borderColor);
  background: var(--sidebarBackground);
}

.MainViewRight {
  display: flex;
  flex: 1;
  flex-direction: column;
  position: relative;
  min-width: 0;

  /* In a window that has become smaller, a high dock still leaves them in view. */
  > .groups { display: flex; flex: 1; min-height: 120px; overflow: auto hidden; }
}

.TabGroup {
  display: flex;
  flex: 1 1 0;
  flex-direction: column;
  position: relative;

  & + & { border-left: 1px solid var(--borderColor); }

  > .strip {
    display: flex;
    flex: none;
    height: var(--navigator-tabs-height);
    container-type: inline-size;
    background: var(--backgroundSecondary);
    box-shadow: inset 0 -1px var(--borderColor);

    &.target { background: var(--backgroundPrimary); }
    .drop-line { align-self: stretch; width: 2px; background: var(--primary); }
    .drop-target { box-shadow: inset 2px 0 var(--primary); }

    > [role="tablist"] {
      flex: 0 1 auto;
      min-width: 0;
      overflow: auto hidden;
      scrollbar-width: none;
    }

    > .actions { display: flex; flex: none; align-items: center; margin-left: auto; padding: 0 4px; }
  }

  > .content {
    display: flex;
    flex: 1;
    flex-direction: column;
    min-height: 0;
    position: relative;
    overflow: auto;
    background: var(--mainBackground);
    outline: 0;

    > .drop-areas { position: absolute; z-index: 20; inset: 0; }
  }

  .shade {
    position: absolute;
    inset: 0;
    border: 2px solid var(--primary);
    background: color-mix(in srgb, var(--primary) 15%, transparent);
    transition: inset 100ms;

    &.left { right: 50%; }
    &.right { left: 50%; }
  }
}

.TabDropPlace {
  position: fixed;
  z-index: 20;
  background: color-mix(in srgb, var(--primary) 15%, transparent);
}
`,
});
