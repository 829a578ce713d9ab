import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { ItemListLayoutV2 } from "./item-list-layout.tsx";
import type { ItemListLayoutProps } from "./list-table.tsx";

type Props<Item> = Pick<
  ItemListLayoutProps<Item, ClusterTab>,
  "tableId" | "param" | "addRemoveButtons" | "isSelectable" | "resizableColumnId" | "tableProps"
>;

/** Draws a list of Kubernetes objects. */
export const KubeObjectListLayoutV2 = <Item extends KubeObject>({
  isSelectable = true,
  ...props
}: Props<Item>) => <ItemListLayoutV2 {...props} isSelectable={isSelectable} />;
