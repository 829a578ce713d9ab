import { provide } from "#core/container/injectable.ts";
import {
  enlistMessageChannelListenerInjectionToken,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { getSyncChannels } from "../channels.ts";
import { type ElectronSyncStore, initializeElectronSyncStoreInjectionToken } from "../contracts.ts";
import { createModel } from "../model.ts";
import { retryForAMinute } from "../retry.ts";

/** A window follows main's store of the name, and waits for it if it isn't there yet. */
export const initializeElectronSyncStore = provide(
  initializeElectronSyncStoreInjectionToken,
  (di) => {
    const request = di.inject(requestFromChannelInjectionToken);
    const enlistListener = di.inject(enlistMessageChannelListenerInjectionToken);

    return async <Model>(name: string): Promise<ElectronSyncStore<Model>> => {
      const channels = getSyncChannels(name);
      const { path, model } = await retryForAMinute(() => request(channels.initialize));
      const { events, get, update } = createModel(model as Model);
      let ownChangesUnderWay = 0;
      /** Of this window, or of main. */
      let latest = model as Model;

      // What main tells before it answers may be older than the own change. Only the last of it counts.
      const takeOver = () => {
        if (ownChangesUnderWay === 0) {
          update(latest);
        }
      };

      return {
        path,
        events,
        getModel: get,
        setModel: async (next) => {
          latest = next;
          update(next);
          ownChangesUnderWay += 1;

          try {
            // A listener may have changed it again.
            await request(channels.toMain, get());
          } finally {
            ownChangesUnderWay -= 1;
            takeOver();
          }
        },
        dispose: enlistListener({
          channel: channels.toWindows,
          handler: (next) => {
            latest = next as Model;
            takeOver();
          },
        }),
      };
    };
  },
);
