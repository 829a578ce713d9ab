/*
 * Draws a declared table in a browser and checks it from the outside: rows with their activation,
 * selection and menu, contributions that throw, rows that fail to load, and a kind declared twice.
 * `getTableFeature` declares the table, `additionsFeature` adds a column, actions and a menu item
 * to it from another feature, and `surroundings` replaces the persisted state. `renderTable` puts
 * them together and runs the sync, without which no declaration would become a table.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature } from "#core/container/features/register-feature.ts";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { contributionFailedInjectionToken } from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getSubscribableInjectableBunch } from "#core/subscribables/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { getDropDownMenuItemInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import {
  getTableActionInjectableBunch,
  getTableColumnInjectableBunch,
  getTableInjectableBunch,
  getTableKind,
  getTableRowMenuKind,
  selectedTableRowsInjectionToken,
  Table,
} from "#ui/components/table/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { declaredTablesFeature } from "./feature.ts";
import { syncDeclaredTables } from "./shown-tables.ts";

type Certificate = { readonly name: string };

const kind = getTableKind<Certificate, [clusterId: string]>()("certificates");
const activated = vi.fn();
const acted = vi.fn();

/**
 * The id varies while the kind stays the same, so that two of these features declare the same
 * table. The id also turns up in the messages that name the declaring features.
 */
const getTableFeature = (id: string) => {
  const certificates = getSubscribableInjectableBunch<readonly Certificate[], [string]>()({
    id: "some-certificates",
    load: {
      // "gone" makes loading fail. Another id gives two rows that carry it: "one" gives "web of
      // one" and "api of one", so a row shows which parameters it was loaded with.
      instantiate: () => () => async (clusterId) => {
        if (clusterId === "gone") {
          throw new Error("Not reachable");
        }

        return [{ name: `web of ${clusterId}` }, { name: `api of ${clusterId}` }];
      },
    },
  });

  return getFeature({
    id,
    register: (di) =>
      di.register(
        certificates,
        getTableInjectableBunch({
          kind,
          getRowId: ({ name }) => name,
          selectable: true,
          data: { instantiate: (tableDi) => tableDi.inject(certificates.subscribable) },
          onRowActivation: { instantiate: () => () => activated },
        }),
      ),
  });
};

const additionsFeature = getFeature({
  id: "additions",
  register: (di) =>
    di.register(
      getTableColumnInjectableBunch({
        id: "name",
        kind,
        Header: () => "Name",
        Cell: ({ row }) => row.name,
      }),
      getTableActionInjectableBunch({
        id: "renew",
        kind,
        // Prints the number of selected rows, so that a test can see the selection arrive: one
        // ticked row gives "Renew 1".
        Component: ({ selectedRows }) => <span>{`Renew ${selectedRows.length}`}</span>,
      }),
      getTableActionInjectableBunch({
        id: "broken",
        kind,
        // Throws at each rendering, to show that one bad action neither takes the table nor the
        // action beside it down.
        Component: () => {
          throw new Error("An extension that fails");
        },
      }),
      getDropDownMenuItemInjectableBunch({
        id: "revoke",
        kind: getTableRowMenuKind(kind),
        Component: ({ data }) => (
          <DropDownMenuAction $onClick={() => acted(data.row.name, data.params)}>
            Revoke
          </DropDownMenuAction>
        ),
      }),
    ),
});

const logError = vi.fn();

const surroundings = getFeature({
  id: "surroundings",
  register: (di) =>
    di.register(
      getInjectable2({
        id: "persisted",
        injectionToken: getPersistedInjectionToken,
        // Hands the initial state straight back in the shape that the table state awaits, an
        // object with a `promise` function. Nothing is stored between tests.
        instantiate: () => () =>
          ((_: unknown, state: unknown) => ({ promise: async () => state })) as never,
      }),
    ),
  dependencies: [declaredTablesFeature],
});

const renderTable = async (clusterId: string, ...features: readonly Feature[]) => {
  const { di } = await renderElements(
    <Table kind={kind} params={[clusterId]} />,
    surroundings,
    additionsFeature,
    ...features,
  );
  // Has to come before the sync, which takes its logger when it starts. The run then fills the map
  // of shown tables that the drawn component reads.
  di.override(logErrorInjectionToken, () => logError);
  await di.inject(syncDeclaredTables.instant).run();

  return di;
};

it("shows the rows of one cluster, with all that others add to them", async () => {
  const di = await renderTable("one", getTableFeature("some-feature"));

  // A click on the text of a cell activates its row, and the callback gets the row itself, not its
  // id.
  await userEvent.click(page.getByText("web of one"));
  expect(activated).toHaveBeenCalledExactlyOnceWith({ name: "web of one" });

  // The last checkbox belongs to the last row, "api of one". The selection is then checked twice:
  // as an action sees it, and as a reader of the token gets it.
  await userEvent.click(page.getByRole("checkbox").last());
  await expect.element(page.getByText("Renew 1")).toBeVisible();
  await expect.element(page.getByText("Could not show broken")).toBeVisible();
  const getSelectedRows = di.inject(selectedTableRowsInjectionToken.for(kind));
  expect(await getSelectedRows("one")).toEqual([{ name: "api of one" }]);

  // The first button belongs to the first row, "web of one", which is not the selected one. The
  // menu therefore has to act on its own row and not on the selection.
  await userEvent.click(page.getByLabelText("More").first());
  await userEvent.click(page.getByText("Revoke"));
  expect(acted).toHaveBeenCalledExactlyOnceWith("web of one", ["one"]);
});

it("tells whoever turns extensions off of each column and action that fails to draw", async () => {
  const failed = vi.fn();
  // Makes components that throw an error of their own text, by which the assertion tells which of
  // them was reported.
  const fail = (what: string) => () => {
    throw new Error(what);
  };
  const tornFeature = getFeature({
    id: "torn",
    register: (di) =>
      di.register(
        provide(contributionFailedInjectionToken, () => failed),
        getTableColumnInjectableBunch({
          id: "torn-cell",
          kind,
          Header: () => "Age",
          Cell: fail("cell"),
        }),
        getTableColumnInjectableBunch({
          id: "torn-header",
          kind,
          Header: fail("header"),
          Cell: () => "1d",
        }),
      ),
  });
  await renderTable("one", getTableFeature("some-feature"), tornFeature);
  await userEvent.click(page.getByRole("checkbox").last());

  // The cell throws for each of the two rows, so messages can repeat; the set leaves one of each.
  // Sorting takes the order of the reports out of the comparison, and polling waits for those
  // still to come. The first message is that of the broken action in `additionsFeature`.
  await expect
    .poll(() => [...new Set(failed.mock.calls.map(([error]) => error.message))].sort())
    .toEqual(["An extension that fails", "cell", "header"]);
});

it("tells why rows are missing", async () => {
  await renderTable("gone", getTableFeature("some-feature"));

  await expect.element(page.getByText("The list could not be loaded.")).toBeVisible();
  // The log names the table and the feature that declares it, while the user reads only that the
  // list could not be loaded.
  expect(logError).toHaveBeenCalledWith(
    'The table "certificates" of "some-feature" failed to load its rows',
    new Error("Not reachable"),
  );
});

it("shows no table that two features declare, until one of them is left", async () => {
  const second = getTableFeature("second");
  const di = await renderTable("one", getTableFeature("first"), second);
  await expect.element(page.getByText(/more than once, by "first" and "second"/)).toBeVisible();

  // Leaves one declaration of the kind. The sync is still following the declarations, so the table
  // appears without a second run or a new rendering by the test.
  deregisterFeature(di, second);

  await expect.element(page.getByText("web of one")).toBeVisible();
});
