/*
 * Turns the webhooks of an admission configuration into rows of its details, one block for each
 * webhook. Selectors and rules are flattened into lines of text, labels become badges, and the
 * service that is called becomes a link. The cluster and tab of the details are passed down to
 * each block, as the link needs both to open in the right place.
 */
import type {
  MutatingWebhook,
  RuleWithOperations,
  ValidatingWebhook,
} from "kubernetes-types/admissionregistration/v1.d.ts";
import type { LabelSelector } from "kubernetes-types/meta/v1.d.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { CelExpression } from "#resources/details/page/cel-expression.tsx";
import { toBadges, toLines, toLink } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { Div } from "#ui/elements/elements.ts";

/**
 * Covers both kinds of webhooks, so that one component can show either. The reinvocation policy
 * exists only on mutating ones and is therefore optional here.
 */
type Webhook = (MutatingWebhook | ValidatingWebhook) & {
  readonly reinvocationPolicy?: string;
  readonly matchConditions?: readonly { readonly name: string; readonly expression: string }[];
};

/**
 * An expression with key "env", operator "In" and values "a" and "b" gives the lines "Key: env",
 * "Operator: In" and "Values: a, b". The first heading is there even without expressions, so an
 * empty selector, which matches everything, still shows a line. Operators such as "Exists" have no
 * values and leave that line without any.
 */
const toSelector = ({ matchExpressions = [], matchLabels }: LabelSelector) => (
  <>
    {toLines([
      "Match Expressions:",
      ...matchExpressions.flatMap(({ key, operator, values = [] }) => [
        `Key: ${key}`,
        `Operator: ${operator}`,
        `Values: ${values.join(", ")}`,
      ]),
      ...(matchLabels ? ["Match Labels:"] : []),
    ])}
    {toBadges(Object.entries(matchLabels ?? {}).map(([name, value]) => `${name}=${value ?? ""}`))}
  </>
);

/**
 * Gives three to five lines for a rule, as resources and scope are left out if absent. For the
 * groups "apps" and "batch" the first is "API Groups: apps, batch". The core group is an empty
 * string and so shows as nothing between the commas. The lines of several rules follow each other
 * without a separator.
 */
const describeRule = ({
  apiGroups = [],
  apiVersions = [],
  operations = [],
  resources,
  scope,
}: RuleWithOperations & { readonly resources?: readonly string[]; readonly scope?: string }) => [
  `API Groups: ${apiGroups.join(", ")}`,
  `API Versions: ${apiVersions.join(", ")}`,
  `Operations: ${operations.join(", ")}`,
  ...(resources ? [`Resources: ${resources.join(", ")}`] : []),
  ...(scope ? [`Scope: ${scope}`] : []),
];

const WebhookRows = ({ webhook, ...tab }: ClusterTab & { readonly webhook: Webhook }) => {
  // A webhook is called through a service or a URL. With a URL this is undefined, and the row for
  // the client config gets no content.
  const { service } = webhook.clientConfig;
  // The default lets the length be checked below where a webhook has no conditions.
  const { reinvocationPolicy, namespaceSelector, objectSelector, matchConditions = [] } = webhook;

  return (
    <Div $margin={{ bottom: "xs" }}>
      <DrawerItem name="Name">
        <b>{webhook.name}</b>
      </DrawerItem>
      <DrawerItem name="Client Config">
        {service &&
          toLines([
            <>Name: {toLink("v1", "Service", service.name, tab, service.namespace)}</>,
            `Namespace: ${service.namespace}`,
          ])}
      </DrawerItem>
      <DrawerItem name="Match Policy">{webhook.matchPolicy}</DrawerItem>
      <DrawerItem name="Failure Policy">{webhook.failurePolicy}</DrawerItem>
      <DrawerItem name="Admission Review Versions">
        {webhook.admissionReviewVersions?.join(", ")}
      </DrawerItem>
      {reinvocationPolicy && (
        <DrawerItem name="Reinvocation Policy">{reinvocationPolicy}</DrawerItem>
      )}
      <DrawerItem name="Side Effects">{webhook.sideEffects}</DrawerItem>
      <DrawerItem name="Timeout Seconds">{webhook.timeoutSeconds}</DrawerItem>
      <DrawerItem name="Namespace Selector">
        {namespaceSelector && toSelector(namespaceSelector)}
      </DrawerItem>
      <DrawerItem name="Object Selector">{objectSelector && toSelector(objectSelector)}</DrawerItem>
      <DrawerItem name="Rules">{toLines(webhook.rules?.flatMap(describeRule))}</DrawerItem>
      {matchConditions.length > 0 && (
        <DrawerItem name="Match Conditions">
          {matchConditions.map(({ name, expression }) => (
            <CelExpression key={name} label={name} source={expression} />
          ))}
        </DrawerItem>
      )}
    </Div>
  );
};

/**
 * Asks only for `getWebhooks`, so objects of both configuration kinds fit.
 */
type WithWebhooks = KubeObject & { readonly getWebhooks: () => readonly Webhook[] };

/** The section that tells which requests go to whom before they are admitted. */
export const webhooksSection = {
  title: "Webhooks",
  orderNumber: 10,
  // Names serve as React keys, so they have to differ within one object.
  Component: ({ object, ...tab }: DetailsProps<WithWebhooks>) =>
    object
      .getWebhooks()
      .map((webhook) => <WebhookRows key={webhook.name} webhook={webhook} {...tab} />),
};
