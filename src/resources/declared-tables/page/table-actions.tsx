/*
 * Draws the contributed actions of a table in a row, sorted by their order numbers, and gives each
 * the parameters and the currently selected rows. Each action sits in a failure boundary of its
 * own, so one that throws is replaced by a short text while the others stay. Its failure is logged
 * and passed on to whoever listens for failed contributions.
 */
import { observer } from "mobx-react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyWithMetaInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import { getTokensOfList } from "#resources/lists/page/list-tokens.ts";
import {
  type AnyTableKind,
  type TableAction,
  type TableParams,
  tableActionInjectionToken,
} from "#ui/components/table/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";
import { tellOthersOfContributionFailure } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import { FailureBoundary } from "#ui/elements/error-boundaries/failure-boundary.tsx";

type ActionsProps = { readonly kind: AnyTableKind; readonly params: TableParams };

/** The actions that others have for the rows that the user has selected. */
export const TableActions = observer(({ kind, params }: ActionsProps) => {
  const di = useDi();
  const logError = useInject(logErrorInjectionToken);
  const actions = useInject(computedInjectManyWithMetaInjectionToken)(
    tableActionInjectionToken.for(kind as never),
  ).get();
  // `toSorted` gives a new array, so the one that the computed value holds keeps its order.
  const sorted = actions.toSorted((one, other) => byOrderNumber(one.instance, other.instance));

  return (
    <Div $flex={{ verticalAlign: "center", gap: "s" }}>
      {sorted.map(({ instance: { id, Component }, meta }) => (
        <FailureBoundary
          key={id}
          subject={Component}
          onFailure={(error, { componentStack }) => {
            // The log gets both ids, that of the action and that of its contributor, as the user
            // sees only the former.
            logError(
              `The table action "${id}" contributed by "${meta.id}" failed to render`,
              error,
              componentStack,
            );
            tellOthersOfContributionFailure(di, error, { surface: "table-action", id });
          }}
          renderFailure={() => <Span $color="textMuted">Could not show {id}</Span>}
        >
          <Action Component={Component} kind={kind} params={params} />
        </FailureBoundary>
      ))}
    </Div>
  );
});

type AnyAction = TableAction<unknown, TableParams>;

/**
 * Reads the selection here and not in `TableActions`, so a ticked row redraws the single actions
 * without sorting them and setting up their boundaries again. It also keeps the contributed
 * component inside its boundary.
 */
const Action = observer(
  ({ Component, kind, params }: ActionsProps & Pick<AnyAction, "Component">) => {
    // The table's kind is also the id of its item list, so the tokens made from it lead to that
    // list's selection.
    const { selectedItemsInjectionToken } = getTokensOfList<unknown, TableParams>(kind).consumables;
    const selectedRows = useInject(selectedItemsInjectionToken, params).get();

    return <Component params={params} selectedRows={selectedRows} />;
  },
);
