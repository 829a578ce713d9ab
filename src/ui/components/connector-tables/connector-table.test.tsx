/*
 * Renders the count and the table of one connector in a browser, with a feature set up as an
 * integration would do it, and follows them through a click and a change of the data.
 */
import { observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ConnectorTable, ConnectorTableStatus } from "./connector-table.tsx";
import { integrationConnectorCommonFeature } from "./feature.ts";
import { getIntegrationConnectorBunch } from "./integration-connector-bunch.ts";

type Account = { readonly name: string };

it("counts what is connected, and lists it once the user asks", async () => {
  const accounts = observable.box<readonly Account[]>([{ name: "Contoso" }]);
  const toggled = vi.fn();
  const connector = getIntegrationConnectorBunch<Account>({
    id: "some-accounts",
    singularName: "account",
    getRowId: ({ name }) => name,
    getRowName: ({ name }) => name,
    // The box itself is handed over, not its present content, so the change at the end of the test
    // reaches the count.
    items: async () => accounts,
    columns: [{ id: "organization", header: "Organization", renderValue: ({ name }) => name }],
  });
  const accountsFeature = getFeature({
    id: "accounts",
    register: (di) =>
      di.register(
        connector,
        getInjectable({
          id: "tell-of-toggle",
          injectionToken: connector.contributables.onConnectorItemToggledInjectionToken,
          instantiate:
            (_di, { uiOrigin }) =>
            (isExpanded) =>
              toggled(uiOrigin, isExpanded),
        }),
      ),
    dependencies: [integrationConnectorCommonFeature],
  });
  // Both components get the same place, as instances are kept by `uiOrigin`; the listener is told
  // that place too.
  const props = { connector, param: { uiOrigin: "integrations-page" } };
  await renderElements(
    <>
      <ConnectorTableStatus {...props} />
      <ConnectorTable {...props} />
    </>,
    accountsFeature,
  );

  await userEvent.click(page.getByText("1 account"));
  await expect.element(page.getByText("Contoso")).toBeVisible();
  // One click makes one call, and it carries the state after the click: unfolded.
  expect(toggled.mock.calls).toEqual([["integrations-page", true]]);

  // No accounts take the plural, since only a count of exactly 1 goes without the "s".
  runInAction(() => accounts.set([]));
  await expect.element(page.getByText("0 accounts")).toBeVisible();
});
