import { kebabCase } from "es-toolkit";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { Span } from "#ui/elements/elements.ts";
import type { ListColumn } from "./list-columns.ts";

type Reference = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly name: string;
  readonly namespace?: string | undefined;
};

/** Links are many in a list, so they look like one only to who is about to click. */
export const listLinkLook = {
  $color: { normal: "textDefault", hover: "link" },
  $font: { noWrap: true },
  $className: "ListLink",
} as const;

/** Leads to what controls an object. */
export const OwnerLinks = ({ object, ...tab }: ClusterTab & { readonly object: KubeObject }) =>
  object.getOwnerRefs().map(({ uid, apiVersion, kind, name, namespace }, index) => (
    <Span key={uid}>
      {index > 0 && ", "}
      <LocalRefLinkButton
        {...listLinkLook}
        $tooltip={name}
        {...{ apiVersion, kind, name, namespace }}
        {...tab}
      >
        {kind}
      </LocalRefLinkButton>
    </Span>
  ));

/** Names another object, and leads to it. One of another namespace is named with that. */
export const getReferenceColumn = <Item extends KubeObject>(
  header: string,
  size: number,
  getReference: (item: Item) => Reference | undefined,
): ListColumn<Item> => {
  const getName = (item: Item) => {
    const { name, namespace } = getReference(item) ?? {};

    return namespace && namespace !== item.getNs() ? `${namespace}/${name}` : name;
  };

  return {
    id: kebabCase(header),
    header,
    size,
    content: (item, tab: ClusterTab) => {
      const reference = getReference(item);

      return (
        reference && (
          <LocalRefLinkButton {...listLinkLook} {...reference} {...tab}>
            {getName(item)}
          </LocalRefLinkButton>
        )
      );
    },
    rawContent: getName,
    sortingCallback: getName,
  };
};
