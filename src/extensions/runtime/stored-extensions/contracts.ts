import { computed, observable, runInAction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getMessageOfError } from "#core/utilities/errors/errors.ts";
import { isSubWindowInjectionToken } from "#shell/sub-windows/contracts.ts";
import { whatSubWindowsRenderIsLoadingInjectionToken } from "#shell/window-messaging/contracts.ts";
import {
  extensionHeldBackAsMisbehavingId,
  extensionInstallationIsBlockedInjectionToken,
  installExtensionHereInjectionToken,
  installedExtensionsAreLoadedInjectionToken,
  showErrorOfExtensionInjectionToken,
  watchExtensionInjectionToken,
} from "../contracts.ts";

/** An extension as stores keep it. */
export type StoredExtension = {
  readonly packageJsonPath: string;
  readonly disabled?: boolean | undefined;
  /** Why a policy holds it back, as the user reads it. */
  readonly withheldBecause?: string | undefined;
  /** What it did to a window. While this is set no window loads it, whatever the policy says. */
  readonly turnedOffBecause?: string | undefined;
  /** When it did so, in milliseconds. */
  readonly turnedOffAt?: number | undefined;
};

/** Whether nobody keeps an extension from running. */
export const mayRun = ({
  disabled,
  withheldBecause,
  turnedOffBecause,
}: Omit<StoredExtension, "packageJsonPath">): boolean =>
  !disabled && !withheldBecause && !turnedOffBecause;

type StoreToLoad = {
  /** Such as "local-extension-load". */
  readonly id: string;
  /** By the names under which errors are shown. */
  readonly getExtensions: (di: Di) => Promise<ReadonlyMap<string, StoredExtension>>;
  /** What users know an extension by, such as `public extension notes`. */
  readonly describe: (di: Di, name: string) => string;
};

/** Loads the extensions that a store has at the start of each window, one after the other. */
export const getLoadingAtStartBunch = ({ id, getExtensions, describe }: StoreToLoad) => {
  const isDoneInjectable = make(`${id}-is-done`, () => observable.box(false));

  const load = async (di: Di) => {
    const extensions = await getExtensions(di);
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const isSubWindow = di.injectMany(isSubWindowInjectionToken).includes(true);

    const tell = (name: string, message: string) => {
      if (!isSubWindow) {
        di.inject(showErrorOfExtensionInjectionToken)(
          name,
          `Failed to load ${describe(di, name)}: ${message}`,
          { id: `${id}-failed:${name}` },
        );
      }
    };

    for (const name of isBlocked ? [] : [...extensions.keys()]) {
      // Much may have changed since the one before was begun.
      const extension = extensions.get(name);

      if (extension?.turnedOffBecause) {
        void di.inject(watchExtensionInjectionToken)(
          extension.packageJsonPath,
          extension.turnedOffAt,
        );
      }

      if (!extension || !mayRun(extension)) {
        continue;
      }

      try {
        const installed = await di.inject(installExtensionHereInjectionToken)(extension);

        if (!installed.isOk && installed.error.id !== extensionHeldBackAsMisbehavingId) {
          tell(name, installed.error.message);
        }
      } catch (error) {
        tell(name, getMessageOfError(error));
      }
    }
  };

  return getInjectableBunch({
    isDone: isDoneInjectable,
    areLoaded: getInjectable({
      id: `${id}-flag`,
      injectionToken: installedExtensionsAreLoadedInjectionToken,
      instantiate: (di) => {
        const isDone = di.inject(isDoneInjectable);

        return computed(() => isDone.get());
      },
    }),
    isLoading: getInjectable({
      id: `${id}-is-under-way`,
      injectionToken: whatSubWindowsRenderIsLoadingInjectionToken,
      instantiate: (di) => {
        const isDone = di.inject(isDoneInjectable);

        return computed(() => !isDone.get());
      },
    }),
    loadAtStart: getInjectable({
      id,
      injectionToken: afterApplicationIsLoadedInjectionToken,
      instantiate: (di) => ({
        run: () => {
          di.inject(withOrphanPromiseForInjectionToken)(id)(() =>
            load(di).finally(() => runInAction(() => di.inject(isDoneInjectable).set(true))),
          )();
        },
      }),
    }),
  });
};
