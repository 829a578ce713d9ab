/*
 * Keeps, by package.json path, whether an extension ended up enabled, failed, incompatible or
 * corrupted, and lets observers follow that. Two observable maps hold the state: the writer
 * changes both within one action, and a computed value joins them, so that a reader doesn't see a
 * new status beside an old message.
 */
import { comparer, computed, observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import {
  type ExtensionRuntimeStatus,
  extensionRuntimeStatusInjectionToken,
  type InstallationError,
} from "../contracts.ts";
import { extensionHasUnfitRangeId } from "./installation-errors.ts";

export const extensionStatusMapInjectable = make("extension-status-map", () =>
  observable.map<string, ExtensionRuntimeStatus["status"]>(),
);

export const extensionErrorMessageMapInjectable = make("extension-error-message-map", () =>
  observable.map<string, string>(),
);

/**
 * Corruption comes first: an error with the unfit-range id whose payload also causes corruption
 * still gives "corrupted".
 */
const getStatusOf = ({ id, payload }: InstallationError) => {
  if (payload.causesCorruption) {
    return "corrupted";
  }

  return id === extensionHasUnfitRangeId ? "incompatible" : "failed";
};

/** Keeps what became of the latest installation of each extension. */
export const statusWriterInjectable = make("extension-status-writer", (di) => {
  const statuses = di.inject(extensionStatusMapInjectable);
  const messages = di.inject(extensionErrorMessageMapInjectable);

  return {
    success: (packageJsonPath: string) =>
      runInAction(() => {
        statuses.set(packageJsonPath, "enabled");
        // Without this, the message of an earlier failure would stay beside "enabled".
        messages.delete(packageJsonPath);
      }),
    failure: (packageJsonPath: string, error: InstallationError) =>
      runInAction(() => {
        statuses.set(packageJsonPath, getStatusOf(error));
        messages.set(packageJsonPath, error.message);
      }),
    forget: (packageJsonPath: string) =>
      runInAction(() => {
        statuses.delete(packageJsonPath);
        messages.delete(packageJsonPath);
      }),
  };
});

export const extensionRuntimeStatusInjectable = provide(
  extensionRuntimeStatusInjectionToken,
  (di) => {
    const statuses = di.inject(extensionStatusMapInjectable);
    const messages = di.inject(extensionErrorMessageMapInjectable);

    // Each call makes a computed of its own. The object in it is built anew each time, so only the
    // structural comparison keeps observers quiet when the same status and message are set again.
    return (packageJsonPath) =>
      computed(
        () => {
          const status = statuses.get(packageJsonPath);

          return status && { status, errorMessage: messages.get(packageJsonPath) };
        },
        { equals: comparer.structural },
      );
  },
);
