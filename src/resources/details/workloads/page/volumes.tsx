import type { Volume } from "kubernetes-types/core/v1.d.ts";
import type { Pod } from "#kube/kinds/pod/pod.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toLink } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { Span } from "#ui/elements/elements.ts";

/** The field that names another object, by the types of volumes that have one. */
const references: Readonly<Record<string, readonly [field: string, kind: string]>> = {
  configMap: ["name", "ConfigMap"],
  secret: ["secretName", "Secret"],
  persistentVolumeClaim: ["claimName", "PersistentVolumeClaim"],
};

/** Of what a volume is put together from, the kinds say enough. */
const format = (value: unknown): unknown => {
  if (Array.isArray(value)) {
    return value.map((part) => (typeof part === "object" ? Object.keys(part)[0] : part)).join(", ");
  }

  return typeof value === "object" ? JSON.stringify(value) : value;
};

const VolumeSource = ({
  volume: { name: _name, ...sources },
  namespace,
  ...tab
}: ClusterTab & { readonly volume: Volume; readonly namespace: string | undefined }) =>
  Object.entries(sources).map(([type, source]) => {
    const [referenceField = "", kind = ""] = references[type] ?? [];
    const { [referenceField]: referred, ...others } = source as Readonly<Record<string, unknown>>;

    return (
      <div key={type}>
        {type} {toLink("v1", kind, referred as string | undefined, tab, namespace)}{" "}
        <Span $color="textMuted">
          {Object.entries(others)
            .map(([field, value]) => `${field}: ${format(value)}`)
            .join(", ")}
        </Span>
      </div>
    );
  });

/** What a pod can mount. */
export const volumesSection = {
  title: "Volumes",
  orderNumber: 30,
  isVisible: (pod: Pod) => pod.getVolumes().length > 0,
  Component: ({ object, ...tab }: DetailsProps<Pod>) =>
    object.getVolumes().map((volume) => (
      <DrawerItem key={volume.name} name={volume.name}>
        <VolumeSource volume={volume} namespace={object.getNs()} {...tab} />
      </DrawerItem>
    )),
};
