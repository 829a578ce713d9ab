/*
 * Runs the main and renderer features in an application stub and checks what the records of local
 * extensions say. The single test installs the manifests of a table in memory, reads the records
 * that come of them, then changes the claims of the decoded token and waits for a record to be
 * withheld and released again. The overrides have to be in place before the application starts,
 * and the installs have to be done before the records are read.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import {
  authTokenStoreInitializationFailedInjectionToken,
  isVardaneUserInjectionToken,
} from "#account/contracts.ts";
import { ostrelIdDecodedTokenInjectionToken } from "#core/account/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type InstalledExtensionRecord,
  installedExtensionRecordsInjectionToken,
} from "#extensions/installed/contracts.ts";
import {
  installExtensionDirectlyInjectionToken,
  watchExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import { extensionRuntimeMainFeature } from "#extensions/runtime/main/feature.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { installExtensionSilentlyInjectionToken } from "./contracts.ts";
import { dynamicFeaturesPreferencesFeature } from "./page/feature.ts";

/**
 * Keyed by path, because two extensions can share a name: the twins differ only in their folder.
 * The 7 can be read without an error but is no manifest, so it reaches the check of the content.
 */
const manifests: Readonly<Record<string, unknown>> = {
  "/notes/package.json": { name: "notes", version: "1.0.0", author: "Anna <anna@acme.test>" },
  "/own/package.json": { name: "own", "ostrel-ungoverned-extension": true },
  "/broken/package.json": 7,
  "/work/twin/package.json": { name: "twin" },
  "/copies/twin/package.json": { name: "twin" },
};

it("lists local extensions, broken ones too, and holds them back as long as the organisation says so", async () => {
  const application = getApplicationStubForTesting({
    mainFeatures: [extensionRuntimeMainFeature],
    rendererFeatures: [dynamicFeaturesPreferencesFeature],
  });
  const { rendererDi: di } = application;
  // With deep off, MobX notices only that the whole object is replaced through set, not a change
  // inside it.
  const claims = observable.box<Readonly<Record<string, unknown>>>({}, { deep: false });
  di.override(ostrelIdDecodedTokenInjectionToken, () => computed(() => claims.get()));
  // A path outside the table gives a success that holds undefined, not a failure.
  di.override(readJsonFileInjectable, () => async (path) => result.ok(manifests[path]));
  di.override(
    installExtensionDirectlyInjectionToken,
    () => async (packageJsonPath) =>
      result.ok({ packageJsonPath, packageJson: { name: "", version: "" }, id: "" }),
  );
  di.override(watchExtensionInjectionToken, () => async () => {});
  // Makers may leave some of their own alone.
  di.override(isVardaneUserInjectionToken, () => computed(() => true));
  di.override(authTokenStoreInitializationFailedInjectionToken, () => computed(() => true));
  await application.startApplication();

  for (const packageJsonPath of Object.keys(manifests)) {
    await di.inject(installExtensionSilentlyInjectionToken)(packageJsonPath);
  }

  const [records] = await Promise.all(di.injectMany(installedExtensionRecordsInjectionToken));
  const get = (name: string): InstalledExtensionRecord | undefined =>
    records?.get().find((record) => record.name === name);
  // Polled, since the details of a manifest arrive some time after its install. The expectations
  // that follow read at once and build on this wait.
  await expect.poll(() => get("notes")).toMatchObject({ author: "Anna", status: "not-loaded" });
  expect(get("broken")).toMatchObject({
    status: "corrupted",
    errorMessage: "Failed to read package.json: not a package.json",
  });

  // Records without a title add nothing here, so this also shows that the twins alone get one.
  // Both folders are called twin, hence the parent folder in the title.
  expect(records?.get().flatMap(({ title = [] }) => title)).toEqual([
    "twin (work/twin)",
    "twin (copies/twin)",
  ]);

  runInAction(() => claims.set({ extensions_local_allowed: false }));
  await expect.poll(() => get("notes")?.status).toBe("withheld");
  // A withheld record offers no way to turn it on or off.
  expect(get("notes")?.setDisabled).toBeUndefined();
  // Its manifest carries the ungoverned mark. The poll above has already seen the claim take
  // effect on notes, so this status isn't just an early one.
  expect(get("own")?.status).toBe("not-loaded");

  runInAction(() => claims.set({}));
  await expect.poll(() => get("notes")?.status).toBe("not-loaded");
});
