/*
 * Draws the header of a main view tab and the content of a group's selected tab. Both turn the
 * kept tab into a kind and a tab id, and use the kind to look up the presentation that supplies
 * the title or the content. While kinds are still loading, a missing presentation shows nothing;
 * after that, a placeholder for an absent kind takes its place. Content can therefore arrive later
 * than its tab, and useJoiningQuietly keeps such a late arrival from moving the focus.
 */
import { observer } from "mobx-react";
import { type RefObject, useInsertionEffect, useLayoutEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { AbsentTabContent, AbsentTabTitle } from "#ui/components/tabs/absent-tab.tsx";
import { ClosableTab } from "#ui/components/tabs/closable-tab.tsx";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  TabIconSizeProvider,
  TabProvider,
  useTabKindsAreLoading,
} from "#workspace/tabs/contracts.ts";
import {
  type MainViewTab,
  mainViewItemForInjectionToken,
  mainViewTabHostKind,
  mainViewTabIsInFrontInjectionToken,
  mainViewTabMenuKind,
} from "../contracts.ts";
import { draggedTabContext, endTabDragInjectable } from "./drag.tsx";
import { toTabToLookUp } from "./main-view.ts";
import { presentationOfKindInjectable } from "./presentation.tsx";
import { busyTabsInjectable } from "./tab-host.ts";
import { closeTabInjectable, setTabAsNotEphemeralInjectable } from "./tabs-by-id.ts";

/**
 * Two identities are in use here. The main view's own tab.id serves closing, the menu, the front
 * check and the border colour, whereas the address serves the title and the busy state, since
 * other code marks tabs as busy by address.
 */
export const MainViewTabHeader = observer(
  ({
    tab,
    isEphemeral,
    isDropTarget,
  }: {
    readonly tab: MainViewTab;
    /**
     * Shown as an italic title. A double click makes the tab permanent, which ends this state.
     */
    readonly isEphemeral: boolean;
    /** Whether a dragged tab would land before it. */
    readonly isDropTarget: boolean;
  }) => {
    const endDrag = useInject(endTabDragInjectable);
    const address = toTabToLookUp(tab);
    const close = useInject(closeTabInjectable);
    const makePermanent = useInject(setTabAsNotEphemeralInjectable);
    // Read inside the observer, so a title that is registered later replaces the empty header or
    // the placeholder without further work.
    const Title = useInject(presentationOfKindInjectable, address.kind).get()?.Title;
    const item = useInject(mainViewItemForInjectionToken, tab.type).get();
    const isInFront = useInject(mainViewTabIsInFrontInjectionToken, tab.id).get();
    const isBusy = useInject(busyTabsInjectable).isBusy(address);
    const isLoading = useTabKindsAreLoading();

    return (
      <TabProvider tabHostKind={mainViewTabHostKind} tabId={tab.id}>
        <ClosableTab
          id={tab.id}
          isBusy={isBusy}
          lineColor={
            isInFront ? (item?.getCurrentTabBorderColor?.(tab.id) ?? "var(--primary)") : undefined
          }
          onClose={() => close(tab.id)}
          $onDoubleClick={() => makePermanent(tab.id)}
          $dropDownMenu={dropDownMenu(mainViewTabMenuKind, {
            openOn: "right-click",
            data: { tabId: tab.id, ...(tab.kindTabId !== undefined && { kindTab: address }) },
          })}
          $draggable={draggedTabContext.draggable(tab)}
          onDragEnd={(event) => endDrag(tab, event)}
          $font={{ bold: "600", italic: isEphemeral }}
          $className={{ "drop-target": isDropTarget }}
          data-main-view-tab-test={tab.id}
        >
          <TabIconSizeProvider value="l">
            {!Title && !isLoading && <AbsentTabTitle kindId={address.kind} />}
            {Title && (
              <ContributionErrorBoundary
                surface="tab-title"
                id={address.kind}
                Contribution={Title}
                contributionProps={{ tabId: address.tabId }}
              />
            )}
          </TabIconSizeProvider>
        </ClosableTab>
      </TabProvider>
    );
  },
);

/** Keeps a view that joins after its tab from taking the keyboard when the user is elsewhere, and may be typing. */
const useJoiningQuietly = (panel: RefObject<HTMLElement | null>, isThere: boolean) => {
  // Starts with the present value, so content that is there on the first render doesn't count as
  // joining and may take the focus.
  const wasThere = useRef(isThere);

  // Before React gives the focus to what wants it.
  useInsertionEffect(() => {
    // The body is the active element when nothing has the focus, so then there is nobody to
    // disturb. Focus that is already within the panel may move on inside it.
    const { activeElement } = document;
    const isElsewhere = activeElement !== document.body && !panel.current?.contains(activeElement);

    // An inert element can't receive focus, so requests for it made during this commit have no
    // effect. For example, if the user types in a search field outside the panel when the
    // component arrives, the field keeps the keyboard.
    if (panel.current && isThere && !wasThere.current && isElsewhere) {
      panel.current.inert = true;
    }

    // Updated after the check, which needs the value from before this change.
    wasThere.current = isThere;
  }, [panel, isThere]);

  // Layout effects of children run before those of their parent, so the content has made its
  // attempts by now and the panel can be used again, still within the same commit.
  useLayoutEffect(() => {
    if (panel.current && isThere) {
      panel.current.inert = false;
    }
  }, [panel, isThere]);
};

/**
 * The panel belongs to the caller and stands around the content, which is why it comes in as a
 * ref: its inert state is set from here.
 */
type ContentProps = {
  readonly tab: MainViewTab;
  /** What the content stands in. */
  readonly panel: RefObject<HTMLElement | null>;
};

/** The content of the selected tab of a group. */
export const MainViewTabContent = observer(({ tab, panel }: ContentProps) => {
  const { kind, tabId } = toTabToLookUp(tab);
  const Component = useInject(presentationOfKindInjectable, kind).get()?.Component;
  const isLoading = useTabKindsAreLoading();
  // Has to be called in the component that renders the content, because lifting the inert state
  // relies on the effects of children running first.
  useJoiningQuietly(panel, Component !== undefined);

  return (
    <TabProvider tabHostKind={mainViewTabHostKind} tabId={tab.id}>
      {!Component && !isLoading && <AbsentTabContent kindId={kind} />}
      {Component && <Component tabId={tabId} />}
    </TabProvider>
  );
});
