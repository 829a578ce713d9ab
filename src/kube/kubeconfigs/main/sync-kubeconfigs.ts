/*
 * Keeps one watcher for each path that the user has named and one for the application's own folder
 * of kubeconfigs, and merges what they find. A shared observable map from path to watcher connects
 * the parts: the job that runs on load adds and removes its entries, and two computed lists follow
 * it. Duplicates are dropped in those lists, not in the watchers.
 */
import { uniqBy } from "es-toolkit";
import { autorun, computed, observable, runInAction } from "mobx";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForKubeConfigsInjectionToken } from "#core/application-paths/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { involveInGracefulCloseOfApplicationInjectionToken } from "#core/graceful-close/contracts.ts";
import { syncKubeconfigEntriesInjectable } from "#settings/user-preferences/contracts.ts";
import {
  discoveredLocalKubeConfigsInjectionToken,
  unreadableLocalKubeconfigsInjectionToken,
} from "../contracts.ts";
import { type WatchedKubeconfigs, watchKubeconfigsInjectable } from "./watch-kubeconfigs.ts";

/**
 * The map is shallow: MobX notices that a watcher comes or goes, but leaves the watcher object
 * itself as it is.
 */
export const watchedKubeconfigsInjectable = make("watched-kubeconfigs", () =>
  observable.map<string, WatchedKubeconfigs>([], { deep: false }),
);

/** A file that is named by itself and lies in a named folder, too, gives its contexts once. */
export const discoveredLocalKubeConfigsInjectable = provide(
  discoveredLocalKubeConfigsInjectionToken,
  (di) => {
    const watched = di.inject(watchedKubeconfigsInjectable);

    return computed(() =>
      uniqBy(
        [...watched.values()].flatMap(({ source }) => source.get()),
        ({ id }) => id,
      ),
    );
  },
);

export const unreadableLocalKubeconfigsInjectable = provide(
  unreadableLocalKubeconfigsInjectionToken,
  (di) => {
    const watched = di.inject(watchedKubeconfigsInjectable);

    // The key joins path and context, as in "/a/config#dev", or "/a/config#" for a problem of the
    // file as a whole. Of several problems with the same key the first is kept.
    return computed(() =>
      uniqBy(
        [...watched.values()].flatMap(({ unreadable }) => unreadable.get()),
        ({ filePath, contextName }) => `${filePath}#${contextName ?? ""}`,
      ),
    );
  },
);

/** Watches what the user has named, and the folder of the kubeconfigs that were pasted. */
export const syncKubeconfigsInjectable = getInjectable({
  id: "sync-kubeconfigs",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => ({
    run: async () => {
      const entries = di.inject(syncKubeconfigEntriesInjectable);
      const ownFolder = await di.inject(directoryForKubeConfigsInjectionToken);
      const watched = di.inject(watchedKubeconfigsInjectable);
      const watchKubeconfigs = di.inject(watchKubeconfigsInjectable);

      // Brings the watchers in line with the given paths. A path that stays keeps its watcher, so
      // its contexts don't disappear and come back when another entry changes.
      const watchOnly = (paths: ReadonlySet<string>) =>
        runInAction(() => {
          // Goes over a copy, because the loop deletes from the map.
          for (const [path, { cleanup }] of [...watched]) {
            if (!paths.has(path)) {
              cleanup();
              watched.delete(path);
            }
          }

          for (const path of paths) {
            if (!watched.has(path)) {
              watched.set(path, watchKubeconfigs(path));
            }
          }
        });

      // Runs at once and again whenever the entries change. The set is built outside the action
      // and is therefore tracked, while what the action reads of the watchers is not: the autorun
      // doesn't wake itself by writing to them.
      const stopFollowing = autorun(() =>
        watchOnly(new Set([...entries.get().map(({ filePath }) => filePath), ownFolder])),
      );

      di.inject(involveInGracefulCloseOfApplicationInjectionToken)("sync-kubeconfigs", () => {
        // Comes first, since a later change of the entries would otherwise start watchers again
        // after the empty set below has ended them all.
        stopFollowing();
        watchOnly(new Set());
      });
    },
  }),
});
