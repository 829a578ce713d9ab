/*
 * Wraps the general builders of lists and details so that the Flux kinds look alike. A list starts
 * with the state and ends with the ready message, with the columns of the kind in between; details
 * begin with state, message and conditions. Both derive the state through `getFluxState` and
 * capitalise it, so "failing" reads "Failing" in either place. An `id` is passed on only when
 * given, so that no undefined key reaches `getKindView`.
 */
import { upperFirst } from "es-toolkit";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLink } from "#resources/details/page/values.tsx";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn, StatusText } from "#resources/lists/page/status-text.tsx";
import type { KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { getFluxState } from "./flux-state.ts";
import { getSourceReference } from "./references.ts";

/** The list of a kind, with how far Flux has come and what it says of that. */
export const getFluxView = <Item extends FluxObject>(
  declared: DeclaredKind<Item>,
  columns: readonly KindColumn<Item>[],
  id?: string,
) =>
  getKindView(declared, {
    ...(id !== undefined && { id }),
    layout: { resizableColumnId: "message" },
    columns: [
      getStatusColumn((object: Item) => upperFirst(getFluxState(object)), { size: 110 }),
      ...columns,
      ["Message", 200, (object) => object.getReadyMessage()],
    ],
  });

/**
 * Usable for any kind that `getSourceReference` accepts, as that function alone decides where the
 * link goes.
 */
export const sourceColumn = getReferenceColumn("Source", 120, getSourceReference);

type Options<Item extends FluxObject> = NonNullable<Parameters<typeof getKindDetails<Item>>[1]>;

/** The details of a kind of Flux. They begin with how far it has come, and what it says of that. */
export const getFluxDetails = <Item extends FluxObject>(
  declared: Pick<DeclaredKind<Item>, "kindClass">,
  options: Pick<Options<Item>, "rows" | "sections">,
) =>
  getKindDetails(declared, {
    firstRows: [
      ["Status", ({ object }) => <StatusText status={upperFirst(getFluxState(object))} />],
      ["Message", ({ object }) => object.getReadyMessage()],
      ["Conditions", ({ object }) => toConditions(object.getConditions())],
    ],
    ...options,
  });

type WithSecret = FluxObject & { readonly getSecretRefName: () => string | undefined };

/**
 * A constant pair, so it can be placed among the rows of any kind that has the getter.
 */
export const secretRow = [
  "Secret",
  ({ object, ...tab }: DetailsProps<WithSecret>) =>
    toLink("v1", "Secret", object.getSecretRefName(), tab, object.getNs()),
] as const;
