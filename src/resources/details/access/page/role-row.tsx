/*
 * Builds the row that leads from a binding to the role in its `roleRef`.
 */
import type { Binding } from "#kube/kinds/binding/binding.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toReference } from "#resources/details/page/values.tsx";

/** The role that a binding gives. */
export const roleRow = [
  "Role",
  ({ object, ...tab }: DetailsProps<Binding>) => {
    const { apiGroup, kind, name } = object.roleRef;
    // A `Role` is looked up in the binding's own namespace; other kinds, such as `ClusterRole`,
    // get none.
    const namespace = kind === "Role" ? object.getNs() : undefined;

    return toReference({ apiVersion: `${apiGroup}/v1`, kind, name, namespace }, tab);
  },
] as const;
