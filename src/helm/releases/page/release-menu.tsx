import { useInject } from "#core/container/components/use-inject.ts";
import { MenuActions } from "#ui/components/menus/menu-actions.tsx";
import { MenuItem } from "#ui/components/menus/menu-item.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import {
  type HelmReleaseRecord,
  openHelmReleaseRollbackDialogInjectionToken,
  requestDeleteHelmReleaseInjectionToken,
  showUpgradeChartTabInjectionToken,
} from "../contracts.ts";

type Props = {
  readonly clusterId: string;
  readonly release: HelmReleaseRecord;
  readonly hideDetails: () => unknown;
};

/** The menu items of a release. */
export const HelmReleaseActions = ({ clusterId, release, hideDetails }: Props) => {
  const openRollbackDialog = useInject(openHelmReleaseRollbackDialogInjectionToken);
  const showUpgradeTab = useInject(showUpgradeChartTabInjectionToken, clusterId);
  const deleteRelease = useInject(requestDeleteHelmReleaseInjectionToken, clusterId);
  const openConfirmDialog = useInject(openConfirmDialogInjectable);

  const upgrade = async () => {
    await showUpgradeTab({ releaseName: release.getName(), releaseNamespace: release.getNs() });
    await hideDetails();
  };

  const remove = () =>
    openConfirmDialog({
      message: () => (
        <P>
          Remove Helm Release <b>{release.getName()}</b>?
        </P>
      ),
      labelOk: "Remove",
      className: "warning",
      ok: async () => {
        await deleteRelease({ name: release.getName(), namespace: release.getNs() });
        await hideDetails();
      },
    });

  return (
    <>
      {release.getRevision() > 1 && (
        <MenuItem icon="history" onClick={() => openRollbackDialog({ clusterId, release })}>
          Rollback
        </MenuItem>
      )}
      <MenuItem icon="refresh" onClick={upgrade}>
        Upgrade
      </MenuItem>
      <MenuItem icon="delete" onClick={remove}>
        Delete
      </MenuItem>
    </>
  );
};

export const HelmReleaseMenu = ({
  toolbar = false,
  className,
  ...props
}: Props & { readonly toolbar?: boolean; readonly className?: string }) => (
  <MenuActions toolbar={toolbar} className={className}>
    <HelmReleaseActions {...props} />
  </MenuActions>
);
