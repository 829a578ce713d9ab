/*
 * Lists the watched kubeconfig files and folders and offers ways to add more. The synced entries
 * from the user preferences are the shared state: the table takes its rows from them, and the icon
 * in each row writes back a list without that path. Adding goes through an injected picker and an
 * injected dialog. The same component serves the integration preferences and the dialog for
 * watched kubeconfigs.
 */
import { runInAction } from "mobx";
import {
  openAddKubeconfigDialogInjectionToken,
  openKubeconfigPathPickerInjectionToken,
} from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  type SyncedKubeconfig,
  syncKubeconfigEntriesInjectable,
} from "#settings/user-preferences/contracts.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  ConnectorTable,
  ConnectorTableStatus,
} from "#ui/components/connector-tables/connector-table.tsx";
import {
  type ConnectorParam,
  getIntegrationConnectorBunch,
} from "#ui/components/connector-tables/integration-connector-bunch.ts";
import { CloseIcon, ComputerIcon } from "#ui/components/icons/named-icons.tsx";
import { IntegrationItemLayout } from "#ui/components/layout/integration-item-layout.tsx";
import { Div } from "#ui/elements/elements.ts";
import {
  integrationPreferencesItemInjectionToken,
  integrationPreferencesSectionTableIdToExpandInjectionToken,
  kubernetesEnvironmentsSectionId,
} from "#workspace/integrations/contracts.ts";

const StopWatching = ({ filePath }: SyncedKubeconfig) => {
  // The entries are read again at the click, so changes made since the row was drawn are kept.
  // Filtering goes by path: with "/a" and "/b" watched, stopping "/a" leaves only "/b", and
  // several entries with the same path would go together. Only the list changes here, not the file
  // on disk.
  const entries = useInject(syncKubeconfigEntriesInjectable);

  return (
    <CloseIcon
      $size="m"
      title={`Stop watching ${filePath}`}
      $onClick={() =>
        runInAction(() => entries.set(entries.get().filter((entry) => entry.filePath !== filePath)))
      }
    />
  );
};

/** The files and folders whose kubeconfigs the catalog shows. */
export const watchedKubeconfigsConnector = getIntegrationConnectorBunch<SyncedKubeconfig>({
  id: "watched-kubeconfigs",
  singularName: "watched path",
  // The path doubles as the row's identity, so entries need distinct paths to be told apart in the
  // table.
  getRowId: ({ filePath }) => filePath,
  getRowName: ({ filePath }) => filePath,
  // Hands over the box that holds the entries and not the list it holds at the moment, so the
  // table can follow later changes.
  items: (di) => di.inject(syncKubeconfigEntriesInjectable),
  columns: [
    {
      id: "path",
      header: "Path",
      isDefaultResizableColumn: true,
      accessorFn: ({ filePath }) => filePath,
      renderValue: ({ filePath }) => filePath,
    },
    { id: "remove", size: 40, renderValue: (entry) => <StopWatching {...entry} /> },
  ],
});

export const LocalKubeconfigsConnector = (param: ConnectorParam) => {
  // One picker serves both watch buttons, and its argument chooses between files and folders.
  // Nothing is added to the entries here; that is left to the picker.
  const openPicker = useInject(openKubeconfigPathPickerInjectionToken);
  const openDialog = useInject(openAddKubeconfigDialogInjectionToken);

  return (
    <IntegrationItemLayout
      title="Local Kubeconfigs"
      Icon={ComputerIcon}
      description="Discover and manage Kubernetes clusters from kubeconfig files on your local filesystem."
      status={<ConnectorTableStatus connector={watchedKubeconfigsConnector} param={param} />}
      details={<ConnectorTable connector={watchedKubeconfigsConnector} param={param} />}
      actions={
        <Div $flex={{ gap: "xs", wrap: true }}>
          <PrimaryButton $onClick={() => openPicker("files")}>Watch files</PrimaryButton>
          <PrimaryButton $onClick={() => openPicker("folders")}>Watch folders</PrimaryButton>
          <PlainButton $onClick={() => openDialog()}>Manually add kubeconfig</PlainButton>
        </Div>
      }
    />
  );
};

export const localKubeconfigsIntegrationInjectable = getInjectable({
  id: "local-kubeconfigs-integration",
  injectionToken: integrationPreferencesItemInjectionToken,
  instantiate: () => ({
    id: "local-kubeconfigs",
    parentId: kubernetesEnvironmentsSectionId,
    orderNumber: 10,
    Component: LocalKubeconfigsConnector,
  }),
});

export const localKubeconfigsTableToExpandInjectable = getInjectable({
  id: "local-kubeconfigs-table-to-expand",
  injectionToken: integrationPreferencesSectionTableIdToExpandInjectionToken.for(
    kubernetesEnvironmentsSectionId,
  ),
  // Returns the kind of the connector declared above, so the table to expand stays tied to that
  // declaration. The registration applies only to the section whose id is given to the token.
  instantiate: () => watchedKubeconfigsConnector.kind,
});
