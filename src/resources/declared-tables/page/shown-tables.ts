/*
 * Keeps a registered bunch of injectables for each kind of table that exactly one declaration
 * claims. Declarations are grouped by kind; a reaction compares the groups with the map of shown
 * tables, deregisters what no longer holds and registers what is new. The drawing component reads
 * both the groups and the map, so it can tell a missing table from a disputed one.
 */
import { computed, observable, reaction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  type TableDeclaration,
  tableDeclarationInjectionToken,
} from "#ui/components/table/contracts.ts";
import { getDeclaredTableBunch } from "./declared-table-bunch.ts";

export type Declaration = TableDeclaration<unknown>;

/** The features that declare a table, for the developers who have to agree on one of them. */
export const describeDeclarers = (declarations: readonly Declaration[]): string =>
  declarations.map(({ scopeIds }) => `"${scopeIds.join(" > ") || "Ostrel"}"`).join(" and ");

/**
 * Two features that declare "certificates" give one entry with two declarations. A kind that
 * nobody declares has no entry, so readers have to expect undefined.
 */
export const declarationsByKindInjectable = make("table-declarations-by-kind", (di) => {
  const declarations = di.inject(computedInjectManyInjectionToken)(tableDeclarationInjectionToken);

  return computed(
    (): ReadonlyMap<string, readonly Declaration[]> =>
      Map.groupBy(
        declarations.get() as readonly unknown[] as readonly Declaration[],
        ({ kind }) => kind,
      ),
  );
});

/**
 * The bunch is kept because deregistering takes the same object that was registered; building it
 * again from the declaration would give other injectables.
 */
type ShownTable = {
  readonly declaration: Declaration;
  readonly bunch: ReturnType<typeof getDeclaredTableBunch>;
};

/** The tables that can be drawn now, by their kinds. */
export const shownTablesInjectable = make("shown-tables", () =>
  observable.map<string, ShownTable>([], { deep: false }),
);

export const keepTablesShownInjectable = make("keep-declared-tables-shown", (di) => {
  const declarationsByKind = di.inject(declarationsByKindInjectable);
  const shownTables = di.inject(shownTablesInjectable);
  const logError = di.inject(logErrorInjectionToken);

  // Removes first and adds afterwards, so a kind whose declaration was replaced gets its new bunch
  // in the same run. MobX runs the effect of a reaction as an action, so observers see the map
  // only after both passes.
  const follow = (declarations: ReadonlyMap<string, readonly Declaration[]>) => {
    for (const [kind, { declaration, bunch }] of [...shownTables]) {
      const [first, ...others] = declarations.get(kind) ?? [];

      // True if the declaration is gone, was replaced by another object or has got a rival. In the
      // last case the table that was already shown goes too.
      if (first !== declaration || others.length > 0) {
        di.deregister(bunch);
        shownTables.delete(kind);
      }
    }

    for (const [kind, [declaration, ...others]] of declarations) {
      // Logged again at each change of the declarations for as long as the conflict lasts.
      if (others.length > 0) {
        logError(
          `The table kind "${kind}" is declared more than once, by ${describeDeclarers(declarations.get(kind) ?? [])}. None of them is shown until only one declares it.`,
        );
      } else if (declaration && !shownTables.has(kind)) {
        const bunch = getDeclaredTableBunch(declaration);
        di.register(bunch);
        shownTables.set(kind, { declaration, bunch });
      }
    }
  };

  // Nothing is followed until the returned function is called, which gives back the disposer of
  // the reaction. Firing at once takes in the declarations that are there already.
  return () => reaction(() => declarationsByKind.get(), follow, { fireImmediately: true });
});

export const syncDeclaredTables = getInstantInjectableBunch({
  id: "declared-tables.sync",
  run: { instantiate: (di) => () => di.inject(keepTablesShownInjectable)() },
});
