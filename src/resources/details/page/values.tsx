import type { ReactNode } from "react";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { ObjectReference } from "#kube/stores/api-manager.ts";
import { type Condition, ConditionBadge } from "#ui/components/drawer/condition-badge.tsx";
import { Badge } from "#ui/components/indicators/badge.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";
import { Div } from "#ui/elements/elements.ts";
import { LocalRefLinkButton } from "./links.tsx";

// What rows of details show. Each gives nothing where there is nothing to show, so that the row is left out.

export const toBadges = (labels: readonly string[] = []): ReactNode =>
  labels.length > 0 && (
    <Div $flex={{ wrap: true, gap: "xs" }}>
      <InParts items={labels}>{(label) => <Badge key={label} label={label} />}</InParts>
    </Div>
  );

export const toLines = (lines: readonly ReactNode[] = []): ReactNode =>
  lines.length > 0 && (
    <InParts items={lines}>{(line, index) => <div key={String(index)}>{line}</div>}</InParts>
  );

/** Types of conditions that should not hold. */
const troubles = /Pressure$|Limited$|Remaining$|Fail|Unavailable|Disruption|Dangling/;

type WithReason = Condition & { readonly reason?: string | undefined };

const isAsItShouldBe = ({ type, status, reason }: WithReason) =>
  status === (troubles.test(type) ? "False" : "True") || reason === "PodCompleted";

/** All conditions, and in words what is wrong by those that are not as they should be. */
export const toConditions = (conditions: readonly WithReason[] = []): ReactNode =>
  conditions.length > 0 && (
    <Div $flex={{ direction: "vertical", gap: "xs" }}>
      <Div $flex={{ wrap: true, gap: "xs" }}>
        {conditions.map((condition) => (
          <ConditionBadge key={condition.type} condition={condition} />
        ))}
      </Div>
      {conditions
        .filter((condition) => condition.message && !isAsItShouldBe(condition))
        .map(({ type, message }) => (
          <div key={type}>
            {type}: {message}
          </div>
        ))}
    </Div>
  );

/** `toLink("v1", "Node", pod.getNodeName(), tab)` */
export const toLink = (
  apiVersion: string,
  kind: string,
  name: string | undefined,
  { clusterId, tabId }: ClusterTab,
  namespace?: string,
): ReactNode =>
  name && <LocalRefLinkButton {...{ apiVersion, kind, name, namespace, clusterId, tabId }} />;

/** "Deployment web", whose name leads there. */
export const toReference = (
  { apiVersion = "v1", kind = "", name, namespace }: Partial<ObjectReference>,
  tab: ClusterTab,
): ReactNode =>
  name && (
    <>
      {kind} {toLink(apiVersion, kind, name, tab, namespace)}
    </>
  );

/** "5m ago" */
export const toAge = (timestamp: string | undefined): ReactNode =>
  timestamp && (
    <>
      <ReactiveDuration timestamp={timestamp} /> ago
    </>
  );
