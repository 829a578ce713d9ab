import { observer } from "mobx-react";
import type { ComponentType, ReactNode } from "react";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { toResourcePath } from "#kube/api/paths.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";

/** A row of the properties. */
export type DetailsRow = {
  readonly id: string;
  readonly orderNumber: number;
  readonly Component: ComponentType<DetailsProps>;
};

export type DetailsSection<SomeObject extends KubeObject = KubeObject> = {
  readonly title: string;
  /** The properties stand at 0, the events at 40. */
  readonly orderNumber?: number | undefined;
  readonly Component: ComponentType<DetailsProps<SomeObject>>;
  readonly isVisible?: ((object: SomeObject) => boolean) | undefined;
};

export type KindDetails = {
  readonly rows: readonly DetailsRow[];
  readonly sections: readonly DetailsSection[];
};

/** The details of a kind, for the path of its page: "/api/pods" */
export const kindDetailsInjectionToken = getInjectionToken<KindDetails>({ id: "kind-details" });

/** Read while its row is drawn, so that it may use hooks. A row without a value is left out. */
type GetValue<SomeObject extends KubeObject> = (
  props: DetailsProps<SomeObject>,
) => ReactNode | readonly string[];

type Row<SomeObject extends KubeObject> = readonly [name: string, getValue: GetValue<SomeObject>];

/** Those that all objects have stand between 10 and 69. */
const orderNumbers = { first: 0, rest: 70 } as const;

/** `toRow(["Holder", ({ object }) => object.getHolder()], 70)` */
export const toRow = <SomeObject extends KubeObject>(
  [name, getValue]: Row<SomeObject>,
  orderNumber: number,
): DetailsRow => ({
  id: name,
  orderNumber,
  Component: observer((props: DetailsProps) => {
    const value = getValue(props as DetailsProps<SomeObject>);
    const isText = Array.isArray(value) && value.every((part) => typeof part === "string");
    const content = isText ? value.join(", ") : (value as ReactNode);
    const isEmpty = [undefined, null, false, ""].includes(content as never);

    return isEmpty ? null : <DrawerItem name={name}>{content}</DrawerItem>;
  }),
});

/**
 * Declares what the details of a built-in kind show besides what all objects have:
 *
 *     export const leaseDetailsInjectable = getKindDetails(leaseKindBunch, {
 *       rows: [["Holder", ({ object }) => object.getHolder()]],
 *     });
 */
export const getKindDetails = <SomeObject extends KubeObject>(
  { kindClass }: Pick<DeclaredKind<SomeObject>, "kindClass">,
  {
    firstRows = [],
    rows = [],
    sections = [],
  }: {
    /** What the user looks for before anything else. */
    readonly firstRows?: readonly Row<SomeObject>[];
    readonly rows?: readonly Row<SomeObject>[];
    readonly sections?: readonly DetailsSection<SomeObject>[];
  },
) => {
  const details = {
    rows: [
      ...firstRows.map((row) => toRow(row, orderNumbers.first)),
      ...rows.map((row) => toRow(row, orderNumbers.rest)),
    ],
    sections: sections as readonly DetailsSection<never>[] as readonly DetailsSection[],
  };

  return getInjectable({
    id: `details-of-${kindClass.kind}`,
    injectionToken: kindDetailsInjectionToken.for(toResourcePath(kindClass.apiBase)),
    instantiate: () => details,
  });
};
