import { Namespace } from "#kube/kinds/namespace/namespace.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { LimitRangesOfNamespace, QuotasOfNamespace } from "./limits-of-namespace.tsx";

export const namespaceDetailsInjectable = getKindDetails(Namespace, {
  firstRows: [["Status", ({ object }) => <StatusText status={object.getStatus()} />]],
  rows: [
    ["Resource Quotas", (props) => <QuotasOfNamespace {...props} />],
    ["Limit Ranges", (props) => <LimitRangesOfNamespace {...props} />],
  ],
});
