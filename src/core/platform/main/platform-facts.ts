/*
 * Reads the facts about the computer and the application from the process, the operating system
 * and the command line, and puts them into one record. Version, product name and the kubectl
 * version come from the application information, which has to be registered first. The version of
 * the operating system stays out of the record, as it is found out only on request.
 */
import { url as getDebuggerUrl } from "node:inspector";
import { findPackageJSON } from "node:module";
import { release, tmpdir, type } from "node:os";
import { dirname, join } from "node:path";
import { applicationInformationToken } from "#core/application/contracts.ts";
import type { OperatingSystem } from "#core/container/for-operating-systems.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { homeFolder } from "#desktop/main/system/base-folders.ts";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { systemLocale } from "#desktop/main/system/locale.ts";
import {
  getOperatingSystemVersionInjectionToken,
  type PlatformFacts,
  platformFactsInjectionToken,
} from "../contracts.ts";

/** The sources and the build lie at different depths below the manifest. */
const findApplicationFolder = () => dirname(findPackageJSON(".", import.meta.dirname) ?? "");

export const platformFactsInjectable = getInjectable({
  id: "platform-facts",
  injectionToken: platformFactsInjectionToken,
  causesSideEffects: true,
  instantiate: (di): PlatformFacts => {
    const { version, productName, bundledKubectlVersion } = di.inject(applicationInformationToken);

    // Only plain data may stand here, because the record is sent to windows as a message. Any
    // OSTREL_ENV other than "development", also a missing one, counts as production. An empty
    // OSTREL_INTEGRATION_TESTING_DIR becomes undefined, while SNAP counts as soon as it is set,
    // even to nothing.
    return {
      platform: process.platform as OperatingSystem,
      architecture: process.arch,
      nodeEnv: process.env.OSTREL_ENV === "development" ? "development" : "production",
      isSnapPackage: process.env.SNAP !== undefined,
      isDebugging: getDebuggerUrl() !== undefined,
      isSafeMode: createCommandLine().hasSwitch("safe-mode"),
      applicationVersion: version,
      productName,
      bundledKubectlVersion,
      commandLineArguments: process.argv.slice(2),
      resourcesFolder: join(findApplicationFolder(), "resources"),
      homeFolder: homeFolder(process.env),
      temporaryFolder: tmpdir(),
      workingFolder: process.cwd(),
      integrationTestingFolder: process.env.OSTREL_INTEGRATION_TESTING_DIR || undefined,
      operatingSystemDescription: `${type()} ${release()}`,
      locale: systemLocale(),
      timeZone: Temporal.Now.timeZoneId(),
    };
  },
});

export const getOperatingSystemVersionInjectable = getInjectable({
  id: "get-operating-system-version",
  injectionToken: getOperatingSystemVersionInjectionToken,
  causesSideEffects: true,
  // Injecting this gives the function without loading the module. The first call loads it, and
  // later calls reuse the loaded one.
  instantiate: () => async () => {
    // Loading it takes long, and few ever need it.
    const { osInfo } = await import("systeminformation");

    return (await osInfo()).release;
  },
});
