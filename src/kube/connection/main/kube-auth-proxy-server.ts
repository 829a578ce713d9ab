/*
 * Runs at most one current proxy program per cluster and hands out its target, starting it on
 * demand. Requests for a target pass the status check and the identity check before they reach
 * ensure, which joins the current run or begins one. The variable current is shared by all of
 * these methods: it is set when a start begins and cleared as soon as a run ends, fails or is
 * stopped.
 */
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import {
  kubeAuthProxyServerInjectionToken,
  type RequestForTarget,
} from "#kube/internal-proxy/main/contracts.ts";
import { clusterIdentityInjectable } from "./cluster-identity.ts";
import { type KubeAuthProxy, startKubeAuthProxyInjectable } from "./start-kube-auth-proxy.ts";

/** From the first moment of a start to the end of the program. */
type Run = {
  readonly started: Promise<KubeAuthProxy>;
  readonly end: () => void;
  proxy?: KubeAuthProxy;
  /** How many wait for the start. */
  waiting: number;
};

export const kubeAuthProxyServerInjectable = getInjectable({
  id: "kube-auth-proxy-server",
  injectionToken: kubeAuthProxyServerInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const start = di.inject(startKubeAuthProxyInjectable, clusterId);
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    let current: Run | undefined;
    let lastSignOfLife = 0;

    const begin = () => {
      const controller = new AbortController();
      const run: Run = {
        started: start(controller.signal),
        end: () => controller.abort(createAbortError()),
        waiting: 0,
      };

      run.started.then(
        (proxy) => {
          run.proxy = proxy;
          void proxy.ended.then(() => end(run));
        },
        () => end(run),
      );

      return run;
    };

    // An old run may end after a newer one has begun, so current is cleared only if it is still
    // the same run. Aborting twice does no harm.
    const end = (run: Run | undefined) => {
      if (current === run) {
        current = undefined;
      }

      run?.end();
    };

    /** All who need the program at the same time share one start of it. */
    const ensure = async (signal: AbortSignal): Promise<KubeAuthProxy> => {
      if (current?.proxy) {
        return current.proxy;
      }

      // Nothing is awaited between the check and this assignment, so two callers can't begin two
      // runs.
      current ??= begin();
      const run = current;
      run.waiting += 1;
      const leaving = Promise.withResolvers<never>();
      const stopListening = onAbort(signal, () => leaving.reject(createAbortError()));

      try {
        // An abort rejects only the caller's own wait. If two wait and one leaves, the start goes
        // on for the other; if both leave, it is ended.
        return await Promise.race([run.started, leaving.promise]);
      } finally {
        stopListening();
        run.waiting -= 1;

        // The handler in begin was attached before this race, so proxy is already set when a start
        // succeeds. Otherwise the last to wait would end the program just started.
        if (run.waiting === 0 && !run.proxy) {
          end(run);
        }
      }
    };

    // Clears current before waiting, so a request that comes meanwhile begins a new run.
    const stop = async () => {
      const run = current;
      end(run);
      await run?.started.then(
        ({ ended }) => ended,
        () => {},
      );
    };

    return {
      getApiTarget: withTryForResult(
        async (
          signal: AbortSignal,
          { asker = "ostrel", isGlance = false }: RequestForTarget = {},
        ) => {
          if (asker === "ostrel" && status.get() === "disconnected") {
            throw new Error("The cluster is disconnected");
          }

          // It asks by way of this one.
          await di.inject(clusterIdentityInjectable, clusterId).expectSame(signal, isGlance);

          return (await ensure(signal)).target;
        },
      ),
      restart: async (signal) => {
        await stop();
        await ensure(signal);
      },
      stop,
      takeSignOfLife: () => {
        lastSignOfLife = Date.now();
      },
      getLastSignOfLife: () => lastSignOfLife,
    };
  },
});
