/*
 * Supplies two blocks of the section "general": the name of a cluster and the place of its
 * kubeconfig. Both read the cluster's record. The name is edited through an observable box of its
 * own, so the record is only read here, while the kubeconfig block shows the path and can open its
 * folder.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { showItemInFolderInjectionToken } from "#core/desktop-operations/contracts.ts";
import { clusterDisplayNameStateInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterRecordInjectionToken } from "#kube/clusters/records/contracts.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { FolderOpenIcon } from "#ui/components/icons/named-icons.tsx";
import { Setting, TextBoxSetting } from "#ui/components/layout/setting.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

type Props = { readonly clusterId: string };

/**
 * The box goes to the setting as it is, which reads and writes it. The name from the record is
 * only the placeholder, seen while the field is empty.
 */
const Name = observer(({ clusterId }: Props) => (
  <TextBoxSetting
    title="Name"
    placeholder={useInject(clusterRecordInjectionToken, clusterId).get()?.name}
    hint="Only for Ostrel: the kubeconfig stays as it is."
    box={useInject(clusterDisplayNameStateInjectionToken, clusterId)}
  />
));

/**
 * Renders nothing while there is no record for the cluster. Both hooks run before that check,
 * since React needs the same hooks in each render.
 */
const Kubeconfig = observer(({ clusterId }: Props) => {
  const cluster = useInject(clusterRecordInjectionToken, clusterId).get();
  const showItemInFolder = useInject(showItemInFolderInjectionToken);

  return (
    cluster && (
      <Setting title="Kubeconfig" hint={`Context: ${cluster.contextName}`}>
        <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
          <Span $font={{ size: "s", forceWrap: true }} $textSelectable>
            {cluster.kubeconfigFilePath}
          </Span>
          <PlainButton
            Icon={FolderOpenIcon}
            $onClick={() => showItemInFolder(cluster.kubeconfigFilePath)}
          >
            Show in Folder
          </PlainButton>
        </Div>
      </Setting>
    )
  );
});

export const nameBlockInjectable = getSettingsBlockInjectable({
  id: "name",
  parentId: "general",
  orderNumber: 10,
  Component: Name,
});

/**
 * The block in icon.tsx has the number 20 in the same section, which places it between the name
 * and this one.
 */
export const kubeconfigBlockInjectable = getSettingsBlockInjectable({
  id: "kubeconfig",
  parentId: "general",
  orderNumber: 30,
  Component: Kubeconfig,
});
