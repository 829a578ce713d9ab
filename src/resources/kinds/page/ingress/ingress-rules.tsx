/*
 * Renders the rules of an ingress as one part per rule: the host as a subtitle, then a table of
 * that rule's routes. The rules and their routes both come from methods of the ingress object, and
 * one set of columns serves the tables of all rules. Links to services open with the cluster and
 * tab that the details were given.
 */
import { useMemo } from "react";
import type { Ingress, IngressRoute } from "#kube/kinds/ingress/ingress.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";

/** Which paths of which hosts lead to which services. */
export const IngressRules = ({ object, clusterId, tabId }: DetailsProps<Ingress>) => {
  // A backend names its service without a namespace, as it must live in that of the ingress, so
  // links take this one.
  const namespace = object.getNs();
  // Memoized so that the column array keeps its identity between renders and changes only with a
  // value its links use.
  const columns = useMemo(
    (): readonly DetailItemColumn<IngressRoute>[] => [
      { id: "path", header: "Path", size: 140, renderValue: ({ pathname }) => pathname },
      {
        id: "link",
        header: "Link",
        renderValue: ({ url, displayAsLink }) =>
          displayAsLink ? <BrowserLink to={url}>{url}</BrowserLink> : url,
      },
      {
        id: "backends",
        header: "Backends",
        size: 180,
        // A route without a serviceName has nothing to link to, so its service text stands alone.
        renderValue: ({ service, serviceName }) =>
          serviceName ? (
            <LocalRefLinkButton
              apiVersion="v1"
              kind="Service"
              name={serviceName}
              {...{ namespace, clusterId, tabId }}
            >
              {service}
            </LocalRefLinkButton>
          ) : (
            service
          ),
      },
    ],
    [namespace, clusterId, tabId],
  );

  // Rules carry no id, hence the index as key. A rule without a host gets no subtitle, and one
  // without http gets no table.
  return (
    <InParts items={object.getRules()}>
      {(rule, index) => (
        <div key={String(index)}>
          {rule.host && <DrawerSubTitle>Host: {rule.host}</DrawerSubTitle>}
          {rule.http && (
            <DetailItemTable
              items={object.getRoutesOfRule(rule)}
              columns={columns}
              getRowId={({ url, service }) => `${url} ${service}`}
              primaryColumnId="link"
            />
          )}
        </div>
      )}
    </InParts>
  );
};
