import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Logger } from "#core/logging/contracts.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import type { Disposer, MaybePromise } from "#core/utilities/values/types.ts";
import type { ConfigurationFileModel, PersistentStorageOptions, StoredState } from "./contracts.ts";

// What main and windows do each in their own way.

/** Reads the file of a store. One that is missing is empty. */
export const getConfigurationFileModelInjectable = getServiceInjectionToken<
  MaybePromise<(path: string, options: PersistentStorageOptions) => ConfigurationFileModel>
>("get-configuration-file-model");

/** The contents of the files that main has opened, by their paths. */
export const configurationFilesChannel = getRequestChannel<
  void,
  Readonly<Record<string, StoredState>>
>("configuration-files");

export type LoadedStore = {
  readonly file: ConfigurationFileModel;
  /** The state of the model, as plain data. */
  readonly read: () => StoredState;
  /** Puts a state into the model, unless it is there already. */
  readonly apply: (state: StoredState) => void;
  readonly logger: Logger;
};

/** Keeps a store in line with the other processes, until it is stopped. Nothing is pending then. */
export const startSyncingInjectionToken = getServiceInjectionToken<
  (store: LoadedStore) => Disposer
>("start-syncing-of-persistent-storage");
