/*
 * Opens a store in main and keeps its file, the windows and main's other stores of that name in
 * line. Every change made through setModel, also one that a window requests, goes to the own model
 * first, then to the windows and the other stores, and to the file last. The stores of a name
 * share only the set of their update functions.
 */
import { make, provide } from "#core/container/injectable.ts";
import {
  enlistRequestChannelListenerInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { getSyncChannels } from "../channels.ts";
import {
  type ElectronSyncStore,
  initializeElectronSyncStoreInjectionToken,
  type SyncStoreOptions,
} from "../contracts.ts";
import { createModel } from "../model.ts";
import { openStoreFileInjectable } from "./store-file.ts";

/**
 * With `never` as parameter, updates of different models fit into one map.
 */
type Update = (model: never) => unknown;

/** Main's own stores, by name. The first of a name also answers the windows. */
export const updatesByNameInjectable = make(
  "updates-of-synced-stores-by-name",
  () => new Map<string, Set<Update>>(),
);

export const initializeElectronSyncStore = provide(
  initializeElectronSyncStoreInjectionToken,
  (di) => {
    const updatesByName = di.inject(updatesByNameInjectable);
    const openStoreFile = di.inject(openStoreFileInjectable);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);
    const enlistListener = di.inject(enlistRequestChannelListenerInjectionToken);

    return async <Model>(
      name: string,
      defaultModel: Model,
      { storePath: path, preferEncryption = false }: SyncStoreOptions,
    ): Promise<ElectronSyncStore<Model>> => {
      if (!path) {
        throw new Error("Path is required for ElectronSyncStore in main");
      }

      // Comes before anything is registered, so a store that fails to open leaves no listener
      // behind.
      const file = await openStoreFile(path, defaultModel, preferEncryption);
      const { events, get, update } = createModel(file.model as Model);
      const updates = getOrInsertWith(updatesByName, name, () => new Set());
      const channels = getSyncChannels(name);

      const setModel = async (model: Model) => {
        update(model);
        // A full disk may take long, and the next change of who knows nothing would take this one back.
        sendMessage(channels.toWindows, get());

        // The set holds this store's own update too. The model is read anew for each, as a
        // listener may have replaced it meanwhile.
        for (const updateOther of updates) {
          updateOther(get() as never);
        }

        // A listener may have changed it again.
        await file.save(get());
      };

      const stopAnswering = disposer();

      // Nothing is awaited between this check and the adding below, so two stores opened at once
      // can't both find the set empty and answer.
      if (updates.size === 0) {
        stopAnswering.push(
          enlistListener({
            channel: channels.initialize,
            handler: async () => ({ path, model: get() }),
          }),
          enlistListener({
            channel: channels.toMain,
            // The window's request settles only when the file is written, and fails if that fails.
            handler: (model) => setModel(model as Model),
          }),
        );
      }

      updates.add(update);

      return {
        path,
        events,
        getModel: get,
        setModel,
        dispose: () => {
          stopAnswering();
          updates.delete(update);
        },
      };
    };
  },
);
