/*
 * Fits the general list layout to Kubernetes objects by supplying row props, the details panel,
 * menus and the failure message. A click on a row saves the focused element and toggles the panel
 * of the tab; the panel's link, read back here, then decides which row is marked. Columns and
 * items don't pass through this component, since the layout finds them by `tableId` and `param`.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  selfLinkOfKubeObjectInDetailsPanelInjectionToken,
  toggleKubeObjectDetailsPanelInjectionToken,
} from "#resources/details/contracts.ts";
import {
  kubeObjectListMenuComponentInjectionToken,
  kubeObjectMenuKind,
} from "#resources/object-menu/contracts.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { saveActiveElementInjectable } from "./focus-after-details.ts";
import { ItemListLayoutV2 } from "./item-list-layout.tsx";
import type { ItemListLayoutProps } from "./list-table.tsx";
import { getTokensOfList } from "./list-tokens.ts";
import { LoadFailure } from "./load-failure.tsx";
import { getPropsOfRow } from "./self-link-of-row.ts";

/**
 * Leaves out what this component sets itself, such as `onDetails` and `renderItemMenu`, so callers
 * can't pass them and have them overridden.
 */
type Props<Item> = Pick<
  ItemListLayoutProps<Item, ClusterTab>,
  "tableId" | "param" | "addRemoveButtons" | "isSelectable" | "resizableColumnId" | "tableProps"
>;

/** Draws a list of Kubernetes objects, each with its menu. A click on one shows its details. */
export const KubeObjectListLayoutV2 = observer(
  <Item extends KubeObject>({ isSelectable = true, ...props }: Props<Item>) => {
    const { clusterId, tabId } = props.param;
    // Kept per tab, so two tabs of a cluster can each mark a different row.
    const shown = useInject(selfLinkOfKubeObjectInDetailsPanelInjectionToken, tabId).get();
    const toggleDetails = useInjectDeferAwait(toggleKubeObjectDetailsPanelInjectionToken, tabId);
    const saveActiveElement = useInject(saveActiveElementInjectable, clusterId);
    const Menu = useInject(kubeObjectListMenuComponentInjectionToken);
    const { loadErrorsInjectionToken } = getTokensOfList<Item, ClusterTab>(
      props.tableId,
    ).consumables;
    // Read here and not in `LoadFailure`, so a change in the errors redraws this component.
    const errors = useInject(loadErrorsInjectionToken, props.param).get() ?? [];

    return (
      <ItemListLayoutV2
        {...props}
        isSelectable={isSelectable}
        customizeTableRowProps={getPropsOfRow}
        failedToLoadMessage={<LoadFailure clusterId={clusterId} errors={errors} />}
        isDetailsItem={({ selfLink }) => selfLink === shown?.selfLink}
        onDetails={({ selfLink }) => {
          // Comes before the toggle, so that it saves the element active at the click and not one
          // focused by the details.
          saveActiveElement();

          return toggleDetails({ clusterId, selfLink });
        }}
        renderItemMenu={(object) => <Menu clusterId={clusterId} tabId={tabId} object={object} />}
        rowDropDownMenu={(object) =>
          dropDownMenu(kubeObjectMenuKind, { openOn: "right-click", data: { clusterId, object } })
        }
      />
    );
  },
) as <Item extends KubeObject>(props: Props<Item>) => ReactNode;
