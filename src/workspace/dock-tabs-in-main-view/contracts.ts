import type { DockTabProps } from "#workspace/dock/contracts.ts";
import type { MainViewTab } from "#workspace/main-view/contracts.ts";
import { getTabKind, parseTabKindId } from "#workspace/tabs/contracts.ts";

// Tabs of docks that the user has moved to the main view

export const dockTabKind = getTabKind()("dock-tab");

export const isDockTabKind = (kindId: string): boolean =>
  parseTabKindId(kindId).kind === dockTabKind;

export const toMainViewTabId = ({ dockId, tabId }: DockTabProps): string =>
  JSON.stringify([dockId, tabId]);

export const toDockTabProps = (mainViewTabId: string): DockTabProps => {
  const [dockId, tabId] = JSON.parse(mainViewTabId) as [string, string];

  return { dockId, tabId };
};

/** The cluster whose dock a tab of the main view belongs to, if it belongs to a dock. */
export const getClusterIdOfDockTab = ({
  type,
  kindTabId,
}: Pick<MainViewTab, "type" | "kindTabId">): string | undefined =>
  isDockTabKind(type) && kindTabId !== undefined ? toDockTabProps(kindTabId).dockId : undefined;
