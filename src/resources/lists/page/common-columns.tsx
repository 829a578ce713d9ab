import type { KubeObject } from "#kube/api/kube-object.ts";
import { KubeObjectAge } from "./kube-object-age.tsx";
import type { ListColumn } from "./list-columns.ts";

/** What a column shows and sorts by that is no more than a value. */
export const getValueColumn = <Item,>({
  getValue,
  ...column
}: Omit<ListColumn<Item>, "content"> & {
  readonly getValue: (item: Item) => string | number | undefined;
}): ListColumn<Item> => ({
  content: getValue,
  rawContent: getValue,
  sortingCallback: getValue,
  ...column,
});

export const nameColumn: ListColumn<KubeObject> = getValueColumn({
  id: "name",
  orderNumber: 10,
  header: "Name",
  minSize: 120,
  getValue: (object) => object.getName(),
});

export const namespaceColumn: ListColumn<KubeObject> = getValueColumn({
  id: "namespace",
  orderNumber: 20,
  header: "Namespace",
  size: 140,
  getValue: (object) => object.getNs(),
});

/** The youngest come first, as users look for what has changed. */
export const ageColumn: ListColumn<KubeObject> = {
  id: "age",
  orderNumber: 1_000,
  header: "Age",
  size: 80,
  content: (object) => <KubeObjectAge object={object} />,
  rawContent: (object) => object.getCreationTimestamp(),
  sortingCallback: (object) => -object.getCreationTimestamp(),
};
