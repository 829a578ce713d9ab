import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getComputedChannel, getMessageChannel } from "#core/messaging/contracts.ts";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// An application that was started from the desktop does not have what the user's shell sets up: his PATH,
// his locale, the variables of his tools. So main asks his login shell for it.

/** The path of the shell that the user works with: the one he has set, or else his own. */
export const userShellInjectionToken =
  getServiceInjectionToken<IComputedValue<string>>("user-shell");

/** Gives the environment after a login, or nothing where there are no login shells. Only in main. */
export const computeShellEnvironmentInjectable = getServiceInjectionToken<
  (shellPath: string) => Promise<Result<EnvironmentVariables | undefined, string>>
>("compute-shell-environment");

/**
 * Resolves once the application's environment is that of the user's shell, or it is clear that it won't be.
 * Wait for it before you start what the user has installed.
 */
export const waitForShellEnvironmentInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "wait-for-shell-environment",
);
export const waitForShellEnvironmentInjectable = getSharedFunction(
  "wait-for-shell-environment",
  waitForShellEnvironmentInjectionToken,
);

/** Main's environment, for windows to follow. */
export const environmentVariablesChannel = getComputedChannel<EnvironmentVariables>(
  "environment-variables-channel",
);

/** Tells windows which shell did not give its environment. */
export const shellSyncFailedChannel = getMessageChannel<{ readonly shellPath: string }>(
  "shell-sync-failed-channel",
);
