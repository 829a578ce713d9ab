/*
 * Runs the store of local extensions in an application stub and checks which extensions run after
 * installing, restarting, disabling, uninstalling and changes of policy. The runtime's install and
 * uninstall are replaced by functions that add a path to a set or remove it, and the tests compare
 * that set with what they expect. Each test begins with its own application and its own empty set.
 */
import { expect, it } from "vitest";
import { result } from "#core/utilities/results/result.ts";
import {
  extensionStoreInjectionToken,
  installExtensionDirectlyInjectionToken,
  uninstallExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { extensionRuntimeMainFeature } from "#extensions/runtime/main/feature.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import {
  installExtensionSilentlyInjectionToken,
  installedExtensionsInjectionToken,
  restoreInstalledExtensionInjectionToken,
  toggleInstalledExtensionDisabledInjectionToken,
  uninstallInstalledExtensionInjectionToken,
  withholdInstalledExtensionInjectionToken,
} from "./contracts.ts";
import { installedExtensionsFeature } from "./page/feature.ts";

const path = "/home/anna/notes/package.json";

/** Tells which extensions run, by what the runtime is asked for. */
const start = async () => {
  const application = getApplicationStubForTesting({
    mainFeatures: [extensionRuntimeMainFeature],
    rendererFeatures: [installedExtensionsFeature],
  });
  const { rendererDi: di } = application;
  // Lives outside the application, so a restart doesn't empty it.
  const running = new Set<string>();
  // Overridden before the application starts, because loading at start may already ask for it. It
  // answers with success for whatever path it gets.
  di.override(installExtensionDirectlyInjectionToken, () => async (packageJsonPath) => {
    running.add(packageJsonPath);

    return result.ok({
      packageJsonPath,
      packageJson: { name: "notes", version: "1.0.0" },
      id: "notes",
    });
  });
  di.override(uninstallExtensionInjectionToken, () => ({ packageJsonPath }) => {
    running.delete(packageJsonPath);
  });
  await application.startApplication();

  return { ...application, di, running };
};

it("runs an installed extension after a restart, unless somebody has turned it off", async () => {
  const { di, running, restartApplication } = await start();
  await di.inject(installExtensionSilentlyInjectionToken)(path);
  expect([...running]).toEqual([path]);

  const isRunningAfterRestart = async () => {
    // Without this, the path left from before the restart would look like an extension that was
    // started again.
    running.clear();
    await restartApplication();
    await di.inject(installedExtensionsInjectionToken).promise();
    // Loading at start isn't awaited by anything here, so it gets a moment after the stored map is
    // there. Checking at once could miss a start that is still under way, in the cases that expect
    // none as well.
    await new Promise((resolve) => setTimeout(resolve, 10));

    return running.has(path);
  };

  expect(await isRunningAfterRestart()).toBe(true);

  await di.inject(toggleInstalledExtensionDisabledInjectionToken)(path, true);
  expect([...running]).toEqual([]);
  expect(await isRunningAfterRestart()).toBe(false);

  await di.inject(toggleInstalledExtensionDisabledInjectionToken)(path, false);
  expect([...running]).toEqual([path]);

  await di.inject(uninstallInstalledExtensionInjectionToken)(path, "notes");
  expect([...running]).toEqual([]);
  expect(await isRunningAfterRestart()).toBe(false);
});

it("keeps one that took a window down from running when a policy lets it go, until it is installed anew", async () => {
  const { di, running } = await start();
  const install = di.inject(installExtensionSilentlyInjectionToken);
  await install(path);
  const [store] = di.injectMany(extensionStoreInjectionToken);
  // Sets the reason for being turned off without touching the disabled field, so only that reason
  // keeps the extension from running later.
  await store?.turnOff(path, "It made the window crash.");
  await di.inject(withholdInstalledExtensionInjectionToken)(path, "Forbidden.");
  // Takes away "Forbidden." alone. The crash is still on record, so the extension may run neither
  // before nor after this call and the set stays empty.
  await di.inject(restoreInstalledExtensionInjectionToken)(path);
  expect([...running]).toEqual([]);

  // A new installation writes a fresh entry without the crash, which lets the extension run again.
  await install(path);
  expect([...running]).toEqual([path]);

  await di.inject(withholdInstalledExtensionInjectionToken)(path, "Forbidden.");
  // Withholding has already emptied the set. The installation now ends with the policy's text as
  // its error before the runtime is asked, so the set stays empty.
  expect(await install(path)).toMatchObject({ error: { message: "Forbidden." } });
  expect([...running]).toEqual([]);
});
