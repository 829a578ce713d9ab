import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { NamespaceSelectBadge } from "#resources/lists/namespaces/page/namespace-select-badge.tsx";
import {
  KubeObjectStatusHeadingIcon,
  KubeObjectStatusIcon,
} from "#resources/object-status/page/status-icon.tsx";
import { DeleteOutlineIcon } from "#ui/components/icons/named-icons.tsx";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div } from "#ui/elements/elements.ts";
import { KubeObjectAge } from "./kube-object-age.tsx";
import type { ListColumn } from "./list-columns.ts";
import { OwnerLinks } from "./reference-links.tsx";
import { fromKindColumn, type KindColumn, toListColumn } from "./value-columns.tsx";

// What the lists of many kinds show.

export const nameColumn: ListColumn<KubeObject> = {
  ...toListColumn<KubeObject>(["Name", 150, (object) => object.getName()]),
  minSize: 120,
  enableDragging: false,
  content: (object) =>
    // Some lists have rows that stand for no object of a cluster.
    object.getDeletionStart?.() ? (
      <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }}>
        <CutText text={object.getName()} />
        <DeleteOutlineIcon
          $size="m"
          $color="textMuted"
          $flexChild="fixed"
          $tooltip="Terminating"
          aria-label="Terminating"
        />
      </Div>
    ) : (
      <CutText text={object.getName()} />
    ),
};

/** A click on a namespace has the lists of the tab show that one alone. */
export const namespaceColumn: ListColumn<KubeObject> = {
  ...toListColumn<KubeObject>(["Namespace", 140, (object) => object.getNs()]),
  content: (object, tab: ClusterTab) => {
    const namespace = object.getNs();

    return namespace && <NamespaceSelectBadge namespace={namespace} {...tab} />;
  },
};

export const ageColumn: ListColumn<KubeObject> = {
  id: "age",
  header: "Age",
  size: 80,
  content: (object) => <KubeObjectAge object={object} />,
  rawContent: (object) => object.getCreationTimestamp(),
  sortingCallback: (object) => -object.getCreationTimestamp(),
};

/**
 * The columns of a kind's list in their order. Those of the name and the namespace come first, and that of the
 * age last, unless it has a place among the others.
 */
export const getColumnsOfKind = <Item extends KubeObject>(
  isNamespaced: boolean,
  columns: readonly KindColumn<Item>[],
): readonly ListColumn<Item>[] => [
  nameColumn,
  ...(isNamespaced ? [namespaceColumn] : []),
  ...columns.map(fromKindColumn),
  ...(columns.includes(ageColumn) ? [] : [ageColumn]),
];

/** Stands beside the name, and tells what there is to warn of. */
export const warningsColumn: ListColumn<KubeObject> = {
  id: "status-icon",
  orderNumber: 15,
  header: KubeObjectStatusHeadingIcon,
  size: 36,
  minSize: 36,
  maxSize: 36,
  enableResizing: false,
  showWithColumn: "name",
  content: (object, tab: ClusterTab) => <KubeObjectStatusIcon object={object} {...tab} />,
};

export const ownersColumn: ListColumn<KubeObject> = {
  ...toListColumn<KubeObject>([
    "Controlled By",
    135,
    (object) => object.getOwnerRefs().map(({ kind }) => kind),
  ]),
  id: "owners",
  content: (object, tab: ClusterTab) => <OwnerLinks object={object} {...tab} />,
};
