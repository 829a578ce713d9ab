/*
 * Renders a list of four certificates in a browser and checks the text of its rows. The kind, the
 * list and the table are declared once, and each test renders them anew and injects the functions
 * that change sorting or columns from the container it gets back. Rows are polled, since items and
 * filter arrive through promises.
 */
import { computed } from "mobx";
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { itemListTableFeature } from "./feature.ts";
import { getItemListDefaultBunch, getItemListKind } from "./item-list.ts";
import {
  getItemListTableDefaultBunch,
  ItemListTable,
  ItemListTableBodyCellComponentDefault,
} from "./item-list-table.tsx";

type Certificate = { readonly name: string; readonly issuer: string };

const kind = getItemListKind<Certificate>()("certificates");

const certificates = getItemListDefaultBunch<Certificate, { readonly clusterId: string }>({
  kind,
  // The names tell the strategies apart: "web-9" stands before "web-10" only in natural order.
  // Both have the issuer "b", which shows what happens to equal values, and "old" is there to be
  // filtered out.
  getItems: async () =>
    computed(() => [
      { name: "web-10", issuer: "b" },
      { name: "web-9", issuer: "b" },
      { name: "mail", issuer: "a" },
      { name: "old", issuer: "c" },
    ]),
  directionForDefaultSorting: "asc",
  pathForDefaultSorting: "name",
  strategyForDefaultSorting: "natural",
});

const getColumn = (id: keyof Certificate) => ({
  id,
  HeadCellComponent: () => <th>{id}</th>,
  BodyCellComponent: ({ item }: { readonly item: Certificate }) => (
    <ItemListTableBodyCellComponentDefault>{item[id]}</ItemListTableBodyCellComponentDefault>
  ),
});

const table = getItemListTableDefaultBunch<Certificate>({
  kind,
  getKey: ({ name }) => name,
  columns: [getColumn("name"), getColumn("issuer")],
});

const certificatesFeature = getFeature({
  id: "certificates",
  register: (di) =>
    di.register(
      certificates,
      table,
      getInjectable({
        id: "no-old-certificates",
        injectionToken: certificates.contributables.itemListFilterInjectionToken,
        // A promise of a filter, whose answer is in turn a computed, so both reactive steps of
        // filtering are used.
        instantiate: async () => (item: Certificate) => computed(() => item.name !== "old"),
      }),
    ),
  dependencies: [itemListTableFeature],
});

/**
 * Rendering and toggling must use equal parameters, as the sorting state is kept per parameter.
 */
const instantiation = { clusterId: "one" };

const render = async () => {
  const { di } = await renderElements(
    <ItemListTable kind={kind} instantiation={instantiation} />,
    certificatesFeature,
  );
  // The head row has the role "row" too, so it comes first in the result.
  const getRows = () =>
    page
      .getByRole("row")
      .elements()
      .map((row) => [...row.children].map((cell) => cell.textContent).join(" "));

  return { di, rows: expect.poll(getRows) };
};

it("shows the items that all filters keep, sorted as numbers in their names say", async () => {
  const { di, rows } = await render();
  await rows.toEqual(["name issuer", "mail a", "web-9 b", "web-10 b"]);
  const toggle = di.inject(
    certificates.consumables.toggleItemListSortingInjectionToken,
    instantiation,
  );

  // A new path starts ascending. The two rows with issuer "b" are equal now and keep the order of
  // the source, where "web-10" comes first.
  toggle("issuer", "alphabetical");
  await rows.toEqual(["name issuer", "mail a", "web-10 b", "web-9 b"]);
  // The same path again turns the direction round, yet the equal rows keep their order, since only
  // the comparison is negated.
  toggle("issuer", "alphabetical");
  await rows.toEqual(["name issuer", "web-10 b", "web-9 b", "mail a"]);
});

it("shows its columns in the order that is asked for, and hides them", async () => {
  const { di, rows } = await render();
  const setOrder = di.inject(table.consumables.setColumnOrderInjectionToken);

  // The only other column has the number 0 and comes after, so "issuer" gets -1.
  setOrder("issuer", 1);
  await rows.toEqual(["issuer name", "a mail", "b web-9", "b web-10"]);
  expect(() => setOrder("issuer", 3)).toThrow('order "3" is not one of valid orders "1...2"');

  // A column starts visible, so the first toggle hides it.
  di.inject(table.consumables.toggleColumnVisibilityInjectionToken)("issuer");
  await rows.toEqual(["name", "mail", "web-9", "web-10"]);
  expect(() => setOrder("issuer", 1)).toThrow("it was not one of existing columns");
});
