/*
 * Draws the table of a kind for given parameters, or says why it can't. The kind is looked up
 * among the declarations and the tables registered for drawing; then the hooks below turn the
 * declaration into props of the item list layout. Rows take a detour: `useRows` attaches them to
 * the holder for this kind and these parameters, and the list registered for the kind reads them
 * from there. Activation and row menu go to the layout directly.
 */
import { observer } from "mobx-react";
import { type ReactNode, useEffect, useMemo } from "react";
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { useSubscribable } from "#core/subscribables/page/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  dropDownMenu,
  dropDownMenuItemInjectionToken,
} from "#ui/components/drop-down-menu/contracts.ts";
import {
  type AnyTableKind,
  getTableRowMenuKind,
  Table,
  type TableKind,
  type TableParams,
} from "#ui/components/table/contracts.ts";
import { Div } from "#ui/elements/elements.ts";
import { declaredTableRowsInjectable, getDeclaredTableInstanceId } from "./declared-rows.ts";
import {
  type Declaration,
  declarationsByKindInjectable,
  describeDeclarers,
  shownTablesInjectable,
} from "./shown-tables.ts";
import { TableActions } from "./table-actions.tsx";

type Props = {
  readonly kind: AnyTableKind;
  readonly params: TableParams;
  readonly fitsRows?: boolean | undefined;
};

export const DeclaredTable = getInjectableComponent2({
  id: "declared-table",
  injectionToken: Table,
  Component: observer((props: Props) => {
    const { kind } = props;
    const declarations = useInject(declarationsByKindInjectable).get().get(kind) ?? [];
    const shown = useInject(shownTablesInjectable).get(kind);

    // Comes before the look at `shown`, because a kind that is declared twice is missing from the
    // shown tables as well and would be reported as not declared at all.
    if (declarations.length > 1) {
      return (
        <Problem>
          {`The table "${kind}" is declared more than once, by ${describeDeclarers(declarations)}, so it cannot be shown.`}
        </Problem>
      );
    }

    // The key holds the parameters, so other ones mount a new `ShownTable`. That one keeps the
    // parameters of its first rendering and would go on showing the old rows without it.
    return shown ? (
      <ShownTable
        key={getDeclaredTableInstanceId(kind, props.params)}
        {...props}
        declaration={shown.declaration}
      />
    ) : (
      <Problem>{`No table is declared for "${kind}".`}</Problem>
    );
  }),
});

const Problem = ({ children }: { readonly children: ReactNode }) => (
  <Div $padding="m">{children}</Div>
);

const ShownTable = observer(
  ({
    kind: anyKind,
    params: givenParams,
    fitsRows,
    declaration,
  }: Props & { readonly declaration: Declaration }) => {
    const kind = anyKind as TableKind<unknown, TableParams>;
    // It is drawn anew for other parameters, and callers write the same ones anew at every rendering.
    const params = useMemo(() => givenParams, []);
    const row = useRowMenu(kind, params);
    useRows(declaration, params);

    // Unless the table is to fit its rows, it fills the height it is given and doesn't get lower
    // than 20rem.
    return (
      <Div
        $flex={{ direction: "vertical" }}
        {...(!fitsRows && {
          $flexChild: "shrinkable",
          $height: "full",
          style: { minHeight: "20rem" },
        })}
      >
        <ItemListLayoutV2
          tableId={kind as TableKind<unknown>}
          param={params}
          isSelectable={declaration.selectable === true}
          addRemoveButtons={{ onAdd: undefined, onRemove: undefined }}
          cornerContent={<TableActions kind={kind} params={params} />}
          tableProps={{ fitsRows, configurable: declaration.configurable !== false }}
          {...useRowActivation(declaration, params)}
          {...row}
        />
      </Div>
    );
  },
);

/** Keeps the rows live for as long as the table is drawn. */
const useRows = (declaration: Declaration, params: TableParams) => {
  const logError = useInject(logErrorInjectionToken);
  const rows = useInject(
    declaredTableRowsInjectable,
    getDeclaredTableInstanceId(declaration.kind, params),
  );
  // Made once for a declaration and its parameters. A new subscribable at every rendering would
  // give `useSubscribable` another source each time.
  const subscribable = useMemo(() => declaration.data(...(params as never)), [declaration, params]);
  const { value } = useSubscribable(subscribable);

  // Attaches what the promise brings and takes it away again on cleanup. When `value` changes, the
  // old rows are detached first; until the new promise settles, the holder falls back to what
  // another drawer of the same table has attached, or to nothing.
  useEffect(() => {
    // The promise can't be cancelled and may settle after cleanup. Rows attached then would stay
    // in the holder, as no cleanup is left to detach them.
    let isCurrent = true;
    // Does nothing until something is attached, as cleanup may come before the promise settles.
    let detach: () => unknown = noop;

    value.then(
      (live) => {
        if (isCurrent) {
          detach = rows.attach(live);
        }
      },
      (error: unknown) => {
        if (isCurrent) {
          logError(
            `The table "${declaration.kind}" of ${describeDeclarers([declaration])} failed to load its rows`,
            error,
          );
          // Puts a mark in the place of rows, by which the list stops waiting and shows the
          // failure. It is detached like rows are, so a later success isn't hidden by it.
          detach = rows.fail();
        }
      },
    );

    return () => {
      isCurrent = false;
      detach();
    };
  }, [value, rows, declaration, logError]);
};

const useRowActivation = (declaration: Declaration, params: TableParams) => {
  const logError = useInject(logErrorInjectionToken);
  // The handler is made once per declaration and parameters, not for each row. It is undefined if
  // the declaration has no activation.
  const activate = useMemo(
    () => declaration.onRowActivation?.(...(params as never)),
    [declaration, params],
  );

  // Without a handler this is undefined, and spreading that adds no `onDetails` to the layout.
  return (
    activate && {
      onDetails: async (row: unknown) => {
        // Awaiting inside the `try` catches a handler that throws at once as well as one whose
        // promise rejects. Either ends in the log, with the table and its declaring feature named.
        try {
          await activate(row);
        } catch (error) {
          logError(
            `Activating a row of the table "${declaration.kind}" of ${describeDeclarers([declaration])} failed`,
            error,
          );
        }
      },
    }
  );
};

/** A button at the end of each row and a right click open its menu, once that has rows. */
const useRowMenu = (kind: TableKind<unknown, TableParams>, params: TableParams) => {
  const menuKind = getTableRowMenuKind(kind);
  // Read while `ShownTable` renders, which is an observer, so the button and the right click
  // appear or go as items are contributed or withdrawn.
  const hasItems =
    useInject(computedInjectManyInjectionToken)(dropDownMenuItemInjectionToken.for(menuKind)).get()
      .length > 0;

  // Gives `false` without items, which adds nothing when spread. Otherwise both callbacks keep
  // their identity until one of the dependencies changes.
  return useMemo(
    () =>
      hasItems && {
        // Both ways to open the menu pass the same data, so an item gets its row and the
        // parameters of the table however it was opened.
        rowDropDownMenu: (row: unknown) =>
          dropDownMenu(menuKind, { openOn: "right-click", data: { row, params } }),
        renderItemMenu: (row: unknown) => (
          <MoreButton
            $dropDownMenu={dropDownMenu(menuKind, {
              position: "bottom span-left",
              data: { row, params },
            })}
          />
        ),
      },
    [hasItems, menuKind, params],
  );
};
