/*
 * Groups a pod's volumes by type and draws one titled table for each type. The type is the first
 * key of a volume besides its name, and the same key then gives the source that the cells read.
 * Columns come from the shared table of known types, or from the fields of the volumes themselves
 * where a type has no entry there. Cluster, tab and namespace are passed down so that cells can
 * link to other objects.
 */
import { kebabCase, startCase } from "es-toolkit";
import type { Volume } from "kubernetes-types/core/v1.d.ts";
import { type ReactNode, useMemo } from "react";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import {
  type LinkTo,
  type VolumeColumn,
  type VolumeType,
  volumeColumns,
} from "./volume-columns.tsx";

/**
 * Only names that startCase would spell wrongly need an entry: it makes "Nfs" of "nfs". Other
 * types fall back to startCase.
 */
const titles: Readonly<Record<string, string>> = {
  cephfs: "CephFS",
  csi: "CSI",
  downwardAPI: "Downward API",
  iscsi: "iSCSI",
  nfs: "NFS",
  rbd: "RBD",
  scaleIO: "ScaleIO",
};

/**
 * React throws on plain objects as children, so they become JSON text. As typeof null is "object",
 * null shows as the text "null".
 */
const format = (value: unknown): ReactNode =>
  typeof value === "object" ? JSON.stringify(value) : (value as ReactNode);

/** Of a type that we know nothing about, whatever its volumes tell. */
const getColumnsOfFields = (sources: readonly object[]) =>
  [...new Set(sources.flatMap(Object.keys))].map(
    (field): VolumeColumn<object> => [
      startCase(field),
      (source) => format(source[field as keyof typeof source]),
    ],
  );

const VolumesOfType = ({
  type,
  volumes,
  namespace,
  clusterId,
  tabId,
}: ClusterTab & {
  readonly type: VolumeType;
  readonly volumes: readonly Volume[];
  readonly namespace: string | undefined;
}) => {
  const columns = useMemo(() => {
    // A reference that names its own namespace wins; others are looked up in the namespace of the
    // pod.
    const linkTo: LinkTo = (kind, reference) =>
      toLink("v1", kind, reference?.name, { clusterId, tabId }, reference?.namespace ?? namespace);
    // The type is a key cast from the volume, so it may lack an entry here. The cast admits
    // undefined, which the fallback below relies on.
    const known = volumeColumns[type] as readonly VolumeColumn<object>[] | undefined;
    const getSource = (volume: Volume) => volume[type] as object;

    return [
      {
        id: "name",
        header: "Name",
        minSize: 100,
        renderValue: ({ name }: Volume): ReactNode => name,
      },
      ...(known ?? getColumnsOfFields(volumes.map(getSource))).map(([header, render]) => ({
        id: kebabCase(header),
        header,
        renderValue: (volume: Volume) => render(getSource(volume), linkTo),
      })),
    ];
  }, [type, volumes, namespace, clusterId, tabId]);

  return (
    <>
      <DrawerSubTitle>{titles[type] ?? startCase(type)}</DrawerSubTitle>
      <DetailItemTable
        items={volumes}
        columns={columns}
        getRowId={({ name }) => name}
        // All share the width.
        primaryColumnId=""
      />
    </>
  );
};

/**
 * Kubernetes allows one source per volume, so the key left beside the name is the type: { name:
 * "data", emptyDir: {} } gives "emptyDir".
 */
const getType = ({ name: _name, ...source }: Volume) => Object.keys(source)[0] as VolumeType;

/** The volumes that a pod can mount. */
export const VolumesOfPod = ({ object, ...tab }: DetailsProps<Pod>) => {
  const volumes = object.getVolumes();
  // Map.groupBy keeps the order in which types first appear, and the order of volumes within each.
  const byType = useMemo(() => [...Map.groupBy(volumes, getType)], [volumes]);

  return byType.map(([type, ofType]) => (
    <VolumesOfType key={type} type={type} volumes={ofType} namespace={object.getNs()} {...tab} />
  ));
};
