import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { onAbort, rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { clusterIsReplaced } from "#kube/clusters/connecting/contracts.ts";
import { isOutOfReach } from "./check-status.ts";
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
    let connection: AbortSignal;
    let known: string | undefined;
    let confirmation: Promise<void>;
    let askedAt = 0;
    let isOther = false;
    let tellOfOther = noop;

    /**
     * Gives nothing where the server does not tell it: the user may not know it, or a gateway answers. What is to be
     * done there gets an answer of its own.
     */
    const read = async (signal: AbortSignal) => {
      try {
        return ((await fetchJson(systemNamespace, { signal })) as Namespace).metadata?.uid;
      } catch (error) {
        if (isOutOfReach(getErrorStatus(error))) {
          throw error;
        }

        return undefined;
      }
    };

    const compare = async () => {
      const found = await read(connection);

      if (known !== undefined && found !== undefined && found !== known && !isOther) {
        isOther = true;
        tellOfOther();
      }
    };

    /** Who asks within a moment shares the answer. On a slow line, many questions would hold each other up. */
    const confirm = () => {
      if (Date.now() - askedAt > freshness) {
        askedAt = Date.now();
        confirmation = compare().catch((error) => {
          askedAt = 0;
          throw error;
        });
      }

      return confirmation;
    };

    return {
      forget: () => {
        known = undefined;
        isOther = false;
      },

      accept: async (signal, onOther) => {
        tellOfOther = onOther;
        connection = signal;
        known = await read(signal);
        confirmation = Promise.resolve();
        askedAt = Date.now();
        onAbort(signal, () => {
          known = undefined;
        });
      },

      get: () => known,

      expectSame: async (signal, isGlance = false) => {
        if (known !== undefined && !isGlance) {
          await Promise.race([confirm(), rejectPromiseBy(signal)]);
        }

        if (isOther) {
          throw new Error(clusterIsReplaced);
        }
      },
    };
  },
});
