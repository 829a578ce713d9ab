/*
 * Warns in a list's toolbar when loading has failed. The component takes the load errors of the
 * list or else those of its cluster, shows nothing when there are none, and otherwise a short
 * label with the full texts in a tooltip.
 */
import { observer } from "mobx-react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { subscriptionErrorsInjectionToken } from "#kube/stores/contracts.ts";
import {
  getTokensOfList,
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import { areAboutRights } from "#resources/lists/page/load-failure.tsx";
import { WarningIcon } from "#ui/components/icons/named-icons.tsx";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";

const ErrorTexts = ({ errors }: { readonly errors: readonly string[] }) =>
  errors.map((error) => <Div key={error}>{error}</Div>);

const SubscriptionErrors = observer(({ tableId, param }: ListPartProps) => {
  const { clusterId }: ClusterTab = param;
  // Injected on every render, even when the list has errors of its own, since hooks must not be
  // called conditionally.
  const ofCluster = useInject(subscriptionErrorsInjectionToken, clusterId);
  const { loadErrorsInjectionToken } = getTokensOfList<object, ClusterTab>(tableId).consumables;
  // Only a missing value falls back to the errors of the cluster. An empty array from the list
  // counts as an answer and keeps the warning away.
  const errors = useInject(loadErrorsInjectionToken, param).get() ?? ofCluster.get();

  // Errors about rights mean that something is absent from the list, others that what it shows may
  // have changed since; the label differs accordingly.
  return errors.length === 0 ? null : (
    <Div
      role="status"
      $flex={{ verticalAlign: "center", gap: "xxs" }}
      $flexChild="fixed"
      $color="warning"
      $font={{ noWrap: true }}
      $tooltip={getTooltipProps({ Content: ErrorTexts, contentProps: { errors } })}
    >
      <WarningIcon $size="m" />
      {areAboutRights(errors) ? "Incomplete" : "May be out of date"}
    </Div>
  );
});

/** Tells above a list that some of it could not be loaded, and so may be old. */
export const getSubscriptionErrorsToolbarItemBunch = ({
  tableId,
}: {
  readonly tableId: AnyTableKind;
}) =>
  getInjectableBunch({
    toolbarItem: getInjectable({
      id: `subscription-errors-toolbar-item-for(${tableId})`,
      injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
      instantiate: () => ({ orderNumber: 40, Component: SubscriptionErrors }),
    }),
  });
