/*
 * Declares the kind of main view tab that stands for a dock's tab. Title and content are the
 * dock's own components, given the ids unpacked from the tab's id, and the content is wrapped in
 * what it would have in the dock: shortcuts, leave to take the focus, and news of its size.
 * Closing the tab closes the dock's tab as well.
 */
import { type ReactNode, useMemo, useRef } from "react";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  closeSpecificTabInjectionToken,
  dockShortcutScope,
  dockTabShownElsewhereContext,
  dockTabTakesFocusContext,
  ReleasedDockTabContent,
  ReleasedDockTabTitle,
} from "#workspace/dock/contracts.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";
import { dockTabKind, toDockTabProps } from "../contracts.ts";

/** Tells what is inside of changes of its size, as the dock would. */
const ResizeTeller = ({ children }: { readonly children: ReactNode }) => {
  const element = useRef<HTMLDivElement>(null);
  // The same object on each render, as a new one would render all readers of the context again. It
  // can do without dependencies because the element is looked up when `onResize` is called.
  const place = useMemo(
    () => ({
      // To be called once the element is mounted: before that nothing is observed, though a
      // disposer is still returned. A `ResizeObserver` also reports when it starts to observe, so
      // the callback first runs without a change of size.
      onResize: (callback: () => void) => {
        const observer = new ResizeObserver(callback);

        if (element.current) {
          observer.observe(element.current);
        }

        // Each subscriber has an observer of its own, so this ends no other's.
        return () => observer.disconnect();
      },
    }),
    [],
  );

  return (
    <dockTabShownElsewhereContext.Provider value={place}>
      <Div $flex={{ direction: "vertical" }} $height="full" $overflow="hidden" ref={element}>
        {children}
      </Div>
    </dockTabShownElsewhereContext.Provider>
  );
};

/** A tab of a dock in the main view. It stays the dock's, which shows it again once this one is released. */
export const dockTabInMainView = getTabKindInjectableBunch({
  tabHostKind: mainViewTabHostKind,
  kind: dockTabKind,
  Title: ({ tabId }) => <ReleasedDockTabTitle {...toDockTabProps(tabId)} />,
  Component: ({ tabId }) => (
    <KeyboardMouseShortcutScope id={dockShortcutScope} data={toDockTabProps(tabId).dockId}>
      <ResizeTeller>
        <dockTabTakesFocusContext.Provider value={true}>
          <ReleasedDockTabContent {...toDockTabProps(tabId)} />
        </dockTabTakesFocusContext.Provider>
      </ResizeTeller>
    </KeyboardMouseShortcutScope>
  ),
  onTabClose: {
    consumptions: [closeSpecificTabInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ tabId }) => {
        const tab = toDockTabProps(tabId);
        // The inner await gets the function that closes this tab, the outer one waits until it has
        // closed.
        await (await di.inject(closeSpecificTabInjectionToken)(tab))();
      },
  },
});
