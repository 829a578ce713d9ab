import { observable, runInAction } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { TypedEventEmitter } from "#core/utilities/events/event-emitter.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

// Small models, each in a file of its own, that main can encrypt. They are the same in every process.

export const modelUpdateEventName = "modelUpdate";

export type ElectronSyncStore<Model> = {
  readonly path: string;
  readonly getModel: () => Model;
  /** Takes the model at once. Settles when main has written it and told the other processes. */
  readonly setModel: (model: Model) => Promise<void>;
  /** Tells of every new model, wherever it comes from. */
  readonly events: TypedEventEmitter<{ readonly [modelUpdateEventName]: readonly [model: Model] }>;
  readonly dispose: () => void;
};

export type SyncStoreOptions = {
  /** Only main needs it: windows follow its store of that name. */
  readonly storePath?: string | undefined;
  /** Encrypts the file if the user has a keyring. A new file is not even made without one. */
  readonly preferEncryption?: boolean;
};

export type InitializeElectronSyncStore = <Model>(
  name: string,
  defaultModel: Model,
  options: SyncStoreOptions,
) => Promise<ElectronSyncStore<Model>>;

export const initializeElectronSyncStoreInjectionToken =
  getServiceInjectionToken<InitializeElectronSyncStore>("initialize-electron-sync-store");

/** The base of stores that offer their model field by field. */
export class OstrelSyncStore<Model> {
  readonly store: ElectronSyncStore<Model>;

  constructor(store: ElectronSyncStore<Model>) {
    this.store = store;
  }

  get path(): string {
    return this.store.path;
  }

  update(model: Model): Promise<void> {
    return this.store.setModel(model);
  }

  dispose(): void {
    this.store.dispose();
  }
}

/** A store whose fields can be observed: `get token() { return this.model.token; }` */
export class ObservableSyncStore<Model extends object> extends OstrelSyncStore<Model> {
  private readonly latest;
  private readonly stopFollowing: Disposer;

  constructor(store: ElectronSyncStore<Model>) {
    super(store);
    this.latest = observable.box(store.getModel(), { deep: false });
    this.stopFollowing = store.events.on(modelUpdateEventName, (model) =>
      runInAction(() => this.latest.set(model)),
    );
  }

  protected get model(): Model {
    return this.latest.get();
  }

  protected change(fields: Partial<Model>): Promise<void> {
    return this.update({ ...this.store.getModel(), ...fields });
  }

  override dispose(): void {
    this.stopFollowing();
    super.dispose();
  }
}

/**
 * Declares a store, to be opened in each process:
 *
 *     const initializeTokenStore = getStoreInitializer("auth-token-store", noTokens, TokenStore);
 *     const store = await initializeTokenStore(
 *       di.inject(initializeElectronSyncStoreInjectionToken),
 *       { storePath, preferEncryption: true },
 *     );
 */
export const getStoreInitializer =
  <Model, Store>(
    name: string,
    defaultModel: Model,
    StoreClass: new (store: ElectronSyncStore<Model>) => Store,
    defaultOptions: SyncStoreOptions = {},
  ) =>
  async (initialize: InitializeElectronSyncStore, options: SyncStoreOptions = {}): Promise<Store> =>
    new StoreClass(await initialize(name, defaultModel, { ...defaultOptions, ...options }));
