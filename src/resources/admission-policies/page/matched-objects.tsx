/*
 * Shows which objects a policy or binding applies to, as drawer rows for the rules, the
 * exclusions, the selectors and the match policy. describeRule turns a rule into one line of text,
 * and formatSelector does so for a selector. A row appears only if its part is set.
 */
import { isEmptyObject } from "es-toolkit";
import type {
  MatchResources,
  NamedRuleWithOperations,
} from "kubernetes-types/admissionregistration/v1.d.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { toLines } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";

/**
 * describeRule pairs each API group with each version: apps and batch with v1 and v1beta1 give
 * four entries. The core group has an empty name in Kubernetes, so only its version is left.
 */
type ResourceRule = NamedRuleWithOperations & { readonly resources?: readonly string[] };

/** "CREATE, UPDATE of deployments in apps/v1" */
const describeRule = ({
  operations = [],
  resources = [],
  resourceNames = [],
  apiGroups = [],
  apiVersions = [],
}: ResourceRule) =>
  [
    operations.join(", "),
    "of",
    resources.join(", "),
    ...(resourceNames.length > 0 ? [`named ${resourceNames.join(", ")}`] : []),
    "in",
    apiGroups
      .flatMap((group) => apiVersions.map((version) => [group, version].filter(Boolean).join("/")))
      .join(", "),
  ].join(" ");

/** Which objects a policy looks at. */
export const MatchedObjects = ({ resources }: { readonly resources: MatchResources }) => {
  const { resourceRules, excludeResourceRules, namespaceSelector, objectSelector, matchPolicy } =
    resources;

  // An empty selector matches everything in Kubernetes, so it restricts nothing and gets no row.
  return (
    <>
      {resourceRules && (
        <DrawerItem name="Resources">{toLines(resourceRules.map(describeRule))}</DrawerItem>
      )}
      {excludeResourceRules && (
        <DrawerItem name="Excluded">{toLines(excludeResourceRules.map(describeRule))}</DrawerItem>
      )}
      {namespaceSelector && !isEmptyObject(namespaceSelector) && (
        <DrawerItem name="Namespaces">{formatSelector(namespaceSelector)}</DrawerItem>
      )}
      {objectSelector && !isEmptyObject(objectSelector) && (
        <DrawerItem name="Objects">{formatSelector(objectSelector)}</DrawerItem>
      )}
      {matchPolicy && <DrawerItem name="Match Policy">{matchPolicy}</DrawerItem>}
    </>
  );
};
