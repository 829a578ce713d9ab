import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { showErrorOfExtensionInjectionToken } from "#extensions/runtime/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import type { InstallationPhase, InstalledPublicExtension } from "../installed-extension.ts";
import { getPathOfVersionInjectable, listVersionsInjectable } from "../versions-on-disk.ts";

export const persistedPublicExtensionsInjectable = make("persisted-public-extensions", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["installed-extensions", "public"],
    observable.map<string, InstalledPublicExtension>([], { deep: false }),
    isObject,
    // Their folders would be removed with a list that has been lost. None runs that the user may have turned off.
    async (extensions) => {
      const getPath = di.inject(getPathOfVersionInjectable);
      const versions = await di.inject(listVersionsInjectable)();
      const found = await Promise.all(
        versions.map(async (named) => ({
          ...named,
          packageJsonPath: await getPath(named),
          pushed: false,
          disabled: true,
        })),
      );
      runInAction(() => extensions.replace(found.map((extension) => [extension.name, extension])));
    },
  ),
);

/** The installed extensions by name, the same in every window and after a restart. */
export const installedPublicExtensionsStateInjectable = make(
  "installed-public-extensions-state",
  (di) => di.inject(persistedPublicExtensionsInjectable).promise(),
);

export const persistInstalledPublicExtensionInjectable = make(
  "persist-installed-public-extension",
  (di) =>
    async (extension: InstalledPublicExtension): Promise<void> => {
      const extensions = await di.inject(installedPublicExtensionsStateInjectable);
      runInAction(() => extensions.set(extension.name, extension));
    },
);

export const forgetInstalledPublicExtensionInjectable = make(
  "forget-installed-public-extension",
  (di) =>
    async (name: string): Promise<void> => {
      const extensions = await di.inject(installedPublicExtensionsStateInjectable);
      runInAction(() => extensions.delete(name));
    },
);

type PhaseOfExtension = {
  readonly phase: InstallationPhase;
  readonly version?: string | undefined;
};

/** The phases of what this window is doing to extensions, by name. */
export const installationPhasesInjectable = make("public-extension-installation-phases", () =>
  observable.map<string, PhaseOfExtension>([], { deep: false }),
);

/** Says what is being done to an extension: nothing any more where no phase is given. */
export const setInstallationPhaseInjectable = make(
  "set-public-extension-installation-phase",
  (di) => {
    const phases = di.inject(installationPhasesInjectable);

    return (name: string, phase?: InstallationPhase, version?: string): void =>
      runInAction(() => {
        if (phase) {
          phases.set(name, { phase, version });
        } else {
          phases.delete(name);
        }
      });
  },
);

type InstallationFailure = { readonly message: string; readonly version?: string | undefined };

/** The latest of each extension, until one goes well. */
export const installationFailuresInjectable = make("public-extension-installation-failures", () =>
  observable.map<string, InstallationFailure>([], { deep: false }),
);

export const reportInstallationFailureInjectable = make(
  "report-public-extension-installation-failure",
  (di) =>
    (name: string, message: string, notificationId: string, version?: string): void => {
      runInAction(() => di.inject(installationFailuresInjectable).set(name, { message, version }));
      di.inject(showErrorOfExtensionInjectionToken)(name, message, { id: notificationId });
    },
);
