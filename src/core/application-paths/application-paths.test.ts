/*
 * Runs the main process's path setup against substitutes, then reads the settled state and the
 * paths derived from it. The first cases drive main alone through its start-up step. The next
 * starts main and a window together, to show that the state crosses the channel between them. The
 * last covers paths that depend on the build and need no settling.
 */
import { beforeEach, expect, it } from "vitest";
import { beforeElectronIsReadyInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { getCommandLineSwitchInjectable } from "#core/desktop-operations/main/contracts.ts";
import {
  appNameInjectable,
  directoryForIntegrationTestingInjectable,
  isProductionInjectable,
} from "#core/platform/contracts.ts";
import { runManySyncInjectionToken } from "#core/run-many/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import * as paths from "./contracts.ts";
import { appPathsSetupMainFeature } from "./main/feature.ts";
import { appPathsStateInjectionToken } from "./state.ts";

const createProcess = (feature: Feature) => {
  const di = createContainer("test");
  registerFeature(di, feature);
  runAllTestUtilityRunnables(di);
  di.override(appNameInjectable, () => "Ostrel");

  return di;
};

let main: Container;

beforeEach(() => {
  main = createProcess(appPathsSetupMainFeature);
});

/**
 * Runs everything registered under the token for work before the desktop shell is ready, which
 * includes the path setup.
 */
const settlePaths = () =>
  main.inject(runManySyncInjectionToken)(beforeElectronIsReadyInjectionToken)();

const config = "/home/some-user/.config";

// The command line switch wins over the folder derived from the application's name, and a relative
// value becomes absolute. Replacing appData moves userData along with it, from "/test" to
// "/test/Ostrel".
it.each([
  { given: {}, appData: config, userData: `${config}/Ostrel` },
  { given: { userData: "/data" }, appData: config, userData: "/data" },
  { given: { userData: "data" }, appData: config, userData: "/home/some-user/data" },
  { given: { appData: "/test" }, appData: "/test", userData: "/test/Ostrel" },
])("settles the user's data with $given", async ({ given, appData, userData }) => {
  // An empty switch counts as not given, so the derived folder is used.
  main.override(getCommandLineSwitchInjectable, () => () => given.userData ?? "");
  main.override(directoryForIntegrationTestingInjectable, () => given.appData);

  settlePaths();

  // The setup never sets sessionData or logs itself. They follow because it reads them after
  // userData has been changed.
  expect(await main.inject(appPathsStateInjectionToken)).toMatchObject({
    appData,
    userData,
    sessionData: userData,
    logs: `${userData}/logs`,
  });
});

it("gives windows the same paths", async () => {
  const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting();
  await startApplication();

  const getPaths = (di: Container) =>
    Promise.all([
      di.inject(paths.directoryForKubectlBinariesInjectionToken),
      di.inject(paths.directoryForStaticFilesInjectionToken),
      di.inject(paths.pathToCustomKubeConfigInjectionToken, "pasted"),
    ]);

  expect(await getPaths(rendererDi)).toEqual([
    `${config}/some-product-name/binaries/kubectl`,
    "/static",
    `${config}/some-product-name/kubeconfigs/pasted`,
  ]);
  expect(await getPaths(rendererDi)).toEqual(await getPaths(mainDi));
});

// Only a build for users has the architecture folder directly in the resources. Otherwise
// "binaries", "client" and the platform come in between.
it.each([
  [true, "/some-resources/x64/helm"],
  [false, "/some-resources/binaries/client/linux/x64/helm"],
])("finds shipped programs where a build has them (for users: %s)", (isProduction, path) => {
  main.override(isProductionInjectable, () => isProduction);

  expect(main.inject(paths.pathToBundledBinaryInjectionToken, "helm")).toBe(path);
});
