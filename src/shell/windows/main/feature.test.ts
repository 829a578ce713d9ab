/*
 * Starts and closes the main-process application with the window features registered, to show that
 * neither step needs a real desktop.
 */
import { expect, it } from "vitest";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { applicationFeatureForElectronMain } from "#core/processes/main/feature.ts";
import {
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
} from "./feature.ts";

it("lets an application be tried out without a desktop", async () => {
  const di = createContainer("main");
  registerFeature(
    di,
    applicationFeatureForElectronMain,
    electronWindowMainFeature,
    windowControlsMainFeature,
    windowRecoveryFeature,
  );
  // Comes after the registration, since it works on what the container holds by then, and before
  // the start that is to do without a desktop.
  runAllTestUtilityRunnables(di);

  await di.inject(startApplicationInjectionToken)();
  // Closing has to resolve as well: a rejection here would mean that something from the start
  // can't be wound up.
  await expect(di.inject(closeApplicationInjectionToken)()).resolves.toBeUndefined();
});
