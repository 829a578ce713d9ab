import { setImmediate } from "node:timers/promises";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
// biome-ignore lint/plugin: the processes meet here
import { fsWindowFeature } from "#storage/file-system/page/feature.ts";
import { openSecretStoreInjectionToken, type SecretStore } from "#storage/secrets/contracts.ts";
import { startMainWithWindows } from "#testing/main/connected-processes.ts";
import { substitute } from "#testing/overrides.ts";
import { recordLog } from "#testing/record-log.ts";
// biome-ignore lint/plugin: the processes meet here
import { persistedStateForRendererFeature } from "../page/feature.ts";
import { persistedStateForMainFeature } from "./feature.ts";
import { onExitOfProcessInjectable } from "./write-values.ts";

/** Delivers what is sent piece by piece. `random` decides which connection is next; each keeps its order. */
const createDelivery = (random: () => number) => {
  const waitingByConnection = new Map<object, (() => void)[]>();
  let isDelivering = false;

  const deliverAll = async () => {
    isDelivering = true;

    let waiting: readonly (() => void)[][];

    do {
      await setImmediate();
      waiting = [...waitingByConnection.values()].filter((pieces) => pieces.length > 0);
      waiting[Math.floor(random() * waiting.length)]?.shift()?.();
    } while (waiting.length > 0);

    isDelivering = false;
  };

  return {
    deliver: (connection: object, arrive: () => void) => {
      getOrInsertWith(waitingByConnection, connection, () => []).push(arrive);

      if (!isDelivering) {
        void deliverAll();
      }
    },

    /** Resolves once nothing is under way. */
    settle: async () => {
      do {
        await setImmediate();
      } while (isDelivering);
    },
  };
};

/**
 * Main, and windows that can be opened, with persisted state in a folder. `random` (from 0 to 1) decides in
 * which order things happen that different processes do.
 */
export const startProcesses = async ({
  userData,
  features = [],
  windowFeatures = [],
  random = () => 0,
  hasOwnProcess = false,
  openSecretStore = async () => undefined,
}: {
  readonly userData: string;
  /** For all processes. */
  readonly features?: readonly Feature[];
  readonly windowFeatures?: readonly Feature[];
  readonly random?: () => number;
  readonly hasOwnProcess?: boolean;
  readonly openSecretStore?: () => Promise<SecretStore | undefined>;
}) => {
  const logged: string[] = [];
  const { deliver, settle } = createDelivery(random);

  const { main, openWindow } = await startMainWithWindows(
    [persistedStateForMainFeature, ...features],
    {
      deliver,
      prepare: (di) => {
        substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
        recordLog(di, logged);
        substitute(di, openSecretStoreInjectionToken, openSecretStore);

        if (!hasOwnProcess) {
          substitute(di, onExitOfProcessInjectable, () => {});
        }
      },
    },
  );

  return {
    main,
    /** The warnings and errors of all processes. */
    logged,

    openWindow: () =>
      openWindow([
        fsWindowFeature,
        persistedStateForRendererFeature,
        ...features,
        ...windowFeatures,
      ]),

    settle,

    /** Closes main once all that the windows have sent is there. */
    close: async () => {
      await settle();
      await main.inject(closeApplicationInjectionToken)();
    },
  };
};
