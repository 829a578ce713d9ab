/*
 * Tries the platform features of main in a container, once with the real computer, once with a
 * made-up one and once with a changing environment. The tests share a helper that registers the
 * features, and each then decides between permitting side effects and running the substitutes.
 * That choice has to come before the first injection, since it settles where the values are read
 * from.
 */
import { existsSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { expect, it } from "vitest";
import { applicationInformationToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import {
  appUserAgentInjectionToken,
  environmentVariableAccessInjectionToken,
  environmentVariableInjectionToken2,
  environmentVariablesInjectionToken,
  getOperatingSystemVersionInjectionToken,
  getPlatformSpecificBinaryNameInjectable,
  isProductionInjectable,
  platformFactsInjectionToken,
  platformInjectionToken,
} from "../contracts.ts";
import { environmentVariablesMainFeature, varsMainFeature } from "./feature.ts";

const createMain = () => {
  const di = createContainer("main");
  registerFeature(di, varsMainFeature, environmentVariablesMainFeature);
  di.register(
    getInjectable({
      id: "application-information",
      injectionToken: applicationInformationToken,
      // The facts take their version and product name from here, and the user agent below is made
      // of them.
      instantiate: () => ({ version: "1.2.3", productName: "Ostrel" }) as never,
    }),
  );

  return di;
};

it("knows the computer and the application", async () => {
  const di = createMain();
  di.permitSideEffects();
  const facts = di.inject(platformFactsInjectionToken);

  // It goes to windows as a message.
  expect(structuredClone(facts)).toEqual(facts);
  expect(facts).toMatchObject({ platform: process.platform, homeFolder: homedir() });
  // The folder is found by way of the manifest, so this fails if the search ends at the wrong one.
  expect(existsSync(join(facts.resourcesFolder, "programs.json"))).toBe(true);
  // Holds as long as the tests don't run with OSTREL_ENV set to "development".
  expect(di.inject(isProductionInjectable)).toBe(true);
  expect(di.inject(appUserAgentInjectionToken)).toMatch(/^Ostrel\/1\.2\.3 \(.+; .+\)$/);
  expect(await di.inject(getOperatingSystemVersionInjectionToken)()).toMatch(/\d/);
});

it("lets features be tried out on another computer", () => {
  const di = createMain();
  // With the substitutes in place nothing real is read, so side effects need no permission here.
  runAllTestUtilityRunnables(di);
  // The record has only this one field, so any other fact would read as undefined.
  di.override(platformFactsInjectionToken, () => ({ platform: "win32" }) as never);

  expect(di.inject(platformInjectionToken)).toBe("win32");
  expect(di.inject(getPlatformSpecificBinaryNameInjectable)("kubectl")).toBe("kubectl.exe");
});

it("follows changes of the environment", () => {
  const di = createMain();
  di.permitSideEffects();
  const path = di.inject(environmentVariableInjectionToken2, "PATH");
  const added = di.inject(environmentVariableInjectionToken2, "ADDED");

  // Both values are taken before the update, so the check after it shows that they follow the map
  // and aren't read just once.
  expect([path.get(), added.get()]).toEqual([process.env.PATH, undefined]);

  di.inject(environmentVariableAccessInjectionToken).update({ ADDED: "1" });

  expect(added.get()).toBe("1");
  // The whole record must still have the variables of the process, as an update keeps what it
  // doesn't name.
  expect(di.inject(environmentVariablesInjectionToken).get()).toEqual({
    ...process.env,
    ADDED: "1",
  });
});
