import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { clusterIsReplaced } from "#kube/clusters/connecting/contracts.ts";
import { fetchJsonInjectable } from "./fetch-json.ts";

/** Every cluster makes it for itself, and keeps it for as long as it is there. */
const systemNamespace = "/api/v1/namespaces/kube-system";

type Namespace = { readonly metadata?: { readonly uid?: string } };

/** In milliseconds. No cluster takes over an address so fast. */
const freshness = 1_000;

type ClusterIdentity = {
  /** Lets any cluster answer. */
  readonly forget: () => void;
  /** Takes whichever cluster answers now for the one that is meant, until the signal aborts. Calls once another does. */
  readonly accept: (signal: AbortSignal, onOther: () => void) => Promise<void>;
  /** The uid of its system namespace, if the user may know it. */
  readonly get: () => string | undefined;
  /** Rejects where another cluster has taken over. Whoever only glances at it is not to wait for that to be found out. */
  readonly expectSame: (signal: AbortSignal, isGlance?: boolean) => Promise<void>;
};

/** Tells a connected cluster from one that takes over its address, or its name in the kubeconfig. */
export const clusterIdentityInjectable = getInjectable({
  id: "cluster-identity",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string): ClusterIdentity => {
    const fetchJson = di.inject(fetchJsonInjectable, clusterId);
    let known: string | undefined;
    let confirmedAt = 0;
    let isOther = false;
    let tellOfOther = noop;

    /** Gives nothing where the user may not know it, and an empty text for a cluster that has yet to make it. */
    const read = async (signal: AbortSignal) => {
      try {
        return ((await fetchJson(systemNamespace, { signal })) as Namespace).metadata?.uid;
      } catch (error) {
        switch (getErrorStatus(error)) {
          case 401:
          case 403:
            return undefined;
          case 404:
            return "";
          default:
            throw error;
        }
      }
    };

    return {
      forget: () => {
        known = undefined;
        isOther = false;
      },

      accept: async (signal, onOther) => {
        tellOfOther = onOther;
        known = (await read(signal)) || undefined;
        confirmedAt = Date.now();
        onAbort(signal, () => {
          known = undefined;
        });
      },

      get: () => known,

      expectSame: async (signal, isGlance = false) => {
        const now = Date.now();

        if (known !== undefined && !isGlance && now - confirmedAt > freshness) {
          const found = await read(signal);

          if (known === undefined || found === undefined || found === known) {
            confirmedAt = now;
          } else if (!isOther) {
            isOther = true;
            tellOfOther();
          }
        }

        if (isOther) {
          throw new Error(clusterIsReplaced);
        }
      },
    };
  },
});
