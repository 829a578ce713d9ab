/*
 * Renders one dock: the strip of tabs, the buttons, the edge to resize it by, and the content of
 * the selected tab. What it shows is read from the dock's injectable, and each user action goes
 * back there through select, close or change, so the component holds no dock state of its own.
 * Beside that it keeps the flag that tells whether the content may take the focus in step with
 * where the user is, and hands it to the content by a context.
 */
import { observer } from "mobx-react";
import { type MouseEvent, type ReactNode, type RefObject, useEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import {
  ExpandLessIcon,
  ExpandMoreIcon,
  FullscreenExitIcon,
  FullscreenIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import {
  ResizeDirection,
  ResizeGrowthDirection,
  ResizingAnchor,
} from "#ui/components/resizing-anchor/resizing-anchor.tsx";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { AbsentTabContent, AbsentTabTitle } from "#ui/components/tabs/absent-tab.tsx";
import { ClosableTab } from "#ui/components/tabs/closable-tab.tsx";
import { Tabs } from "#ui/components/tabs/tabs.tsx";
import { useSelectedTabInView } from "#ui/components/tabs/use-selected-tab-in-view.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { ErrorBoundary } from "#ui/elements/error-boundaries/error-boundary.tsx";
import {
  TabIconSizeProvider,
  TabProvider,
  useTabKindsAreLoading,
} from "#workspace/tabs/contracts.ts";
import { partOfWindow } from "#workspace/window-root/contracts.ts";
import {
  type DockTab,
  dockShortcutScope,
  dockTabDraggableInjectionToken,
  dockTabHostKind,
  dockTabMenuKind,
  dockTabTakesFocusContext,
  kindTabOfDockTab,
  minHeight,
} from "../contracts.ts";
import type { DockState } from "../dock-state.ts";
import { dockInjectable } from "./docks.ts";
import { dockTabPresentationInjectable } from "./presentation.tsx";
import { stripShortcutScope } from "./shortcuts.ts";
import { dockSizeInjectable } from "./size.ts";
import { busyTabsOfDocksInjectable } from "./tab-host.ts";

type TabOfDockProps = { readonly dockId: string; readonly tab: DockTab };

const DockTabHeader = observer(({ dockId, tab }: TabOfDockProps) => {
  // A tab has two ids. The dock's own, tab.id, is used for closing, dragging, the menu and
  // selection; the address carries the kind's id, by which the title and the busy state are looked
  // up.
  const address = kindTabOfDockTab(dockId, tab);
  const { close, selectedTab } = useInject(dockInjectable, dockId);
  const Title = useInject(dockTabPresentationInjectable, address.kind).get()?.Title;
  const isBusy = useInject(busyTabsOfDocksInjectable).isBusy(address);
  const computedInjectMany = useInject(computedInjectManyInjectionToken);
  // The first contribution provides the drag props. With none, getDragProps is undefined and the
  // spread adds nothing.
  const [getDragProps] = computedInjectMany(dockTabDraggableInjectionToken).get();
  const isLoading = useTabKindsAreLoading();

  return (
    <TabProvider tabHostKind={dockTabHostKind} tabHostId={dockId} tabId={tab.id}>
      <ClosableTab
        id={tab.id}
        isBusy={isBusy}
        lineColor={selectedTab.get()?.id === tab.id ? "var(--primary)" : undefined}
        onClose={() => close([tab.id])}
        $dropDownMenu={dropDownMenu(dockTabMenuKind, {
          openOn: "right-click",
          data: {
            dockId,
            tabId: tab.id,
            ...(tab.kindTabId !== undefined && { kindTab: address }),
          },
        })}
        {...getDragProps?.({ dockId, tabId: tab.id })}
        $font={{ bold: "600" }}
        data-dock-tab-test={tab.id}
      >
        <TabIconSizeProvider value="m">
          {!Title && !isLoading && <AbsentTabTitle kindId={address.kind} />}
          {Title && (
            <ContributionErrorBoundary
              surface="tab-title"
              id={address.kind}
              Contribution={Title}
              contributionProps={{ tabHostId: dockId, tabId: address.tabId }}
            />
          )}
        </TabIconSizeProvider>
      </ClosableTab>
    </TabProvider>
  );
});

/**
 * Looks the component up by the tab's kind and gives it the kind's tab id, while the provider
 * around it carries the dock's own. As with the title, nothing is shown for a missing kind until
 * loading is over.
 */
const DockTabContent = observer(({ dockId, tab }: TabOfDockProps) => {
  const { kind, tabId } = kindTabOfDockTab(dockId, tab);
  const Component = useInject(dockTabPresentationInjectable, kind).get()?.Component;
  const isLoading = useTabKindsAreLoading();

  return (
    <TabProvider tabHostKind={dockTabHostKind} tabHostId={dockId} tabId={tab.id}>
      <ErrorBoundary fallback={<Spinner $size="xl" $margin="auto" />}>
        {!Component && !isLoading && <AbsentTabContent kindId={kind} />}
        {Component && <Component tabHostId={dockId} tabId={tabId} />}
      </ErrorBoundary>
    </TabProvider>
  );
});

/** The tab keeps the focus, so that the user can type on. */
const keepFocus = (event: MouseEvent) => event.preventDefault();

/** Where the user goes on by the keyboard. */
const placesToType = 'input, textarea, [role="treeitem"], [role="row"]';

/** Tells when the user turns to such a place elsewhere. What he types there must not land in a tab that still loads. */
const useTurningElsewhere = (inDock: RefObject<HTMLElement | null>, onTurn: () => void) => {
  const latest = useRef(onTurn);
  // The effect below subscribes once, but the caller passes a new function at each render. The ref
  // lets the old listener call the newest one without subscribing again.
  latest.current = onTurn;

  useEffect(() => {
    // One signal removes both listeners at cleanup.
    const listening = new AbortController();
    const note = ({ target }: Event) => {
      // The target may be something within the place, such as an icon in a tree row, so the search
      // goes upwards. Targets that are no elements are passed over.
      const place = target instanceof Element && target.closest(placesToType);

      // The ref points at the strip of tabs, so the way leads up to the whole dock first; its
      // content counts as inside. With no strip mounted, a place counts as elsewhere.
      if (place && !inDock.current?.closest(".Dock")?.contains(place)) {
        latest.current();
      }
    };

    // A pointer press catches turning to another place, and input catches typing in one that had
    // the focus all along. Capturing on the document hears both even if a handler further down
    // stops the event.
    for (const type of ["pointerdown", "input"]) {
      document.addEventListener(type, note, { signal: listening.signal, capture: true });
    }

    return () => listening.abort();
  }, [inDock]);
};

/** The tabs of a cluster that stand below its views. */
export const Dock = observer(
  ({
    dockId,
    toolbar,
    children,
  }: {
    readonly dockId: string;
    /** After the tabs. */
    readonly toolbar?: ReactNode;
    readonly children?: ReactNode;
  }) => {
    const { state, tabsInStrip, selectedTab, select, change, takesFocus, setTakesFocus } =
      useInject(dockInjectable, dockId);
    const { measure, getMaxHeight } = useInject(dockSizeInjectable, dockId);
    // The height goes to the content and the resizing, the rest tells how the dock is shown.
    const { height, ...dock } = state.get();
    const tabs = tabsInStrip.get();
    const tab = selectedTab.get();
    // The kept state can say open while the strip has nothing to show, as when all tabs are shown
    // elsewhere, or when { isOpen: true } was kept without tabs. The dock is then drawn collapsed.
    const isOpen = dock.isOpen && tab !== undefined;
    // Collapsing leaves the kept flag alone, so a dock that was full size is so again when it is
    // expanded.
    const isFullSize = dock.isFullSize && isOpen;
    const strip = useRef<HTMLDivElement>(null);

    useSelectedTabInView(strip, tab?.id);
    // Does its work at unmount: a dock that is no longer on the page must not keep its claim to
    // the focus.
    useEffect(() => () => setTakesFocus(false), [setTakesFocus]);
    useTurningElsewhere(strip, () => setTakesFocus(false));

    // Merges into the dock as it is when the change runs, not as it was rendered. While dragging,
    // heights follow each other quickly, and a rendered copy would undo what changed in between.
    const set = (changed: Partial<DockState>) => change((dock) => ({ ...dock, ...changed }));

    // A blur that names no next element leaves the focus flag as it is; otherwise the flag tells
    // whether the focus stays within the section. Resizing a collapsed dock counts from minHeight
    // and opens it at once, and falling to that minimum collapses it again. The content is keyed
    // by the tab's id, so another tab mounts anew instead of inheriting the state of the one
    // before.
    return (
      <KeyboardMouseShortcutScope id={stripShortcutScope} data={dockId}>
        <KeyboardMouseShortcutScope id={dockShortcutScope} data={dockId}>
          <section
            aria-label="Dock"
            {...partOfWindow}
            className={`Dock TabHost ${isFullSize ? "full-size" : ""}`}
            ref={measure}
            onFocus={() => setTakesFocus(true)}
            onBlur={({ currentTarget, relatedTarget }) =>
              relatedTarget && setTakesFocus(currentTarget.contains(relatedTarget))
            }
          >
            <ResizingAnchor
              direction={ResizeDirection.VERTICAL}
              growthDirection={ResizeGrowthDirection.BOTTOM_TO_TOP}
              disabled={tabs.length === 0 || isFullSize}
              getCurrentExtent={() => (isOpen ? height : minHeight)}
              minExtent={minHeight}
              maxExtent={getMaxHeight()}
              onStart={() => void set({ isOpen: true })}
              onDrag={(extent) => void set({ height: extent })}
              onMinExtentSucceed={() => void set({ isOpen: false })}
              onMinExtentExceed={() => void set({ isOpen: true })}
            />
            <header>
              <Tabs activeTabId={isOpen ? tab.id : undefined} onChange={select} $ref={strip}>
                {tabs.map((its) => (
                  <DockTabHeader key={its.id} dockId={dockId} tab={its} />
                ))}
              </Tabs>
              <div className="toolbar">{toolbar}</div>
              {tabs.length > 0 && (
                <div className="buttons">
                  <IconButton
                    Icon={isFullSize ? FullscreenExitIcon : FullscreenIcon}
                    label={isFullSize ? "Exit full size" : "Full size"}
                    onMouseDown={keepFocus}
                    $onClick={() => set({ isFullSize: !isFullSize, isOpen: true })}
                  />
                  <IconButton
                    Icon={isOpen ? ExpandMoreIcon : ExpandLessIcon}
                    label={isOpen ? "Collapse" : "Expand"}
                    onMouseDown={keepFocus}
                    $onClick={() => set({ isOpen: !isOpen })}
                  />
                </div>
              )}
            </header>
            {isOpen && (
              <div className="content" role="tabpanel" tabIndex={-1} style={{ height }}>
                <dockTabTakesFocusContext.Provider value={takesFocus.get()}>
                  <DockTabContent key={tab.id} dockId={dockId} tab={tab} />
                </dockTabTakesFocusContext.Provider>
              </div>
            )}
            {children}
          </section>
        </KeyboardMouseShortcutScope>
      </KeyboardMouseShortcutScope>
    );
  },
);

/**
 * The content has the kept height as an inline style but may shrink, and min-height: 0 lets it do
 * so below the size of what it holds, so a small window squeezes the dock. In full size the dock
 * leaves the flow and fills its positioned ancestor; flex: 1 then sets the basis to zero, and the
 * content takes the space left by the header whatever its inline height. The strip scrolls
 * sideways without a visible scrollbar.
 */
export const dockStylesheet = asStylesheet({
  id: "workspace/dock",
  css: `
.Dock {
  display: flex;
  flex: 0 1 auto;
  flex-direction: column;
  position: relative;
  min-height: 0;
  border-top: 1px solid var(--borderColor);

  &.full-size { position: absolute; z-index: 5; inset: 0; }

  > header {
    display: flex;
    flex: none;
    height: var(--navigator-tabs-height);
    background: var(--backgroundSecondary);
    box-shadow: inset 0 -1px var(--borderColor);

    > [role="tablist"] {
      flex: 0 1 auto;
      min-width: 0;
      overflow: auto hidden;
      scrollbar-width: none;
    }

    > .toolbar { display: flex; flex: 1 0 auto; align-items: center; padding: 0 4px; }
    > .buttons { display: flex; flex: none; align-items: center; gap: 4px; padding: 0 8px; }
  }

  > .content {
    display: flex;
    flex: 0 1 auto;
    flex-direction: column;
    min-height: 0;
    overflow: hidden;
    background: var(--backgroundPrimary);
    outline: 0;
  }

  &.full-size > .content { flex: 1; }
}
`,
});
