/*
 * Draws a connector in two parts that can stand apart on a page: a count that folds and unfolds,
 * and the table itself. They share no props but the connector and the place; what joins them is
 * the injected set of expanded kinds, which both observe. A click on the count changes that set,
 * and the table's details follow.
 */
import { observer } from "mobx-react";
import { type ReactNode, Suspense, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  IntegrationItemTableDetails,
  IntegrationItemTableStatus,
} from "#ui/components/layout/integration-item-layout.tsx";
import { Table } from "#ui/components/table/table.tsx";
import { getInitialTableState, useOnStateChangeFor } from "#ui/components/table/table-state.ts";
import { expandedConnectorTablesInjectable } from "./expanded-tables.ts";
import type { ConnectorParam, IntegrationConnectorBunch } from "./integration-connector-bunch.ts";

type Props<Row> = {
  readonly connector: IntegrationConnectorBunch<Row>;
  readonly param: ConnectorParam;
};

/**
 * `observer` gives back a component that has lost the type parameter. The casts to this type
 * restore it, so that the row type of `connector` is still inferred at each use.
 */
type ConnectorComponent = <Row>(props: Props<Row>) => ReactNode;

/** How many are connected, which shows and hides their table. */
export const ConnectorTableStatus = observer(<Row,>({ connector, param }: Props<Row>) => {
  const { statusTextInjectionToken, toggleIntegrationItemInjectionToken } = connector.consumables;

  // Looked up by kind alone, without the place: a connector shown in two places is folded or
  // unfolded in both.
  return (
    <IntegrationItemTableStatus
      isExpanded={useInject(expandedConnectorTablesInjectable).has(connector.kind)}
      onToggle={useInject(toggleIntegrationItemInjectionToken, param)}
    >
      {useInject(statusTextInjectionToken, param).get()}
    </IntegrationItemTableStatus>
  );
}) as ConnectorComponent;

export const ConnectorTable = observer(<Row,>({ connector, param }: Props<Row>) => (
  <IntegrationItemTableDetails
    isExpanded={useInject(expandedConnectorTablesInjectable).has(connector.kind)}
  >
    <Suspense>
      <ConnectedItems connector={connector} param={param} />
    </Suspense>
  </IntegrationItemTableDetails>
)) as ConnectorComponent;

/**
 * A component of its own, so that waiting for the items, which come as a promise, is caught by the
 * `Suspense` above it and leaves the details around it standing.
 */
const ConnectedItems = observer(<Row,>({ connector, param }: Props<Row>) => {
  const { kind, consumables, getRowId } = connector;
  // Belongs to this mounted table: another place that shows the same connector has its own.
  const [state, setState] = useState(getInitialTableState);

  return (
    <Table
      fitsRows
      id={kind}
      param={param}
      getRowId={getRowId}
      data={useInject(consumables.itemsInjectionToken, param).get()}
      columns={useInject(consumables.columnsInjectionToken, param).get()}
      resizableColumnId={useInject(consumables.resizableColumnIdInjectionToken, param).get()}
      state={state}
      onStateChange={useOnStateChangeFor(state, setState)}
    />
  );
}) as ConnectorComponent;
