import { observer } from "mobx-react";
import { type ReactNode, useMemo, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { KeyboardMouseShortcutScope } from "#ui/components/shortcuts/scope.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  closeSpecificTabInjectionToken,
  type DockTabProps,
  dockShortcutScope,
  dockTabHostKind,
  dockTabShownElsewhereContext,
  dockTabTakesFocusContext,
  kindTabOfDockTab,
  tabsInjectionToken,
} from "#workspace/dock/contracts.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import {
  getTabKind,
  parseTabKindId,
  presentationOfTabInjectionToken,
  type TabProps,
  TabProvider,
} from "#workspace/tabs/contracts.ts";
import { getTabKindInjectableBunch } from "#workspace/tabs/declaring/contracts.ts";

export const dockTabKind = getTabKind()("dock-tab");

export const isDockTabKind = (kindId: string): boolean =>
  parseTabKindId(kindId).kind === dockTabKind;

export const toMainViewTabId = ({ dockId, tabId }: DockTabProps): string =>
  JSON.stringify([dockId, tabId]);

export const toDockTabProps = (mainViewTabId: string): DockTabProps => {
  const [dockId, tabId] = JSON.parse(mainViewTabId) as [string, string];

  return { dockId, tabId };
};

/** Renders a part of what the dock would show for the tab. */
const PartOfDockTab = observer(
  ({ part, ...props }: TabProps & { readonly part: "Component" | "Title" }) => {
    const { dockId, tabId } = toDockTabProps(props.tabId);
    const presentationOf = useInject(presentationOfTabInjectionToken.for(dockTabHostKind));
    const tab = useInject(tabsInjectionToken, dockId)
      .get()
      .find(({ id }) => id === tabId);
    const address = tab && kindTabOfDockTab(dockId, tab);
    const Part = address && presentationOf(address).get()?.[part];

    return (
      Part && (
        <TabProvider tabHostKind={dockTabHostKind} tabHostId={dockId} tabId={tabId}>
          <Part tabHostId={dockId} tabId={address.tabId} />
        </TabProvider>
      )
    );
  },
);

/** Tells what is inside of changes of its size, as the dock would. */
const ResizeTeller = ({ children }: { readonly children: ReactNode }) => {
  const element = useRef<HTMLDivElement>(null);
  const place = useMemo(
    () => ({
      onResize: (callback: () => void) => {
        const observer = new ResizeObserver(callback);

        if (element.current) {
          observer.observe(element.current);
        }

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
  Title: (props) => <PartOfDockTab {...props} part="Title" />,
  Component: (props) => (
    <KeyboardMouseShortcutScope id={dockShortcutScope} data={toDockTabProps(props.tabId).dockId}>
      <ResizeTeller>
        <dockTabTakesFocusContext.Provider value={true}>
          <PartOfDockTab {...props} part="Component" />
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
        await (await di.inject(closeSpecificTabInjectionToken)(tab))();
      },
  },
});
