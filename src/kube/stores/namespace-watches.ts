import { make } from "#core/container/injectable.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** The browser fails the requests of a page that has some 1,300 of them open. */
const mostWatches = 800;

/** Shares out the watches of single namespaces among all lists of a window, whichever clusters they show. */
export const createNamespaceWatches = (most = mostWatches) => {
  const leftLists = new Set<Disposer>();
  let taken = 0;

  return {
    /** Gives those of the namespaces that may be watched until the signal aborts. */
    take: (namespaces: readonly string[], signal: AbortSignal): readonly string[] => {
      for (const letGo of leftLists) {
        if (taken + namespaces.length <= most) {
          break;
        }

        leftLists.delete(letGo);
        letGo();
      }

      const given = namespaces.slice(0, most - taken);
      taken += given.length;
      onAbort(signal, () => {
        taken -= given.length;
      });

      return given;
    },

    /** Takes what lets go of a list that nobody looks at, for when others need its watches. */
    addLeftList: (letGo: Disposer): Disposer => {
      leftLists.add(letGo);

      return () => leftLists.delete(letGo);
    },
  };
};

export type NamespaceWatches = ReturnType<typeof createNamespaceWatches>;

export const namespaceWatchesInjectable = make("namespace-watches", () => createNamespaceWatches());
