import { onTestFinished } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { entityAggregatorMainFeature } from "#kube/entities/main/feature.ts";
// biome-ignore lint/plugin: the two processes meet here
import { entityAggregatorRendererFeature } from "#kube/entities/page/feature.ts";
// biome-ignore lint/plugin: only here it has nothing to try
import { testProxyInjectable } from "#kube/internal-proxy/main/test-proxy.ts";
import { userPreferencesMainFeature } from "#settings/user-preferences/main/feature.ts";
// biome-ignore lint/plugin: the two processes meet here
import { persistentStorageRendererFeature } from "#storage/configuration-stores/page/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { persistedStateForMainFeature } from "#storage/persisted-state/main/feature.ts";
// biome-ignore lint/plugin: the two processes meet here
import { persistedStateForRendererFeature } from "#storage/persisted-state/page/feature.ts";
import { substitute } from "../overrides.ts";
import { connectProcesses } from "./connected-processes.ts";

/** Main and a window with all that features about clusters stand on. The folder is that of the user's data. */
export const connectClusterProcesses = async ({
  folder,
  main,
  window,
  prepare = noop,
}: {
  readonly folder: string;
  readonly main: readonly Feature[];
  readonly window: readonly Feature[];
  readonly prepare?: (di: Container) => void;
}) => {
  const processes = await connectProcesses({
    main: [
      fsMainFeature,
      userPreferencesMainFeature,
      persistedStateForMainFeature,
      entityAggregatorMainFeature,
      ...main,
    ],
    window: [
      persistentStorageRendererFeature,
      persistedStateForRendererFeature,
      entityAggregatorRendererFeature,
      ...window,
    ],
    prepare: (di) => {
      substitute(di, directoryForUserDataInjectionToken, Promise.resolve(folder));

      // Nobody serves the address of clusters here.
      if (di.hasRegistrations(testProxyInjectable)) {
        di.override(testProxyInjectable, () => ({ run: noop }));
      }

      prepare(di);
    },
  });

  // Until then files are still written.
  onTestFinished(() => processes.main.inject(closeApplicationInjectionToken)());

  return processes;
};
