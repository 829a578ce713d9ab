import { kebabCase } from "es-toolkit";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { NamespaceSelectBadge } from "#resources/lists/namespaces/page/namespace-select-badge.tsx";
import { KubeObjectAge } from "./kube-object-age.tsx";
import type { ListColumn } from "./list-columns.ts";

type Value = string | number | undefined;

/** A column that shows no more than values, as a row of a table of columns. */
export type ValueColumn<Item> = readonly [
  header: string,
  size: number,
  getValue: (item: Item) => Value | readonly Value[],
];

export const toListColumn = <Item,>([header, size, read]: ValueColumn<Item>): ListColumn<Item> => {
  const getValue = (item: Item) => {
    const value = read(item);

    return Array.isArray(value) ? value.filter(Boolean).join(", ") : (value as Value);
  };

  return {
    id: kebabCase(header),
    header,
    size,
    content: getValue,
    rawContent: getValue,
    sortingCallback: getValue,
  };
};

export const nameColumn: ListColumn<KubeObject> = {
  ...toListColumn<KubeObject>(["Name", 240, (object) => object.getName()]),
  minSize: 120,
};

/** A click on a namespace has the lists of the tab show that one alone. */
export const namespaceColumn: ListColumn<KubeObject> = {
  ...toListColumn<KubeObject>(["Namespace", 160, (object) => object.getNs()]),
  content: (object, tab: ClusterTab) => {
    const namespace = object.getNs();

    return namespace && <NamespaceSelectBadge namespace={namespace} {...tab} />;
  },
};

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
