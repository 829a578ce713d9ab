/*
 * Drives the palette in a real browser page, with the application started around a small feature
 * that adds one failing command. Each test starts its own application, opens the palette through
 * an injected function or the menu's listener, and then acts by keyboard like a user. Results are
 * read from the options in the document and from mocks.
 */
import { computed, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { navigateToNavigatorPlaceInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import {
  applicationWindowId,
  windowRequestListenerInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import {
  commandPaletteEntriesReactiveInjectionToken,
  getCommandInjectableBunch,
  openCommandPaletteChannel,
  openCommandPaletteInjectionToken,
  openSelectClusterCommandInjectionToken,
  showInCommandPaletteInjectionToken,
} from "./contracts.ts";
import { commandPaletteFeature } from "./page/feature.ts";

/**
 * The module holds one mock for the tests that run commands and resets nothing itself, so a count
 * of calls may depend on the tests before, while a look at the last call does not.
 */
const ran = vi.fn();
const showError = vi.fn(() => () => {});

const feature = getFeature({
  id: "commands",
  register: (di) =>
    di.register(
      provide(showErrorNotificationInjectionToken, () => showError),
      getCommandInjectableBunch({
        id: "fail",
        title: "Notes: Fail",
        action: {
          // The innermost function is the command itself and the outer ones only make it, so the
          // mock counts runs and not instantiations.
          instantiate: () => () => () => {
            ran();
            throw new Error("no notes");
          },
        },
      }),
    ),
  dependencies: [commandPaletteFeature],
});

/**
 * Reads the document as it is at this moment, without waiting, so whatever changes the palette has
 * to be awaited first. A closed palette gives an empty list.
 */
const getOptions = () =>
  [...document.querySelectorAll('[role="option"]')].map(({ textContent }) => textContent);

/**
 * The keys go to whatever has the focus, so this also relies on the palette having taken it.
 */
const type = (keys: string) => act(() => userEvent.keyboard(keys));

it("finds clusters by words of their names, and those first that the user has selected last", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  const navigate = vi.fn(async () => {});
  // Both overrides come before the start, so that what is instantiated while starting already gets
  // them.
  di.override(navigateToNavigatorPlaceInjectionToken, () => navigate);
  di.override(clusterRecordsInjectionToken, () =>
    computed(() =>
      ["staging-payments", "prod-search", "prod-payments"].map((name) => ({
        id: name,
        name,
        contextName: name,
        kubeconfigFilePath: "",
        connectionStatusPhase: undefined,
      })),
    ),
  );
  await startApplication();
  const open = () => act(() => di.inject(openSelectClusterCommandInjectionToken)());

  await open();
  expect(getOptions()).toHaveLength(3);
  // The words may stand in another order than in the name: "prod-search" lacks "pay" and
  // "staging-payments" lacks "prod", which leaves one of three.
  await type("pay prod");
  expect(getOptions()).toHaveLength(1);
  await type("{Enter}");
  expect(navigate).toHaveBeenCalledExactlyOnceWith({
    kind: "cluster",
    ids: ["prod-payments"],
    activate: true,
    takesFocus: true,
  });
  expect(getOptions()).toEqual([]);

  // Nothing is typed this time, so Enter takes the option on top, which is to be the cluster
  // selected before.
  await open();
  await type("{Enter}");
  expect(navigate).toHaveBeenLastCalledWith(expect.objectContaining({ ids: ["prod-payments"] }));
});

it("runs the command that the user chooses, and tells why it failed", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();

  await act(() => di.inject(openCommandPaletteInjectionToken)({ searchPreset: "Notes" }));
  expect(getOptions()).toEqual(["Notes: Fail"]);
  await type("{Enter}");

  expect(ran).toHaveBeenCalledOnce();
  // Having just been run, the command stands first among all commands, not only among those that
  // match the preset.
  const [first] = di.inject(commandPaletteEntriesReactiveInjectionToken).get();
  expect(first?.title).toBe("Notes: Fail");
  // This resolves although the command throws, because the runner catches the error. Awaiting it
  // makes sure that the notification has been asked for before the next check.
  await first?.run();
  expect(ran).toHaveBeenCalledTimes(2);
  expect(showError).toHaveBeenLastCalledWith("The command failed: no notes");
});

it("stays at the command that the user has reached while a feature joins that adds one", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  // Each added command passes its own name to the mock, whereas "Fail" passes nothing, so the last
  // call tells which one ran.
  const add = (name: string) =>
    di.register(
      getCommandInjectableBunch({
        id: name,
        title: `Notes: ${name}`,
        action: { instantiate: () => () => () => ran(name) },
      }),
    );
  add("Write");

  const open = () =>
    act(() => di.inject(openCommandPaletteInjectionToken)({ searchPreset: "Notes" }));
  // The mouse rests where an option is about to come.
  await open();
  await act(() => userEvent.hover(page.getByRole("option", { name: "Notes: Write" })));
  await type("{Escape}");
  await open();
  // Gives the resting mouse time to have its effect on the reopened list, if it has one. The next
  // key must start from "Fail", the first option, and not from the one under the mouse.
  await act(() => new Promise((resolve) => setTimeout(resolve, 200)));
  await type("{ArrowDown}");
  // "Write" moves from the second place to the third. A palette that remembered the position would
  // now be at "Fail", and Enter would run the wrong command.
  await act(() => runInAction(() => add("Add")));
  expect(getOptions()).toEqual(["Notes: Add", "Notes: Fail", "Notes: Write"]);
  await type("{Enter}");
  expect(ran).toHaveBeenLastCalledWith("Write");
});

it("stays away while a dialog asks something, whatever key the menu has for it", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  const dialog = document.createElement("div");
  dialog.className = "FullScreenModal";
  document.body.append(dialog);
  // The listener is taken by its channel and called directly, so no real menu is needed.
  const menuKey = di
    .injectMany(windowRequestListenerInjectionToken)
    .find(({ channel }) => channel === openCommandPaletteChannel);
  const pressMenuKey = () => act(() => menuKey?.handler(undefined as never, applicationWindowId));

  await pressMenuKey();
  expect(getOptions()).toEqual([]);

  // The same key must work once the dialog is gone. Without this half, the test would also pass if
  // no listener had been found, since the optional call then does nothing.
  dialog.remove();
  await pressMenuKey();
  expect(getOptions()).not.toEqual([]);
});

it("closes by Escape, whatever it shows", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({ feature });
  await startApplication();
  // Shows a component without a search field, so closing cannot depend on the select that lists
  // commands.
  await act(() =>
    di.inject(showInCommandPaletteInjectionToken)(() => <button type="button">Fine</button>),
  );
  const button = page.getByRole("button", { name: "Fine" });
  await expect.element(button).toBeVisible();

  await type("{Escape}");

  await expect.element(button).not.toBeInTheDocument();
});
