/*
 * Lets a tab, or something that opens one, be dragged to a new place in the main view. While the
 * pointer moves, the place it means goes through `aimAt` into one shared box, from which the
 * shading is drawn. Letting go reads the same box and turns it into a move or a split of the
 * layout. Places outside the groups empty the box and take the address of the tab themselves, and
 * the end of a drag outside the window goes to a handler of its own.
 */
import { isEqual } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import type { DragEvent } from "react";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  getDraggableContext,
  itemBeingDraggedInjectionToken,
} from "#ui/elements/drag/dragged-items.ts";
import { Div } from "#ui/elements/elements.ts";
import { tabDraggedOutOfWindowInjectionToken } from "#workspace/tabs/contracts.ts";
import {
  type MainViewTab,
  mainViewTabHostKind,
  type TabFromOutside,
  tabDropPlaceInjectionToken,
  tabDroppedIntoMainViewContext,
} from "../contracts.ts";
import { moveTab, splitGroup } from "../tab-layout.ts";
import { mainViewInjectable, toTabToLookUp } from "./main-view.ts";

export const draggedTabContext = getDraggableContext<MainViewTab>();

type DropTarget = {
  readonly groupId: string;
  /** In the strip, in the place of the content, or in a new group beside it. */
  readonly area: "strip" | "whole" | "left" | "right";
  /**
   * Counts only for a move into a group; a split ignores it.
   */
  readonly beforeTabId?: string | undefined;
};

/** Where a dragged tab would land. */
export const tabDropTargetInjectable = make("main-view-tab-drop-target", (di) => {
  const getDragged = di.inject(itemBeingDraggedInjectionToken);
  const dragged = getDragged(draggedTabContext);
  const fromOutside = getDragged(tabDroppedIntoMainViewContext);
  const isDragging = computed(() => Boolean(dragged.get() ?? fromOutside.get()));
  // Nothing here empties it when a drag ends, which is why `current` asks `isDragging` first.
  const target = observable.box<DropTarget | undefined>(undefined, { deep: false });
  const { change, selectedTab } = di.inject(mainViewInjectable);

  const moveTo = (tab: MainViewTab, { groupId, area, beforeTabId }: DropTarget) => {
    // A tab let go of over the middle of its own group keeps its place in the strip. A drop on the
    // strip of that group still goes through, since it may change the order.
    if (area === "whole" && tab.groupId === groupId) {
      return;
    }

    // Left and right make a new group under a random id, even for a tab that comes from the group
    // being split. The other two areas are both moves into the existing group.
    void change((layout) =>
      area === "left" || area === "right"
        ? splitGroup(layout, groupId, {
            tabId: tab.id,
            newGroupId: di.inject(getRandomIdInjectionToken)(),
            side: area,
          })
        : moveTab(layout, tab.id, groupId, beforeTabId),
    );
  };

  const drop = (tab: MainViewTab) => {
    const aimedAt = target.get();

    if (aimedAt) {
      moveTo(tab, aimedAt);
    }
  };

  const dropFromOutside = async ({ open }: TabFromOutside) => {
    // Taken before the wait, because the target may change while the tab is being opened.
    const aimedAt = target.get();
    await open();
    // The result of `open` is not used: the tab selected afterwards is taken for the new one, so
    // opening has to select it.
    const opened = selectedTab.get();

    if (opened && aimedAt) {
      moveTo(opened, aimedAt);
    }
  };

  return {
    isDragging,
    current: computed(() => (isDragging.get() ? target.get() : undefined)),

    /** At nothing while the tab is over a place outside the groups. */
    aimAt: (aimed: DropTarget | undefined) => {
      // Drag events keep coming while the pointer rests, each with a new object. Comparing by
      // content spares the observers a render until the place really changes.
      if (!isEqual(aimed, target.get())) {
        runInAction(() => target.set(aimed));
      }
    },

    /** The value of `$droppable` of what takes tabs. */
    getDroppable: () =>
      fromOutside.get()
        ? tabDroppedIntoMainViewContext.droppable(dropFromOutside)
        : draggedTabContext.droppable(drop),
  };
});

/** Covers the content of a group while a tab is dragged, and shows where it would land. */
export const DropAreas = observer(({ groupId }: { readonly groupId: string }) => {
  const { isDragging, current, aimAt, getDroppable } = useInject(tabDropTargetInjectable);
  const target = current.get();

  const aim = ({ clientX, currentTarget }: DragEvent) => {
    const { left, width } = currentTarget.getBoundingClientRect();
    // In a group that reaches from 100 to 500, a pointer at 180 gives 0.2 and means left, and one
    // at 300 gives 0.5 and means the whole. Exactly a quarter or three quarters still counts as
    // the whole.
    const share = (clientX - left) / width;
    aimAt({ groupId, area: share < 0.25 ? "left" : share > 0.75 ? "right" : "whole" });
  };

  return (
    isDragging.get() && (
      <Div
        $className="drop-areas"
        $droppable={getDroppable()}
        onDragOver={aim}
        data-drop-areas-test={groupId}
      >
        {target?.groupId === groupId && target.area !== "strip" && (
          <div className={`shade ${target.area}`} />
        )}
      </Div>
    )
  );
});

/** The places outside the groups that take the dragged tab. */
export const DropPlaces = observer(() => {
  // Only a tab of the main view brings these places up; what comes from outside has no address yet
  // that they could take.
  const tab = useInject(itemBeingDraggedInjectionToken)(draggedTabContext).get();
  const places = useInject(tabDropPlacesInjectable);
  const { aimAt } = useInject(tabDropTargetInjectable);

  return (
    tab &&
    places().map(({ id, boundsFor, take }) => {
      const address = toTabToLookUp(tab);
      // A place that gives no bounds for this tab is not drawn and so cannot take it.
      const bounds = boundsFor(address);

      return (
        bounds && (
          <Div
            key={id}
            $className="TabDropPlace"
            $droppable={draggedTabContext.droppable(() => take(address))}
            onDragOver={() => aimAt(undefined)}
            style={{ left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height }}
          />
        )
      );
    })
  );
});

/**
 * Gives a function, so that the registered places are looked up at each call and not once for
 * good.
 */
export const tabDropPlacesInjectable = make(
  "tab-drop-places",
  (di) => () => di.injectMany(tabDropPlaceInjectionToken),
);

/** Whoever takes tabs that are let go of outside the window is told of this one. */
export const endTabDragInjectable = make(
  "end-main-view-tab-drag",
  (di) =>
    (tab: MainViewTab, { clientX, clientY }: DragEvent) => {
      // The coordinates count from the top left corner of the window, and its edges belong to the
      // inside: at a width of 1200, 1200 is still in, while 1201 and -1 are out.
      const isOutside =
        clientX < 0 || clientY < 0 || clientX > window.innerWidth || clientY > window.innerHeight;
      // Only the first handler registered for this host is told; with none, the drag ends without
      // further effect here.
      const [handle] = di.injectMany(tabDraggedOutOfWindowInjectionToken.for(mainViewTabHostKind));

      // Desktops say that they have taken it, and do nothing with it.
      if (handle && isOutside) {
        void handle({ tab: toTabToLookUp(tab) });
      }
    },
);
