/*
 * Declares the details of a namespace: its status first, then its conditions, then the sections
 * with its quotas and limit ranges. A namespace without a status passes undefined as conditions.
 */
import { Namespace } from "#kube/kinds/namespace/namespace.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { limitsSections } from "./limits-of-namespace.tsx";

export const namespaceDetailsInjectable = getKindDetails(Namespace, {
  firstRows: [["Status", ({ object }) => <StatusText status={object.getStatus()} />]],
  rows: [["Conditions", ({ object }) => toConditions(object.status?.conditions)]],
  sections: limitsSections,
});
