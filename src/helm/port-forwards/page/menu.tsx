/*
 * Offers what can be done with a saved forward: open, edit, start or stop, and delete. Each action
 * goes through the port-forward store of the cluster, and the status of the record that comes back
 * decides whether the user is told of a failure. Editing passes through the shared dialog and
 * removal through a confirmation, so both finish in callbacks after the menu item was clicked.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { cssNames } from "#core/utilities/texts/css-names.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { MenuActions } from "#ui/components/menus/menu-actions.tsx";
import { MenuItem } from "#ui/components/menus/menu-item.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import {
  openPortForwardDialogInjectionToken,
  openPortForwardInjectionToken,
  type PortForwardItem,
  type PortForwardRecord,
  portForwardStoreInjectionToken,
} from "../contracts.ts";
import { describeFailedStart } from "./failed-start.ts";

type Props = { readonly portForward: PortForwardItem; readonly clusterId: string };

/** The menu items of a saved forward. */
export const PortForwardActions = observer(({ portForward, clusterId }: Props) => {
  const store = useInject(portForwardStoreInjectionToken, clusterId);
  const open = useInject(openPortForwardInjectionToken);
  const openDialog = useInject(openPortForwardDialogInjectionToken);
  const openConfirmDialog = useInject(openConfirmDialogInjectable);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);
  const showError = useInject(showErrorNotificationInjectionToken);
  // Only "Disabled" counts as stopped. A forward without a status is active, in line with the
  // status column of the list.
  const isActive = portForward.status !== "Disabled";

  /** Tells the user when a forward that should run does not. */
  const check = (started: PortForwardRecord): boolean => {
    // A failed start shows in the status of the returned record, so a call that merely resolves
    // doesn't prove that the forward runs.
    const isRunning = started.status !== "Disabled";

    if (!isRunning) {
      showError(describeFailedStart(store, started), { clusterId });
    }

    return isRunning;
  };

  const start = async () => check(await store.start(portForward));

  const edit = () =>
    openDialog({
      clusterId,
      portForward,
      // The new values are saved in either case, but a stopped forward stays stopped unless the
      // user wants it in the browser. Stopped with the browser ticked: modify, start, check, open.
      // Active: modify, check, and open only if ticked.
      onSubmit: async ({ portForward: changed, desiredPort, openInBrowser }) => {
        const modified = await store.modify(changed, desiredPort || 0);

        if (isActive || openInBrowser) {
          // For an active forward the result of `modify` already tells whether it runs with its
          // new values, so it isn't started once more.
          const started = isActive ? modified : await store.start(modified);

          // The check comes first, so that a failed start is reported even when no browser is
          // wanted, and no address is opened that nothing answers.
          if (check(started) && openInBrowser) {
            await open(started);
          }
        }
      },
    });

  const remove = async () => {
    // The promise has to be awaited inside the `try`, or a rejected removal would slip past the
    // `catch` and the user wouldn't hear of it.
    try {
      await store.remove(portForward);
    } catch {
      showError(
        `Error occurred stopping the port-forward from port ${portForward.forwardPort}. The port-forward may still be active.`,
        { clusterId },
      );
    }
  };

  const confirmRemoval = () =>
    openConfirmDialog({
      // Only `ok` removes the forward; nothing is changed before the user confirms.
      message: () => (
        <P>
          Remove item <b>{portForward.getName()}</b>?
        </P>
      ),
      place: { namespaces: [portForward.namespace], clusterId, cluster: clusterName.get() },
      labelOk: "Remove",
      className: "warning",
      ok: remove,
    });

  return (
    <>
      {isActive && (
        <MenuItem icon="open_in_browser" onClick={() => open(portForward)}>
          Open
        </MenuItem>
      )}
      <MenuItem icon="edit" onClick={edit}>
        Edit
      </MenuItem>
      {isActive ? (
        <MenuItem icon="stop" onClick={() => store.stop(portForward)}>
          Stop
        </MenuItem>
      ) : (
        <MenuItem icon="play_arrow" onClick={start}>
          Start
        </MenuItem>
      )}
      <MenuItem icon="delete" onClick={confirmRemoval}>
        Delete
      </MenuItem>
    </>
  );
});

/**
 * Wraps the same items for use in a row or a toolbar. The element id includes the id of the
 * forward, which keeps the menus of several rows apart.
 */
export const PortForwardMenu = ({
  className,
  toolbar = false,
  ...props
}: Props & { readonly toolbar?: boolean; readonly className?: string }) => (
  <MenuActions
    id={`menu-actions-for-port-forward-menu-for-${props.portForward.getId()}`}
    className={cssNames("PortForwardMenu", className)}
    toolbar={toolbar}
  >
    <PortForwardActions {...props} />
  </MenuActions>
);
