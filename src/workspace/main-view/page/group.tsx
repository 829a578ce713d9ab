/*
 * Renders one group of the split screen: its strip of tabs, the border to the group before it, and
 * the content of its recent tabs, of which the selected one is visible. Both components read the
 * main view's state and write to it through select and change, so a click or a dragged border
 * comes back as a new layout that they render. While a tab is dragged over the strip, the strip
 * reports the place to a shared drop target, and draws its mark from that same target.
 */
import { clamp } from "es-toolkit";
import { observer } from "mobx-react";
import { Activity, type DragEvent, Suspense, useLayoutEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  ResizeDirection,
  ResizingAnchor,
} from "#ui/components/resizing-anchor/resizing-anchor.tsx";
import { Tabs } from "#ui/components/tabs/tabs.tsx";
import { useSelectedTabInView } from "#ui/components/tabs/use-selected-tab-in-view.ts";
import { Div } from "#ui/elements/elements.ts";
import { ContributedItems } from "#ui/elements/error-boundaries/contributed-items.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";
import { partOfWindow } from "#workspace/window-root/contracts.ts";
import { mainViewTabStripActionInjectionToken } from "../contracts.ts";
import { focusGroup, type KeptGroup, moveBorder } from "../tab-layout.ts";
import { DropAreas, tabDropTargetInjectable } from "./drag.tsx";
import { mainViewInjectable } from "./main-view.ts";
import { TabSiblings } from "./siblings.tsx";
import { MainViewTabContent, MainViewTabHeader } from "./tab.tsx";

/**
 * The strip hands isRightmost on to the contributed actions. Nothing else here depends on it.
 */
type GroupProps = { readonly group: KeptGroup; readonly isRightmost: boolean };

/** What the toolbar of a list needs. Where groups have no room beside each other, they are scrolled sideways. */
const minGroupWidth = 240;

/** How many tabs of a group stay as they are, the selected one included. */
const keptTabs = 5;

/** How many tabs of a strip are to the left of the pointer. */
const countTabsBefore = ({ clientX, currentTarget }: DragEvent): number =>
  [...currentTarget.querySelectorAll('[role="tab"]')].filter((tab) => {
    const { left, width } = tab.getBoundingClientRect();

    // A tab counts once the pointer has reached its middle: one with left 100 and width 80 counts
    // from 140 on, but not at 139.
    return left + width / 2 <= clientX;
  }).length;

const TabStrip = observer(({ group, isRightmost }: GroupProps) => {
  const { visibleTabs, select } = useInject(mainViewInjectable);
  const { current, aimAt, getDroppable } = useInject(tabDropTargetInjectable);
  const strip = useRef<HTMLDivElement>(null);
  const target = current.get();
  // The target may be in another group, or in another area of this one, so both have to match.
  const isTarget = target?.groupId === group.id && target.area === "strip";
  // The count of tabs before the pointer is used as an index into this list, so it has to be the
  // one that is rendered. The group's own tabs would include hidden ones and shift the index.
  const tabs = visibleTabs.get().filter(({ groupId }) => groupId === group.id);

  useSelectedTabInView(strip, group.selectedTabId);

  // A drop is aimed at the tab that will come after it. With a, b and c in the strip, a count of 1
  // gives b, while a count of 3 finds nothing, and undefined stands for the end, where the line is
  // drawn after the last tab. A wheel that turns vertically has a deltaX of 0, so its deltaY
  // scrolls the strip sideways.
  return (
    <Div
      $className={["strip", { target: isTarget }]}
      $droppable={getDroppable()}
      onDragOver={(event) =>
        aimAt({ groupId: group.id, area: "strip", beforeTabId: tabs[countTabsBefore(event)]?.id })
      }
      onWheel={({ deltaX, deltaY }) => strip.current?.scrollBy({ left: deltaX || deltaY })}
    >
      <Tabs activeTabId={group.selectedTabId} onChange={select} $ref={strip}>
        {tabs.map((tab) => (
          <MainViewTabHeader
            key={tab.id}
            tab={tab}
            isEphemeral={tab.id === group.ephemeralTabId}
            isDropTarget={isTarget && target.beforeTabId === tab.id}
          />
        ))}
        {isTarget && target.beforeTabId === undefined && <div className="drop-line" />}
      </Tabs>
      <div className="actions">
        <ContributedItems
          surface="main-view-tab-strip-action"
          token={mainViewTabStripActionInjectionToken}
          itemProps={{ groupId: group.id, isRightmost }}
        />
      </div>
    </Div>
  );
});

/** Tabs with what the selected one of them shows. */
export const TabGroup = observer(({ group, isRightmost }: GroupProps) => {
  const section = useRef<HTMLElement>(null);
  const content = useRef<HTMLDivElement>(null);
  const { hasLoaded, layout, visibleTabs, change } = useInject(mainViewInjectable);
  // Undefined also while the selected tab is hidden, as visibleTabs leaves it out. The panel then
  // shows a notice in place of content.
  const selected = visibleTabs.get().find(({ id }) => id === group.selectedTabId);
  const { groups, focusedGroupId } = layout.get();
  // A single group is never entered, so the focus is left alone there.
  const isEntered = groups.length > 1 && focusedGroupId === group.id;

  // What has the focus goes as its tab moves here. What then takes over is in the group that the tab has left,
  // and would bring that to the front again.
  useLayoutEffect(() => {
    // The browser reports the body once the focused element is gone. If something else has the
    // focus, it keeps it.
    if (isEntered && document.activeElement === document.body) {
      // The panel's tabIndex of -1 lets code focus it without making it a stop of the Tab key. The
      // section's capture handler runs then too, but finds this group focused already and changes
      // nothing.
      content.current?.focus({ preventScroll: true });
    }
  }, [isEntered]);

  // Whoever comes back to a tab finds it as it was. Hidden ones follow nothing meanwhile.
  const recentTabIds = group.selectedTabHistory.slice(-keptTabs);
  // With a history of a to f, the slice holds b to f, so a is unmounted and starts afresh when it
  // is selected again. Filtering the visible tabs, rather than mapping the history, leaves out
  // closed tabs and renders none twice.
  const kept = visibleTabs
    .get()
    .filter(({ id, groupId }) => groupId === group.id && recentTabIds.includes(id));

  // One click can set off both capture handlers, and the focus often moves within a group. The
  // check spares a write of the persisted layout each time.
  const focus = () => {
    if (focusedGroupId !== group.id) {
      void change((current) => focusGroup(current, group.id));
    }
  };

  /** Of this group and the one before it, in pixels. */
  const getWidths = () => {
    const width = section.current?.clientWidth ?? 0;

    // The section before this one in the DOM has to be the group before it, as the border divides
    // the sum of these two widths.
    return { width, both: width + (section.current?.previousElementSibling?.clientWidth ?? 0) };
  };

  // Widths are weights for flexGrow, so groups share the row whatever its size. The first group
  // has no border to drag. The notice waits for the tabs to be loaded, or it would flash up before
  // they appear. Each kept tab has its own error boundary and Suspense, so one that fails or still
  // loads leaves the others as they are.
  return (
    <section
      ref={section}
      className="TabGroup"
      {...partOfWindow}
      style={{ flexGrow: group.width, minWidth: minGroupWidth }}
      onFocusCapture={focus}
      onPointerDownCapture={focus}
      data-tab-group-test={group.id}
    >
      {groups[0]?.id !== group.id && (
        <ResizingAnchor
          direction={ResizeDirection.HORIZONTAL}
          getCurrentExtent={() => getWidths().width}
          onDrag={(wanted) => {
            const { both } = getWidths();
            // Neither group may get narrower than the minimum. With 800 pixels for both and 700
            // wanted, the width is clamped to 560, and moveBorder gets 560 / 800 = 0.7 as the
            // share of this group in the two.
            const width = clamp(wanted, minGroupWidth, both - minGroupWidth);
            void change((current) => moveBorder(current, group.id, width / both));
          }}
        />
      )}
      <TabStrip group={group} isRightmost={isRightmost} />
      <div ref={content} className="content" role="tabpanel" tabIndex={-1}>
        {hasLoaded.get() && !selected && (
          <InfoPanel $color="textMuted">
            {group.tabs.length > 0
              ? "Select a tab to see it here."
              : "Select something in the navigator to see it here."}
          </InfoPanel>
        )}
        {kept.map((tab) => (
          <Activity key={tab.id} mode={tab.id === selected?.id ? "visible" : "hidden"}>
            <ErrorBoundary>
              <Suspense fallback={<Spinner $size="xl" $margin="auto" />}>
                <MainViewTabContent tab={tab} panel={content} />
              </Suspense>
              <TabSiblings tabId={tab.id} groupId={group.id} />
            </ErrorBoundary>
          </Activity>
        ))}
        <DropAreas groupId={group.id} />
      </div>
    </section>
  );
});
