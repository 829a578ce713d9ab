/*
 * Runs a whole list of certificates in a browser, with its search, count, export and value filter,
 * and checks how these work together. Before each test the container is built, its ways to the
 * outside are substituted, and only then is the list rendered. The items and their readiness are
 * observables shared by all tests, so a test that changes them has to put them back when it
 * finishes. The wording of the count is checked at the end without the list.
 */
import { computed, observable, runInAction } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { getItemListBunch } from "#resources/lists/page/item-list-bunch.ts";
import { ItemListLayoutV2 } from "#resources/lists/page/item-list-layout.tsx";
import { toListColumn } from "#resources/lists/page/value-columns.tsx";
import { getValueFilteringColumnBunch } from "#resources/lists/value-filters/page/value-filtering-column.tsx";
import {
  tablesSearchFavoritesLimitInjectable,
  tablesSearchHistoryLimitInjectable,
} from "#settings/user-preferences/contracts.ts";
import { writeFileAtomicallyInjectionToken } from "#storage/file-system/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { ControlledConfirmDialog } from "#ui/components/modals/confirm-dialog.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { getExportToolbarItemBunch } from "./export-button.tsx";
import { itemListExportFeature, itemListSearchFeature } from "./feature.ts";
import { getCountText, getItemCountToolbarItemBunch } from "./item-count.tsx";
import { getSearchInputToolbarItemBunch } from "./search-item.tsx";
import { searchShortcutInjectable } from "./search-shortcut.ts";

type Certificate = {
  readonly name: string;
  readonly issuer: string;
  /**
   * Only one certificate has it, which is how a namespace gets into the text of the removal
   * dialog.
   */
  readonly getNs?: () => string;
};
type Param = { readonly clusterId: string };

/**
 * The issuer of `mail` holds a comma and quotes, the characters that CSV has to escape.
 */
const certificates: readonly Certificate[] = [
  { name: "web", issuer: "public" },
  { name: "api", issuer: "public", getNs: () => "shop" },
  { name: "mail", issuer: 'internal, "old"' },
];
const lifecycle = getKeyedSingletonLifecycleForObject<Param>()("clusterId")();
const removeItems = vi.fn();
/**
 * Shallow, so the box holds the very array that it is given, and a test can restore it by setting
 * `certificates` again.
 */
const items = observable.box(certificates, { deep: false });
const isReady = observable.box(true);

const list = getItemListBunch<Certificate, Param>({
  id: "certificates",
  items: () => items,
  isReady: () => isReady,
  getRowId: ({ name }) => name,
  removeItems: () => removeItems,
  lifecycle,
});
const tableId = list.kind;

const certificatesFeature = getFeature({
  id: "certificates",
  register: (di) =>
    di.register(
      tablesSearchFavoritesLimitInjectable,
      tablesSearchHistoryLimitInjectable,
      list,
      getInjectable({
        id: "certificates-columns",
        injectionToken: list.contributables.columnsInjectionToken,
        // The ids come from the headers in kebab case: "Issuer" becomes `issuer`, which the value
        // filter refers to and the CSV has as a heading. `trim` throws for an item without an
        // issuer, which one of the tests makes use of.
        instantiate: () => [
          toListColumn<Certificate>(["Name", 200, ({ name }) => name]),
          toListColumn<Certificate>(["Issuer", 200, ({ issuer }) => issuer.trim()]),
        ],
      }),
      getItemCountToolbarItemBunch({ tableId }),
      getExportToolbarItemBunch({ tableId }),
      getSearchInputToolbarItemBunch<Certificate, Param>({
        tableId,
        lifecycle,
        storageKey: ({ clusterId }) => [clusterId],
        searchFilters: [({ name, issuer }) => [name, issuer.trim()]],
      }),
      getValueFilteringColumnBunch({
        tableId,
        columnId: "issuer",
        // Not trimmed, unlike in the column and the search, so a missing issuer gives undefined
        // here and doesn't throw.
        getRawValue: ({ issuer }) => issuer,
        lifecycle,
        allPossibleItemsInjectable: list.consumables.itemsInjectionToken,
      }),
    ),
  dependencies: [itemListExportFeature, itemListSearchFeature],
});

const writeFile = vi.fn(async () => result.ok());
let di: Container;

beforeEach(async () => {
  vi.clearAllMocks();
  // Rendering nothing at first yields a container with the features registered. The substitutes
  // have to be in place before the list is rendered and injects what they replace.
  const rendered = await renderElements(null, certificatesFeature);
  di = rendered.di;
  // Hands back the initial state that it is given and stores nothing, so no search is carried over
  // from one test to the next.
  substitute(di, getPersistedInjectionToken, ((_key: unknown, state: unknown) => ({
    promise: async () => state,
    reactive: { current: () => state },
  })) as never);
  substitute(di, tablesSearchFavoritesLimitInjectable, observable.box(5));
  substitute(di, tablesSearchHistoryLimitInjectable, observable.box(5));
  substitute(di, tellTelemetryInjectionToken, vi.fn());
  substitute(
    di,
    clusterDisplayNameInjectionToken,
    computed(() => "production"),
  );
  substitute(di, showErrorNotificationInjectionToken, vi.fn());
  substitute(di, writeFileAtomicallyInjectionToken, writeFile as never);
  substitute(di, showFileSaveDialogInjectionToken, async () => ({
    canceled: false,
    filePath: "/tmp/certificates.csv",
  }));

  await rendered.rerender(
    <>
      <ItemListLayoutV2 tableId={tableId} param={{ clusterId: "one" }} isSelectable />
      <ControlledConfirmDialog />
    </>,
  );
});

const press = (name: string | RegExp) =>
  userEvent.click(page.getByRole("button", { name }).first());
const search = page.getByRole("textbox");
/**
 * Matches only text that ends in "item" or "items", so it finds no count that goes on with "more
 * come" or "so far".
 */
const count = page.getByText(/items?$/);

it("removes what is selected and shown, and nothing that a filter hides", async () => {
  await userEvent.click(page.getByRole("checkbox", { name: "Select all" }));
  // The letter is in `api` and in `mail`, but neither in "web" nor in "public". So `web` stays
  // selected while it is hidden, and must survive the removal.
  await userEvent.fill(search, "a");
  await expect.element(count).toHaveTextContent("2 of 3 items");

  await press("Remove selected items (2)");
  await expect.element(page.getByRole("paragraph")).toHaveTextContent("Remove 2 items api, mail?");
  await expect.element(page.getByText("Namespace shop · Cluster production")).toBeVisible();
  await userEvent.click(page.getByRole("button", { name: "Remove", exact: true }));

  // Everything but `web`, which comes first.
  expect(removeItems).toHaveBeenCalledExactlyOnceWith(certificates.slice(1));
});

it("writes what it shows as a file for spreadsheets", async () => {
  await press("Export list to CSV");
  // Polled, because the click returns before the dialog and the write have been awaited. Quotes
  // within a cell are doubled, and the cell is quoted as a whole.
  await expect
    .poll(() => writeFile.mock.lastCall)
    .toEqual([
      "/tmp/certificates.csv",
      'name,issuer\nweb,public\napi,public\nmail,"internal, ""old"""',
    ]);

  // Capitals find `mail`, as strict case is off by default.
  await userEvent.fill(search, "MAIL");
  await expect.element(count).toHaveTextContent("1 of 3 items");

  await press("Export list to CSV");

  await expect
    .poll(() => writeFile.mock.lastCall)
    .toEqual(["/tmp/certificates.csv", 'name,issuer\nmail,"internal, ""old"""']);
});

it("writes no file while more items are on their way, which a file doesn't tell", async () => {
  const button = page.getByRole("button", { name: "Export list to CSV" });
  await expect.element(button).toBeEnabled();
  // Turned off only after the button was seen enabled, so that it can't pass for disabled merely
  // because its flag is still pending.
  runInAction(() => isReady.set(false));
  onTestFinished(() => runInAction(() => isReady.set(true)));
  await expect.element(button).toBeDisabled();
});

it("loses nothing but cells to an item that can't be read", async () => {
  // Without an issuer, `trim` throws both in the column and in the search filter.
  runInAction(() => items.set([{ name: "odd" } as Certificate, ...certificates]));
  onTestFinished(() => runInAction(() => items.set(certificates)));
  await userEvent.click(page.getByText("Issuer", { exact: true }));
  const getNames = () =>
    page
      .getByRole("row")
      .elements()
      .map((row) => row.querySelector("[data-column-id=name]")?.textContent);

  // Sorted by issuer: "internal" comes before "public", `web` and `api` tie and keep their order,
  // and the unreadable item goes last.
  await expect.poll(getNames).toEqual(["Name", "mail", "web", "api", "odd"]);
  await expect.element(page.getByText("Could not be shown")).toBeVisible();
  await userEvent.fill(search, "public");
  // The item whose search texts throw simply doesn't match, though it still counts among the 4.
  await expect.element(count).toHaveTextContent("2 of 4 items");
  await userEvent.fill(search, "");
  await press("Export list to CSV");
  // The row keeps its name and has an empty cell for the issuer. The line break after it shows
  // that further rows follow, so the export went on past the bad item.
  await expect
    .poll(() => writeFile.mock.lastCall)
    .toEqual(["/tmp/certificates.csv", expect.stringContaining("\nodd,\n")]);
});

it("is narrowed to some values of a column, until all filters are reset", async () => {
  await press("Filter");
  await userEvent.click(page.getByText("public").last());
  await press("Apply");
  await expect.element(count).toHaveTextContent("2 of 3 items");

  // The value filter leaves `web` and `api`, and neither matches "mail", so together the two
  // filters leave nothing.
  await userEvent.fill(search, "mail");
  await expect.element(page.getByText("No items found.")).toBeVisible();
  await press("Reset search");

  await expect.element(count).toHaveTextContent("3 items");
});

it("takes the shortcut to its search, whatever tabs are hidden", async () => {
  const hiddenTab = document.createElement("div");
  hiddenTab.hidden = true;
  hiddenTab.innerHTML = '<div class="ListSearch"><input /></div>';
  // Put first in the document, so that the shortcut would pick this field if it didn't skip hidden
  // ones.
  document.body.prepend(hiddenTab);
  onTestFinished(() => hiddenTab.remove());

  di.inject(searchShortcutInjectable).invoke(undefined);
  await expect.element(search).toHaveFocus();
});

it.each([
  [{ shown: 1, all: 1, unlisted: 0, isReady: true }, "1 item"],
  [{ shown: 500, all: 500, unlisted: 9, isReady: false, hasFailed: true }, "500 items so far"],
  [{ shown: 3, all: 500, unlisted: 29_500, isReady: false }, "3 of 500 items, more come"],
  [{ shown: 1000, all: 1000, unlisted: 99_529, isReady: true }, "first 1000 of 100,529 items"],
  [{ shown: 3, all: 1000, unlisted: 9, isReady: true }, "3 of the first 1000 of 1,009 items"],
])("tells of %j: %s", (counts, expected) => {
  // The default stands before the spread, so a row can override it. In the fourth row 1000 and
  // 99,529 add up to 100,529; in the second the 9 unlisted are ignored, as the list isn't ready.
  expect(getCountText({ hasFailed: false, ...counts })).toBe(expected);
});
