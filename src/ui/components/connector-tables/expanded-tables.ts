/*
 * Keeps which connector tables are unfolded in one observable set of table kinds, and offers two
 * actions on it to code that doesn't know the components. Both only change the set; the listeners
 * that a connector tells of a user's click are not called from here.
 */
import { observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";

/** Folds the tables of all connectors. */
export const collapseAllIntegrationItemsInjectionToken = getServiceInjectionToken<() => void>(
  "collapse-all-integration-items",
);

/** Unfolds the table of one connector: `di.inject(token, azureAccountsTableId)()` */
export const expandIntegrationItemInjectionToken = getInjectionToken2<
  (tableId: AnyTableKind) => () => void
>({ id: "expand-integration-item", cardinality: "one" })();

/**
 * A kind that is in the set is unfolded. It starts empty, so tables are folded at first.
 */
export const expandedConnectorTablesInjectable = make("expanded-connector-tables", () =>
  observable.set<AnyTableKind>(),
);

export const collapseAllIntegrationItemsInjectable = provide(
  collapseAllIntegrationItemsInjectionToken,
  (di) => {
    const expanded = di.inject(expandedConnectorTablesInjectable);

    return () => runInAction(() => expanded.clear());
  },
);

/**
 * Adds rather than toggles, so expanding a table that is already unfolded changes nothing.
 */
export const expandIntegrationItemInjectable = provide(
  expandIntegrationItemInjectionToken,
  (di, tableId: AnyTableKind) => {
    const expanded = di.inject(expandedConnectorTablesInjectable);

    return () => runInAction(() => expanded.add(tableId));
  },
);
