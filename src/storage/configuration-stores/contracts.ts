import {
  getInjectionToken2,
  getServiceInjectionToken,
  type Token,
} from "#core/container/injection-token.ts";
import { getMessageChannel, getMessageChannelToMain } from "#core/messaging/contracts.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

/** The content of a file. Anybody may have written it: check a value before you trust its form. */
export type StoredState = Readonly<Record<string, unknown>>;

/**
 * A configuration file as its migrations see it. Keys are dotted paths ("preferences.shell"), unless the
 * store takes them literally. Every change rewrites the file, which only main does.
 */
export type ConfigurationFileModel = {
  readonly path: string;
  readonly store: StoredState;
  readonly get: (key: string) => unknown;
  readonly set: (key: string, value: unknown) => void;
  readonly delete: (key: string) => void;
  readonly has: (key: string) => boolean;
  readonly clear: () => void;
};

/** Brings the file of a store from an older version to this one, or from those of a range. */
export type PersistentStorageMigration = {
  readonly version: string;
  readonly run: (file: ConfigurationFileModel) => void;
};

/** All migrations of a store, by version and in order. */
export type PersistentStorageMigrations = Readonly<
  Record<string, PersistentStorageMigration["run"]>
>;

export type PersistentStorageOptions = {
  /** The file's name without ".json". */
  readonly configName: string;
  /** The version up to which migrations run. */
  readonly projectVersion: string;
  readonly migrations: PersistentStorageMigrations;
  /** Puts a state into the model: what the file holds, or what another process has changed. */
  readonly fromStore: (state: StoredState) => void;
  /** Reads the model. Called reactively, so that every change is followed. */
  readonly toJSON: () => object;
  /** Takes the place of a damaged file, where the defaults would allow what the user may have forbidden. */
  readonly contentWhenDamaged?: StoredState;
  /** The user-data folder unless given. */
  readonly cwd?: string;
  /** True unless given. */
  readonly accessPropertiesByDotNotation?: boolean;
  /**
   * Told of a migration that failed, whose changes are undone. The store then loads all the same, and the
   * migration is tried again at the next start. Without it, loading fails.
   */
  readonly onFailedMigration?: (error: Error) => void;
};

/** A model that is kept in a file, and the same in every process. */
export type PersistentStorage = {
  /** To be called once in every process. */
  readonly loadAndStartSyncing: () => void;
  /** Resolves once that is done. It never does when loading fails: wait for it with a time limit. */
  readonly waitUntilInitialized: Promise<void>;
};

/**
 * Keeps a model in `<configName>.json`:
 *
 *     const createPersistentStorage = await di.inject(createPersistentStorageInjectable);
 *     const storage = createPersistentStorage({
 *       configName: "ostrel-user-store",
 *       projectVersion: di.inject(storeMigrationVersionInjectable),
 *       migrations: await di.inject(persistentStorageMigrationsInjectable, someMigrationInjectionToken),
 *       fromStore: ({ preferences }) => …,
 *       toJSON: () => ({ preferences: … }),
 *     });
 */
export const createPersistentStorageInjectable = getServiceInjectionToken<
  Promise<(options: PersistentStorageOptions) => PersistentStorage>
>("create-persistent-storage");

export type MigrationToken = Token<() => MaybePromise<PersistentStorageMigration>>;

/** Gathers the migrations that are registered on a store's own token. */
export const persistentStorageMigrationsInjectable = getInjectionToken2<
  (token: MigrationToken) => Promise<PersistentStorageMigrations>
>({ id: "persistent-storage-migrations", cardinality: "one" })();

/** How processes tell each other of a store's new state. */
export type SyncMessage = {
  /** That of the file: it tells the stores apart. */
  readonly path: string;
  readonly state: StoredState;
  /** The state that the sender's changes were made to. Without it, `state` counts as a whole. */
  readonly base?: StoredState;
  /** By which a window knows the answer to its message. */
  readonly id?: string;
  /**
   * The ids of the messages whose changes are in the state that main tells. There are none when main has
   * just loaded the store: it has not heard what windows told before.
   */
  readonly answeredIds?: readonly string[] | undefined;
};

export const legacyStoreSyncMainChannel = getMessageChannelToMain<SyncMessage>("store-sync-main");
export const legacyStoreSyncRendererChannel = getMessageChannel<SyncMessage>("store-sync-renderer");
