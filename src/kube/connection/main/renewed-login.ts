import { stat } from "node:fs/promises";
import { dirname } from "node:path";
import { isEqual } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import { loadValidatedConfigFromFileInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { findNamedFiles } from "./paths-in-kubeconfig.ts";

/** In milliseconds. */
const pauseBetweenLooks = 2_000;

const describeFile = (path: string) =>
  stat(path).then(
    ({ mtimeMs, size, ino }) => `${mtimeMs} ${size} ${ino}`,
    () => "missing",
  );

const describeFiles = (paths: readonly string[]) => Promise.all(paths.map(describeFile));

/** Waits until the user's login at a cluster is another in his files. Tells whether it is, or the signal has aborted. */
export const waitForRenewedLoginInjectable = getInjectable({
  id: "wait-for-renewed-login",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId);
    const loadConfig = di.inject(loadValidatedConfigFromFileInjectionToken);
    const delay = di.inject(delayInjectionToken);

    /** Much else may change in a kubeconfig, and each try may ask the user to log in somewhere. */
    const readLogin = async () => {
      const { kubeConfigPath = "", contextName = "" } = cluster.get() ?? {};
      const config = await loadConfig(kubeConfigPath, contextName);

      if (!config.isOk) {
        // Whoever writes it may not be done yet.
        return undefined;
      }

      const { user } = config.value.user;
      const files = findNamedFiles(user, dirname(kubeConfigPath));

      return { user, files, states: await describeFiles(files) };
    };

    return async (signal: AbortSignal): Promise<boolean> => {
      const refused = await readLogin();
      let seen: readonly string[] | undefined;

      while (!signal.aborted) {
        const states = await describeFiles([
          cluster.get()?.kubeConfigPath ?? "",
          ...(refused?.files ?? []),
        ]);
        const login = isEqual(states, seen) ? undefined : await readLogin();

        if (login && !isEqual(login, refused)) {
          return true;
        }

        seen = states;
        await delay(pauseBetweenLooks, signal);
      }

      return false;
    };
  },
});
