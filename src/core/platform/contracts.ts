import type { IComputedValue } from "mobx";
import type { Injectable2 } from "#core/container/alias.ts";
import type { OperatingSystem } from "#core/container/for-operating-systems.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  getInjectionToken2,
  getServiceInjectionToken,
  type InjectionToken2,
} from "#core/container/injection-token.ts";
import type { buildSettings } from "./build-settings.ts";

/**
 * The facts about the computer and the application that never change. A page can't find them out, so main
 * hands them to every window before anything else runs there.
 */
export type PlatformFacts = {
  readonly platform: OperatingSystem;
  /** "x64", "arm64" */
  readonly architecture: string;
  /** "production" as built, "development" with `OSTREL_ENV=development`, "test" in containers of tests. */
  readonly nodeEnv: "production" | "development" | "test";
  /** Whether the application runs as a snap package of Linux. */
  readonly isSnapPackage: boolean;
  /** Whether a debugger can attach to main. */
  readonly isDebugging: boolean;
  /** Whether the application was started with `--safe-mode`: without extensions. */
  readonly isSafeMode: boolean;
  readonly applicationVersion: string;
  readonly productName: string;
  readonly bundledKubectlVersion: string;
  /** What the application was started with, without the program itself. */
  readonly commandLineArguments: readonly string[];
  /** Where the programs of others lie that come with the application. */
  readonly resourcesFolder: string;
  readonly homeFolder: string;
  readonly temporaryFolder: string;
  /** What relative paths begin at. */
  readonly workingFolder: string;
  /** Takes the place of the system's folder for application data: `OSTREL_INTEGRATION_TESTING_DIR`. */
  readonly integrationTestingFolder: string | undefined;
  /** "Linux 6.8.0" */
  readonly operatingSystemDescription: string;
  /** "en-US" */
  readonly locale: string;
  /** "Europe/Berlin" */
  readonly timeZone: string;
};

export const platformFactsInjectionToken =
  getServiceInjectionToken<PlatformFacts>("platform-facts");

/** A fact by itself, on a token when it has one. */
export const getFactInjectable = <Fact>(
  id: string,
  read: (facts: PlatformFacts) => Fact,
  injectionToken?: InjectionToken2<() => Fact>,
): Injectable2<() => Fact> =>
  getInjectable2({
    id,
    ...(injectionToken && { injectionToken }),
    consumptions: [platformFactsInjectionToken],
    instantiate: (di) => {
      const getFacts = di.inject(platformFactsInjectionToken);

      return () => read(getFacts());
    },
  });

export const platformInjectionToken = getServiceInjectionToken<OperatingSystem>("platform");
export const isMacInjectable = getFactInjectable("is-mac", (facts) => facts.platform === "darwin");
export const isWindowsInjectionToken = getServiceInjectionToken<boolean>("is-windows");
export const isLinuxInjectable = getFactInjectable(
  "is-linux",
  (facts) => facts.platform === "linux",
);
export const processArchInjectable = getFactInjectable(
  "process-arch",
  (facts) => facts.architecture,
);

/** The names that the folders of shipped programs have. */
export const normalizedPlatformInjectable = getFactInjectable("normalized-platform", (facts) =>
  facts.platform === "win32" ? "windows" : facts.platform,
);
export const normalizedPlatformArchitectureInjectable = getFactInjectable(
  "normalized-platform-architecture",
  (facts) => facts.architecture,
);

export const nodeEnvInjectionToken = getServiceInjectionToken<PlatformFacts["nodeEnv"]>("node-env");
export const isProductionInjectable = getFactInjectable(
  "is-production",
  (facts) => facts.nodeEnv === "production",
);
export const isDevelopmentInjectionToken = getServiceInjectionToken<boolean>("is-development");
export const isSnapPackageInjectable = getFactInjectable(
  "is-snap-package",
  (facts) => facts.isSnapPackage,
);
export const isDebuggingInjectable = getFactInjectable(
  "is-debugging",
  (facts) => facts.isDebugging,
);
export const isSafeModeInjectionToken = getServiceInjectionToken<boolean>("is-safe-mode");

export const applicationVersionInjectionToken =
  getServiceInjectionToken<string>("application-version");
export const appNameInjectable = getFactInjectable("app-name", (facts) => facts.productName);
export const productNameInjectable = getFactInjectable(
  "product-name",
  (facts) => facts.productName,
);
export const bundledKubectlVersionInjectable = getFactInjectable(
  "bundled-kubectl-version",
  (facts) => facts.bundledKubectlVersion,
);

/** The version up to which the migrations of configuration stores run. */
export const storeMigrationVersionInjectable = getFactInjectable(
  "store-migration-version",
  (facts) => facts.applicationVersion,
);

/** The name that the application's own requests go by. */
export const appUserAgentInjectionToken = getServiceInjectionToken<string>("app-user-agent");
export const operatingSystemDescriptionInjectionToken = getServiceInjectionToken<string>(
  "operating-system-description",
);

/** The version that users know their system by: "15.1", "24.04". Only in main. */
export const getOperatingSystemVersionInjectionToken = getServiceInjectionToken<
  () => Promise<string>
>("get-operating-system-version");

export const currentTimezoneInjectable = getFactInjectable(
  "current-timezone",
  (facts) => facts.timeZone,
);
export const commandLineArgumentsInjectable = getFactInjectable(
  "command-line-arguments",
  (facts) => facts.commandLineArguments,
);
export const ostrelResourcesDirInjectable = getFactInjectable(
  "ostrel-resources-dir",
  (facts) => facts.resourcesFolder,
);
export const tempDirectoryPathInjectable = getFactInjectable(
  "temp-directory-path",
  (facts) => facts.temporaryFolder,
);
export const directoryForIntegrationTestingInjectable = getFactInjectable(
  "directory-for-integration-testing",
  (facts) => facts.integrationTestingFolder,
);

/** `getPlatformSpecificBinaryName("kubectl")` gives "kubectl.exe" on Windows. */
export const getPlatformSpecificBinaryNameInjectable = getFactInjectable(
  "get-platform-specific-binary-name",
  (facts) => (name: string) => (facts.platform === "win32" ? `${name}.exe` : name),
);

export type EnvironmentVariables = Readonly<Record<string, string>>;

/** The environment that the application's programs get. In windows it is a copy of main's. */
export const environmentVariablesInjectionToken =
  getServiceInjectionToken<IComputedValue<EnvironmentVariables>>("environment-variables");

/** `di.inject(environmentVariableInjectionToken2)("PATH").get()` */
export const environmentVariableInjectionToken2 = getInjectionToken2<
  (name: string) => IComputedValue<string | undefined>
>({ id: "environment-variable-2", cardinality: "one" })();

export const environmentVariableAccessInjectionToken = getServiceInjectionToken<{
  readonly get: (name: string) => IComputedValue<string | undefined>;
  readonly getAll: () => IComputedValue<EnvironmentVariables>;
  /** Sets the given variables and keeps the others. */
  readonly update: (variables: EnvironmentVariables) => void;
}>("environment-variable-access");

/** Addresses and keys that a build is made with. They stand in `package.json`, under `config.settings`. */
export type BuildSettingName = keyof typeof buildSettings;

/**
 * A build setting, which an environment variable of its name replaces. What an empty one is about stays silent:
 * no request, no timer, no button.
 */
export const buildSettingInjectionToken = getInjectionToken2<(name: BuildSettingName) => string>({
  id: "build-setting",
  cardinality: "one",
})();
