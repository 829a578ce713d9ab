/*
 * Places a dock at the bottom of the main view, for the cluster of the tab in front, with a button
 * for new tabs in its toolbar. The cluster id serves as the dock id.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { IconButton } from "#ui/components/buttons/icon-button.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { AddIcon } from "#ui/components/icons/named-icons.tsx";
import {
  activeTabClusterIdReactiveInjectionToken,
  getMainViewBottomItemInjectableBunch,
} from "#workspace/main-view/contracts.ts";
import { dockNewTabMenuKind } from "../contracts.ts";
import { Dock } from "./dock.tsx";

const NewTabButton = ({ clusterId }: { readonly clusterId: string }) => (
  <IconButton
    Icon={AddIcon}
    label="New tab"
    $dropDownMenu={dropDownMenu(dockNewTabMenuKind, { data: { clusterId } })}
  />
);

/** The dock of the cluster that the tab in front is about. */
const DockOfActiveCluster = observer(() => {
  const clusterId = useInject(activeTabClusterIdReactiveInjectionToken).get();

  // Without a cluster nothing is rendered. The key makes another cluster mount a new Dock, so that
  // refs and effects don't carry over, and the dock that is left gives up the focus.
  return (
    clusterId !== undefined && (
      <Dock key={clusterId} dockId={clusterId} toolbar={<NewTabButton clusterId={clusterId} />} />
    )
  );
});

export const dockOfActiveCluster = getMainViewBottomItemInjectableBunch({
  id: "dock-of-active-cluster",
  Component: DockOfActiveCluster,
});
