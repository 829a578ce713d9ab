/*
 * Builds the details panel of a storage class, with its settings as rows and its persistent
 * volumes as a section. The section asks an index for the volumes that name the class, then passes
 * them to a table that a contributed component may replace. The index is also exported, so the
 * same lookup is open to other modules.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { quantityToNumber } from "#core/utilities/texts/quantities.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import {
  type PersistentVolume,
  persistentVolumeStoreInjectionToken,
} from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { storageClassKindBunch } from "#kube/kinds/storage-class/storage-class.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { volumeDetailsListComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import {
  type DetailItemColumn,
  DetailItemKubeObjectTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges, toLines } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

/**
 * Persistent volumes belong to no namespace, so the class name is the whole key.
 */
export const storageClassPersistentVolumes = declareIndex({
  id: "storage-class-persistent-volumes",
  names: ["storageClass"],
  stores: [persistentVolumeStoreInjectionToken],
  // Scans the volumes in the store and compares names exactly. A volume that names no class
  // matches no storage class.
  find: ([volumes], { storageClass }) =>
    volumes.items.filter((volume) => volume.getStorageClassName() === storageClass),
});

export const storageClassPersistentVolumesInjectionToken =
  storageClassPersistentVolumes.injectionToken;

/**
 * Both columns sort by a value given apart from what they draw.
 */
const columns: readonly DetailItemColumn<PersistentVolume>[] = [
  {
    id: "capacity",
    header: "Capacity",
    size: 90,
    renderValue: (volume) => volume.getCapacity(),
    // Sorting on the number keeps sizes in order: as text, "10Gi" would come before "9Gi".
    getSortValue: (volume) => quantityToNumber(volume.getCapacity()),
  },
  {
    id: "status",
    header: "Status",
    size: 100,
    renderValue: (volume) => <StatusText status={volume.getStatus()} />,
    // What is drawn is an element, which has no order of its own, so sorting uses the status text.
    getSortValue: (volume) => volume.getStatus(),
  },
];

/**
 * The second argument is the view used when nothing replaces it. The empty case is handled inside
 * that view, so a replacement also receives empty lists and has to deal with them.
 */
const VolumesTable = replaceable(
  volumeDetailsListComponentInjectionToken,
  ({ persistentVolumes, ...tab }) =>
    persistentVolumes.length === 0 ? (
      <NoItemsDetailItem>No volumes</NoItemsDetailItem>
    ) : (
      <DetailItemKubeObjectTable objects={persistentVolumes} columns={columns} {...tab} />
    ),
);

/**
 * Does the lookup in an observer and leaves drawing to the table, so the default view and a
 * replacement get the same volumes.
 */
const Volumes = observer(({ object, ...tab }: DetailsProps) => {
  const getVolumes = useInject(storageClassPersistentVolumes.forInjectionToken, {
    clusterId: tab.clusterId,
  });
  const volumes = getVolumes({ storageClass: object.getName() }).get();

  return <VolumesTable persistentVolumes={volumes} {...tab} />;
});

/**
 * Each allowed topology becomes one entry, with its expressions joined by commas: key "zone" with
 * values "a" and "b" gives "zone in (a, b)". Parameters are a map, so they are turned into "name:
 * value" badges, and a class without parameters gives an empty list. An unset volume expansion
 * flag reads "No", in line with the Kubernetes default.
 */
export const storageClassDetailsInjectable = getKindDetails(storageClassKindBunch, {
  firstRows: [["Default", ({ object }) => (object.isDefault() ? "Yes" : "No")]],
  rows: [
    ["Provisioner", ({ object }) => object.provisioner],
    ["Reclaim Policy", ({ object }) => object.getReclaimPolicy()],
    ["Volume Binding Mode", ({ object }) => object.getVolumeBindingMode()],
    ["Allow Volume Expansion", ({ object }) => (object.allowVolumeExpansion ? "Yes" : "No")],
    [
      "Allowed Topologies",
      ({ object }) =>
        toLines(
          object.allowedTopologies?.map(({ matchLabelExpressions = [] }) =>
            matchLabelExpressions
              .map(({ key, values }) => `${key} in (${values.join(", ")})`)
              .join(", "),
          ),
        ),
    ],
    ["Mount Options", ({ object }) => object.mountOptions],
    [
      "Parameters",
      ({ object }) =>
        toBadges(
          Object.entries(object.parameters ?? {}).map(([name, value]) => `${name}: ${value}`),
        ),
    ],
  ],
  sections: [{ title: "Persistent Volumes", orderNumber: 10, Component: Volumes }],
});
