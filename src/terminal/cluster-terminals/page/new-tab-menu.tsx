/*
 * Puts an entry into the dock's menu for new tabs that opens a local terminal, and registers the
 * icon of local terminal tabs.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import { TerminalIcon } from "#ui/components/icons/named-icons.tsx";
import { dockNewTabMenuKind } from "#workspace/dock/contracts.ts";
import {
  localTerminalDockTabIconInjectionToken,
  showLocalTerminalTabInjectionToken,
} from "../contracts.ts";

export const localTerminalIconInjectable = getInjectable({
  id: "local-terminal-dock-tab-icon",
  injectionToken: localTerminalDockTabIconInjectionToken,
  instantiate: () => () => <TerminalIcon $size="m" />,
});

export const newTerminalMenuItem = getDropDownMenuItemInjectableBunch({
  id: "new-terminal-dock-menu-item",
  kind: dockNewTabMenuKind,
  orderNumber: 10,
  Component: ({ data: { clusterId } }) => {
    // Bound to the cluster of the menu. The click calls it through an arrow function without
    // arguments, so the tab gets the default title "Terminal" and no click event can be taken for
    // options.
    const showTerminal = useInject(showLocalTerminalTabInjectionToken, clusterId);

    return (
      <DropDownMenuAction Icon={TerminalIcon} $onClick={() => showTerminal()}>
        Terminal session
      </DropDownMenuAction>
    );
  },
});
