import { userInfo } from "node:os";
import { once } from "es-toolkit";
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getComputedChannelObserverInjectable } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  type EnvironmentVariables,
  environmentVariableAccessInjectionToken,
  environmentVariablesInjectionToken,
  isSnapPackageInjectable,
  platformFactsInjectionToken,
} from "#core/platform/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { unionPATHs } from "#core/utilities/shells/environment.ts";
import { userPreferencesPersistentStorageInjectable } from "#settings/user-preferences/contracts.ts";
import {
  computeShellEnvironmentInjectable,
  environmentVariablesChannel,
  shellSyncFailedChannel,
  userShellInjectionToken,
  waitForShellEnvironmentInjectable,
  waitForShellEnvironmentInjectionToken,
} from "../contracts.ts";
import { toUtf8Locale } from "../locale.ts";

/** The environment that programs inherit which are started without one of their own. */
export const ownEnvironmentInjectable = getInjectable({
  id: "own-environment",
  causesSideEffects: true,
  instantiate: () => process.env,
});

/** The shell that the user's account has, where nothing else tells it. */
export const accountShellInjectable = getInjectable({
  id: "account-shell",
  causesSideEffects: true,
  instantiate: () => () => userInfo().shell,
});

/** Hands the environment of the user's shell to all that the application starts. Tells whether it could. */
export const syncShellEnvironmentInjectable = make("sync-shell-environment", (di) => {
  const { info, debug, error: logError } = di.inject(loggerInjectionToken);
  const userShell = di.inject(userShellInjectionToken);
  const access = di.inject(environmentVariableAccessInjectionToken);
  const ownEnvironment = di.inject(ownEnvironmentInjectable);

  return async (): Promise<boolean> => {
    info("\u{1F41A} Syncing shell environment");
    const shellPath = userShell.get();
    const computed = await di.inject(computeShellEnvironmentInjectable)(shellPath);

    if (!computed.isOk) {
      logError(`[SHELL-SYNC]: ${computed.error}`);
      di.inject(sendMessageToChannelInjectionToken)(shellSyncFailedChannel, { shellPath });

      return false;
    }

    if (!computed.value) {
      debug("[SHELL-SYNC]: No environment variables received from shell; skipping sync.");

      return false;
    }

    const { locale } = di.inject(platformFactsInjectionToken);
    const environment: EnvironmentVariables = {
      ...computed.value,
      LANG: toUtf8Locale(computed.value.LANG, locale),
    };

    if (!di.inject(isSnapPackageInjectable)) {
      const { PATH, Path } = access.getAll().get();
      ownEnvironment.PATH = unionPATHs(environment.PATH, environment.Path, PATH, Path);
    }

    access.update({ ...(ownEnvironment as EnvironmentVariables), ...environment });
    info(`[SHELL-SYNC]: Synced shell env at ${new Date().toISOString()}`);

    return true;
  };
});

export const waitForShellEnvironment = implement(waitForShellEnvironmentInjectable, (di) =>
  once(async () => {
    const access = di.inject(environmentVariableAccessInjectionToken);
    const accountShell = di.inject(accountShellInjectable)();

    if (!access.get("SHELL").get() && accountShell) {
      access.update({ SHELL: accountShell });
    }

    try {
      // The user may have chosen another shell.
      await (await di.inject(userPreferencesPersistentStorageInjectable)).waitUntilInitialized;
      await di.inject(syncShellEnvironmentInjectable)();
    } catch (error) {
      di.inject(loggerInjectionToken).error("[SHELL-SYNC]: Shell sync failed", error);
    }
  }),
);

/** The start does not wait for it. */
export const startSyncOfShellEnvironmentInjectable = getInjectable({
  id: "start-sync-of-shell-environment",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  instantiate: (di) => ({
    run: () => {
      void di.inject(waitForShellEnvironmentInjectionToken)();
    },
  }),
});

export const provideEnvironmentVariablesInjectable = getComputedChannelObserverInjectable(
  environmentVariablesChannel,
  (di) => di.inject(environmentVariablesInjectionToken),
);
