/*
 * Offers rollback, upgrade and deletion of one release as menu items, either bare or wrapped in a
 * menu. Upgrade opens a tab and deletion asks for confirmation first; both close the details once
 * their step has succeeded. Deletion goes by name, so the release is looked up again on
 * confirmation to make sure that the name still stands for the same one.
 */
import { useInject } from "#core/container/components/use-inject.ts";
import { nameIsTaken } from "#kube/api/kube-status.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { MenuActions } from "#ui/components/menus/menu-actions.tsx";
import { MenuItem } from "#ui/components/menus/menu-item.tsx";
import { openConfirmDialogInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import {
  type HelmReleaseRecord,
  type ListedHelmRelease,
  openHelmReleaseRollbackDialogInjectionToken,
  requestDeleteHelmReleaseInjectionToken,
  requestListHelmReleasesInjectionToken,
  showUpgradeChartTabInjectionToken,
} from "../contracts.ts";

/** Whether another release has got the name of one that is gone. */
const isAnother = (before: ListedHelmRelease, now: ListedHelmRelease) =>
  now.revision < before.revision ||
  (now.revision === before.revision && now.updated !== before.updated);

/**
 * The release is the state that the menu was drawn with, against which deletion compares the
 * present one.
 */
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
  const listReleases = useInject(requestListHelmReleasesInjectionToken);
  const openConfirmDialog = useInject(openConfirmDialogInjectable);
  const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId);

  const upgrade = async () => {
    await showUpgradeTab({ releaseName: release.getName(), releaseNamespace: release.getNs() });
    // Reached after the tab has been shown; if that fails, the details stay open.
    await hideDetails();
  };

  const remove = () =>
    openConfirmDialog({
      message: () => (
        <P>
          Remove Helm Release <b>{release.getName()}</b>?
        </P>
      ),
      place: { namespaces: [release.getNs()], clusterId, cluster: clusterName.get() },
      labelOk: "Remove",
      className: "warning",
      // A rejection at any step here skips the rest, so the details are hidden only after the
      // deletion has succeeded.
      ok: async () => {
        // Others may have uninstalled it while the question stood, and installed it anew.
        const current = (await listReleases(clusterId, release.namespace)).find(
          ({ name }) => name === release.name,
        );

        // Seen at revision 3 and now at 1, the release is another one; now at 4, it is the same,
        // upgraded meanwhile, and is still removed. At an equal revision the time of the update
        // decides. A release that is no longer listed goes on to the deletion request.
        if (current && isAnother(release, current)) {
          throw new Error(nameIsTaken);
        }

        await deleteRelease({ name: release.getName(), namespace: release.getNs() });
        await hideDetails();
      },
    });

  // Rollback shows from revision 2 on, as the first revision has none before it.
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

/**
 * The rest of the props goes to the items unchanged, while toolbar and className concern the
 * wrapper alone.
 */
export const HelmReleaseMenu = ({
  toolbar = false,
  className,
  ...props
}: Props & { readonly toolbar?: boolean; readonly className?: string }) => (
  <MenuActions toolbar={toolbar} className={className}>
    <HelmReleaseActions {...props} />
  </MenuActions>
);
