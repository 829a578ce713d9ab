/*
 * Declares the details of a persistent volume. Most rows read one field of the spec; the Source
 * row is found by exclusion, since each type of volume keeps its settings under a field of its own
 * name.
 */
import { persistentVolumeKindBunch } from "#kube/kinds/persistent-volume/persistent-volume.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";

/**
 * Fields of the spec that don't describe the source. Whatever is missing here is taken for a
 * source and spread into lines, so a new general field has to be added. A spec with hostPath {
 * path: "/data", type: "" } gives the lines "hostPath" and "path: /data": empty strings are
 * dropped, and nested objects are written as JSON.
 */
const common = new Set([
  "accessModes",
  "capacity",
  "claimRef",
  "mountOptions",
  "nodeAffinity",
  "persistentVolumeReclaimPolicy",
  "storageClassName",
  "volumeAttributesClassName",
  "volumeMode",
]);

/** Where the data really lies: the one field besides those that all volumes have. */
const getSource = (spec: object) =>
  Object.entries(spec)
    .filter(([name]) => !common.has(name))
    .flatMap(([name, source]) => [
      name,
      ...Object.entries(source as object)
        .filter(([, value]) => value !== "")
        .map(
          ([field, value]) =>
            `${field}: ${typeof value === "object" ? JSON.stringify(value) : value}`,
        ),
    ]);

export const persistentVolumeDetailsInjectable = getKindDetails(persistentVolumeKindBunch, {
  firstRows: [
    ["Status", ({ object }) => <StatusText status={object.getStatus()} />],
    ["Capacity", ({ object }) => object.getCapacity()],
  ],
  rows: [
    [
      "Claim",
      ({ object, ...tab }) => {
        // A volume that is not claimed yet has no claim, and both names are then undefined.
        const { name, namespace } = object.getClaim() ?? {};

        // Without a name nothing is shown, not even the slash. The claim's link needs the
        // namespace as well, because claims are namespaced while the volume itself is not.
        return (
          name && (
            <>
              {toLink("v1", "Namespace", namespace, tab)} /{" "}
              {toLink("v1", "PersistentVolumeClaim", name, tab, namespace)}
            </>
          )
        );
      },
    ],
    [
      "Storage Class",
      ({ object, ...tab }) =>
        toLink("storage.k8s.io/v1", "StorageClass", object.getStorageClassName(), tab),
    ],
    ["Access Modes", ({ object }) => object.spec.accessModes],
    ["Reclaim Policy", ({ object }) => object.spec.persistentVolumeReclaimPolicy],
    ["Volume Mode", ({ object }) => object.spec.volumeMode],
    ["Mount Options", ({ object }) => object.spec.mountOptions],
    [
      "Node Affinity",
      ({ object }) =>
        toLines(
          object.spec.nodeAffinity?.required?.nodeSelectorTerms.map(({ matchExpressions = [] }) =>
            formatSelector({ matchExpressions }),
          ),
        ),
    ],
    ["Source", ({ object }) => toLines(getSource(object.spec))],
    ["Message", ({ object }) => object.status?.message],
  ],
});
