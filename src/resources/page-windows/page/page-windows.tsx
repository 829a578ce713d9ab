/*
 * Lets a cluster page be opened in a window of its own from the navigator. The menu item turns the
 * ids of its navigator item into a page, the opener wraps that page as a place of the
 * "cluster-page" kind and hands it on to be shown in a new window, and the navigation target
 * declared for the same kind shows such a page in a tab. The shared kind constant ties the two
 * ends together, so a change to the shape of a page concerns both.
 */
import { clusterPageNavigatorItemKind } from "#catalog/clusters/contracts.ts";
import { navigatorItemDropDownMenuOrderNumbers } from "#catalog/navigator-items/contracts.ts";
import { getNavigatorItemMenuItemInjectableBunch } from "#catalog/navigator-items/declaring/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { clusterIsConnected, showTabInjectionToken } from "#resources/tabs/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { OpenInNewIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getNavigationTargetInjectableBunch,
  getNavigationTargetKind,
  placeOf,
} from "#workspace/navigation/contracts.ts";
import { openPlaceInNewWindowInjectionToken } from "#workspace/tabs-in-windows/contracts.ts";

type ClusterPage = {
  readonly clusterId: string;
  /** The path of the page in its cluster. */
  readonly resource: string;
};

const clusterPageNavigationTargetKind = getNavigationTargetKind<ClusterPage>()("cluster-page");

export const clusterPageNavigation = getNavigationTargetInjectableBunch({
  kind: clusterPageNavigationTargetKind,
  preconditions: [
    // In a window of its own, the page itself says whether its cluster is connected.
    { ...clusterIsConnected, notAwaitedInWindowOfItsOwn: true },
  ],
  navigate: {
    consumptions: [showTabInjectionToken],
    // The page has exactly the fields of the tab data, so it is passed on unchanged. This tab
    // stays, whereas getClusterPageNavigationBunch shows its pages as previews.
    instantiate: (di) => () => async (page) => {
      const showTab = await di.inject(showTabInjectionToken)();
      await showTab(page);
    },
  },
});

export const openPageInNewWindowInjectable = make(
  "open-cluster-page-in-new-window",
  (di) => async (page: ClusterPage) => {
    // A failure ends here as a notification, so the returned promise still resolves and the click
    // handler needs no error handling of its own.
    try {
      await di.inject(openPlaceInNewWindowInjectionToken)(
        placeOf(clusterPageNavigationTargetKind, page),
        { atCursor: true },
      );
    } catch (error) {
      di.inject(showErrorNotificationInjectionToken)(
        `The page could not be opened in a new window: ${formatUnknownError(error)}`,
      );
    }
  },
);

export const openPageInNewWindowMenuItem = getNavigatorItemMenuItemInjectableBunch({
  id: "open-cluster-page-in-new-window-menu-item",
  forItemsOfKind: clusterPageNavigatorItemKind,
  orderNumber: navigatorItemDropDownMenuOrderNumbers.item,
  Component: ({ data: { ids } }) => {
    const open = useInject(openPageInNewWindowInjectable);
    // The ids are read by position, the cluster before the path: ["some-cluster", "/api/pods"]
    // opens "/api/pods" of "some-cluster".
    const [clusterId = "", resource = ""] = ids;

    return (
      <DropDownMenuAction Icon={OpenInNewIcon} $onClick={() => open({ clusterId, resource })}>
        Open in new window
      </DropDownMenuAction>
    );
  },
});
