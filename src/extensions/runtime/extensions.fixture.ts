/*
 * Starts an application for tests in which the real runtime for extensions works on texts instead
 * of files. `install` puts a source and a manifest into a map, and the overrides that stand in for
 * main's reading take them from there. The packages an extension may import are registered by
 * hand, with fixed versions. The returned `disk` lets a test make the writing of the journal fail.
 */
import { createElement } from "react";
import * as featureCore from "#core/container/features/feature.ts";
import * as injectable from "#core/container/injectable.ts";
import { result } from "#core/utilities/results/result.ts";
import { asExtensionDependency, type ExtensionManifest } from "#extensions/kit/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { writeJournalSyncInjectable } from "./activity-journal.ts";
import {
  containerOfWindowInjectionToken,
  installExtensionDirectlyInjectionToken,
  registerExtensionFeaturesInjectionToken,
} from "./contracts.ts";
import { readExtensionCodeInjectable, readImportedModuleInjectable } from "./extension-code.ts";
import { extensionRuntimeMainFeature } from "./main/feature.ts";
import { dynamicFeaturesFeature } from "./page/feature.ts";
import { loadHostPackagesInjectable } from "./page/load-host-packages.ts";
import { getExtensionPackageJsonInjectable } from "./page/manifest.ts";
import { startWatchingExtensionInjectable, stopWatchingExtensionInjectable } from "./watching.ts";

/** A window that runs extensions of one file each, which are given as texts. */
export const startWindowForExtensions = async () => {
  const application = getApplicationStubForTesting({
    mainFeatures: [extensionRuntimeMainFeature],
    rendererFeatures: [dynamicFeaturesFeature],
  });
  const { rendererDi: di } = application;
  // An object, not a plain boolean, so that a test can change it after the start and the override
  // sees that.
  const disk = { isFull: false };
  // By the path of the `package.json`. `install` fills it and the overrides below read it.
  const extensions = new Map<string, { manifest: ExtensionManifest; source: string }>();

  // The window's container is the renderer's own. The versions here are what declared ranges are
  // checked against, and the tests expect them word for word in messages.
  di.register(
    injectable.provide(containerOfWindowInjectionToken, () => di),
    ...[
      { packageJson: { name: "react", version: "19.2.0" }, exports: { createElement } },
      { packageJson: { name: "@k8sostrel/feature-core", version: "7.4.0" }, exports: featureCore },
      {
        packageJson: { name: "@k8sostrel/injectable", version: "2.1.0-beta.1" },
        exports: injectable,
      },
    ].map(asExtensionDependency),
  );
  // Nothing is left to load, as the packages were registered above.
  di.override(loadHostPackagesInjectable, () => async () => {});
  di.override(
    getExtensionPackageJsonInjectable,
    () => async (path) => result.ok(extensions.get(path)?.manifest as ExtensionManifest),
  );
  // An extension is a single module here. Its `imports` stay empty, so a `require` of something
  // like `./parts` is left to readImportedModuleInjectable.
  di.override(
    readExtensionCodeInjectable,
    () =>
      async ({ packageJsonPath }) =>
        result.ok([
          {
            path: `${packageJsonPath}/index.js`,
            source: extensions.get(packageJsonPath)?.source ?? "",
            imports: {},
          },
        ]),
  );
  // Knows `fs` as a module of Node.js and finds nothing else. The tests expect this very message.
  di.override(
    readImportedModuleInjectable,
    () =>
      ({ specifier }) =>
        specifier === "fs"
          ? result.ok({ destination: { kind: "built-in" } })
          : result.error(new Error(`Cannot find module "${specifier}"`)),
  );
  // Looks at `disk` on each call, so a full disk counts from the next write on.
  di.override(
    writeJournalSyncInjectable,
    () => () => (disk.isFull ? result.error(new Error("no space left on device")) : result.ok()),
  );
  // There are no files that could change.
  di.override(startWatchingExtensionInjectable, () => async () => {});
  di.override(stopWatchingExtensionInjectable, () => async () => {});
  // Comes after the overrides, so that what runs at the start meets them already.
  await application.startApplication();

  return {
    ...application,
    di,
    disk,
    // Another `folder` gives a second extension of the same name. The same folder again stands for
    // a new build.
    install: (
      source: string,
      manifest: Partial<ExtensionManifest> = {},
      folder = manifest.name ?? "tried",
    ) => {
      const packageJsonPath = `/extensions/${folder}/package.json`;
      // Has to come before the installation, which reads both from the map.
      extensions.set(packageJsonPath, {
        source,
        manifest: { name: "tried", version: "1.0.0", main: "index.js", ...manifest },
      });

      return di.inject(installExtensionDirectlyInjectionToken)(
        packageJsonPath,
        di.inject(registerExtensionFeaturesInjectionToken),
      );
    },
  };
};
