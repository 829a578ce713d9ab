/*
 * Holds the saved port forwards of a cluster and asks main to start and stop them. The persisted
 * list is the shared state: each operation finds its record there by target, sends a request where
 * one is needed, and writes the resulting port and status back. Reasons of failures are kept
 * beside it, in memory only. A new store starts by itself what was saved as active, once the
 * cluster is ready.
 */
import { computed, type IObservableArray, runInAction } from "mobx";
import type { Logger } from "#core/logging/contracts.ts";
import type { SetTimer } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { setTimeoutFor } from "#core/utilities/events/abort.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { JsonApi } from "#kube/api/json-api.ts";
import type { PortRequest } from "#storage/child-processes/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";
import {
  isSameTarget,
  type PortForwardItem,
  type PortForwardRecord,
  type PortForwards,
  type PortForwardTarget,
  portForwardPath,
  type StartedPortForward,
} from "../contracts.ts";

/** How long a stopped forward may keep its port, in milliseconds. */
const longestStop = 1_000;

type Dependencies = {
  readonly persistedPortForwards: Persisted<IObservableArray<PortForwardRecord>>;
  readonly logger: Pick<Logger, "info" | "warn">;
  readonly showErrorPortForwardingNotification: (message: string) => void;
  readonly apiBase: Pick<JsonApi, "post" | "del">;
  readonly waitUntilPortIsFree: (request: PortRequest) => Promise<Result<undefined, Error>>;
  readonly setControlledTimeout: SetTimer;
  /** Until then no port of the cluster can be forwarded. */
  readonly untilClusterIsReady: () => Promise<unknown>;
};

/** The saved forwards of a cluster, and what the user does with them. Main runs them. */
export class PortForwardStore implements PortForwards {
  readonly #dependencies: Dependencies;
  /**
   * By the key of the target. A successful start deletes the entry. The map is not observable, so
   * a reason has to be set before the list changes, or a view that reacts to the new status would
   * miss it.
   */
  readonly #failures = new Map<string, string>();
  /**
   * Empty until the list has been loaded. Sorting works on a copy and leaves the persisted order
   * alone.
   */
  readonly #items = computed(() =>
    (this.#dependencies.persistedPortForwards.reactive.current() ?? [])
      .map(toItem)
      .toSorted((one, other) => one.name.localeCompare(other.name)),
  );

  constructor(dependencies: Dependencies) {
    this.#dependencies = dependencies;
    // Not awaited: the store can be used while the saved forwards are still being started.
    void this.#startSaved();
  }

  get isLoaded(): boolean {
    return this.#dependencies.persistedPortForwards.isInitialized.get();
  }

  get items(): readonly PortForwardItem[] {
    return this.#items.get();
  }

  /**
   * Gives the live list, not a copy, so changing it changes what is saved.
   */
  getPortForwards = (): Promise<IObservableArray<PortForwardRecord>> =>
    this.#dependencies.persistedPortForwards.promise();

  findPortForward = async (target: PortForwardTarget): Promise<PortForwardRecord | undefined> =>
    (await this.getPortForwards()).find((saved) => isSameTarget(saved, target));

  /** Takes the place of the saved one. Nothing happens where none is saved. */
  setPortForward = async (portForward: PortForwardRecord): Promise<void> => {
    const saved = await this.getPortForwards();
    const index = saved.findIndex((other) => isSameTarget(other, portForward));

    // A forward that was removed while its start was under way is not brought back by the late
    // result.
    if (index >= 0) {
      runInAction(() => saved.splice(index, 1, portForward));
    }
  };

  /**
   * One record is kept for each target. Where one is known it is given back unchanged and is not
   * started, even if another local port is asked for.
   */
  add = async (portForward: PortForwardRecord): Promise<PortForwardRecord> => {
    this.#dependencies.logger.info("[PORT-FORWARD-STORE] add", portForward);
    const saved = await this.getPortForwards();
    const known = saved.find((other) => isSameTarget(other, portForward));

    if (known) {
      return known;
    }

    // Without a status the forward is started at once. With "Disabled" it is only saved.
    const added: PortForwardRecord = { ...portForward, status: portForward.status ?? "Active" };
    // Has to come before the start, which looks the record up in the list and throws when it is
    // not there.
    runInAction(() => saved.push(added));

    return added.status === "Active" ? this.start(added) : added;
  };

  /**
   * The target only serves to find the record: port and protocol come from what is saved. A failed
   * request does not reject but resolves with the record as "Disabled", so callers have to check
   * the status.
   */
  start = async (target: PortForwardTarget): Promise<PortForwardRecord> => {
    const { apiBase, logger } = this.#dependencies;
    logger.info("[PORT-FORWARD-STORE] starting port-forward", target);
    const saved = await this.findPortForward(target);

    if (!saved) {
      throw new Error("cannot start non-existent port-forward");
    }

    let started: PortForwardRecord;

    try {
      const { port, deployment } = (await apiBase.post(getPath(saved), {
        query: getQuery(saved),
      })) as StartedPortForward;

      // A saved port of 0 leaves the choice to main, so only a definite port that was not granted
      // is worth a warning, such as 8080 asked for and 8081 given.
      if (saved.forwardPort && saved.forwardPort !== port) {
        logger.warn(`[PORT-FORWARD-STORE] specified ${saved.forwardPort}, got ${port}`);
      }

      this.#failures.delete(getKey(saved));
      started = {
        ...saved,
        forwardPort: port,
        status: "Active",
        ...(deployment && { deployment }),
      };
    } catch (error) {
      logger.warn("[PORT-FORWARD-STORE] Error starting port-forward: ", error, saved);
      this.#failures.set(getKey(saved), formatUnknownError(error));
      started = { ...saved, status: "Disabled" };
    }

    await this.setPortForward(started);

    return started;
  };

  /**
   * Does nothing for a forward that is disabled already, so a repeated call shows no second
   * notification.
   */
  markAsEnded = async (target: PortForwardTarget, reason: string): Promise<void> => {
    const saved = await this.findPortForward(target);

    if (saved && isActive(saved)) {
      this.#failures.set(getKey(saved), reason);
      await this.setPortForward({ ...saved, status: "Disabled" });
      this.#dependencies.showErrorPortForwardingNotification(
        `Port ${saved.forwardPort} is no longer forwarded. ${reason}`,
      );
    }
  };

  /**
   * Rejects when the request fails or the port is not freed in time, and the record then keeps its
   * status. Where nothing is saved it only warns.
   */
  stop = async (portForward: PortForwardRecord): Promise<void> => {
    const { apiBase, logger, setControlledTimeout, waitUntilPortIsFree } = this.#dependencies;
    const saved = await this.findPortForward(portForward);

    if (!saved) {
      logger.warn(
        "[PORT-FORWARD-STORE] Error getting port-forward: port-forward not found",
        portForward,
      );

      return;
    }

    try {
      await apiBase.del(getPath(portForward), { query: getQuery(portForward) });

      // The port of one that did not run may be that of another program.
      if (isActive(saved) && saved.forwardPort) {
        // An error result is thrown here, so that it takes the same way out as a failed request.
        // Looking every 200 ms within 1,000 ms leaves room for about five tries.
        unwrapResult(
          await waitUntilPortIsFree({
            port: saved.forwardPort,
            intervalMs: 200,
            signal: setTimeoutFor({ setControlledTimeout })(new AbortController(), longestStop)
              .signal,
          }),
        );
      }
    } catch (error) {
      logger.warn("[PORT-FORWARD-STORE] Error stopping active port-forward: ", error, portForward);

      throw error;
    }

    await this.setPortForward({ ...saved, status: "Disabled" });
  };

  /**
   * The given record only finds the saved one and supplies the protocol. A disabled forward is
   * changed but stays disabled, while an active one is stopped and started anew.
   */
  modify = async (
    portForward: PortForwardRecord,
    localPort: number,
  ): Promise<PortForwardRecord> => {
    const saved = await this.findPortForward(portForward);

    if (!saved) {
      throw new Error("port-forward not found");
    }

    const modified: PortForwardRecord = {
      ...saved,
      forwardPort: localPort,
      protocol: portForward.protocol ?? "http",
    };

    if (isActive(saved)) {
      // It is told in the log. The user can change a forward also then.
      await this.stop(saved).catch(() => undefined);
      // Has to follow the stop, which writes the old record back as "Disabled", and precede the
      // start, which reads port and protocol from the list.
      await this.setPortForward(modified);

      return this.start(modified);
    }

    await this.setPortForward(modified);

    return modified;
  };

  /**
   * Takes the record out even when stopping fails, so that a forward can be removed without a
   * reachable cluster.
   */
  remove = async (portForward: PortForwardRecord): Promise<void> => {
    const { logger } = this.#dependencies;
    logger.info("[PORT-FORWARD-STORE] remove port-forward");
    const found = await this.findPortForward(portForward);

    if (!found) {
      logger.warn(
        "[PORT-FORWARD-STORE] Error getting port-forward: Error: port-forward not found",
        portForward,
      );

      return;
    }

    try {
      await this.stop(portForward);
    } catch (error) {
      // `stop` has logged the failure already. Only for an active forward is it also told that the
      // removal was affected.
      if (isActive(found)) {
        logger.warn("[PORT-FORWARD-STORE] Error removing port-forward: ", error, portForward);
      }
    }

    const saved = await this.getPortForwards();
    // Nothing is awaited between this filter and the replacement, so removals that run side by
    // side do not bring back each other's records.
    const kept = saved.filter((other) => !isSameTarget(other, portForward));
    runInAction(() => saved.replace(kept));
  };

  removeItems = async (portForwards: readonly PortForwardRecord[]): Promise<void> => {
    await Promise.all(portForwards.map(this.remove));
  };

  getFailure = (target: PortForwardTarget): string | undefined =>
    this.#failures.get(getKey(target));

  async #startSaved() {
    const { logger, showErrorPortForwardingNotification, untilClusterIsReady } = this.#dependencies;
    const active = (await this.getPortForwards()).filter(isActive);

    if (active.length === 0) {
      return;
    }

    await untilClusterIsReady();
    logger.info("[PORT-FORWARD-STORE] starting saved port-forwards");
    // One start may reject, for instance when its record was removed while the cluster was getting
    // ready. The others still run to their end.
    const starts = await Promise.allSettled(active.map(this.start));
    // A fulfilled start may have failed too, which shows only in its status.
    const haveAllStarted = starts.every(
      (start) => start.status === "fulfilled" && isActive(start.value),
    );

    if (!haveAllStarted) {
      showErrorPortForwardingNotification("One or more port-forwards could not be started");
    }
  }
}

/**
 * A record without a status counts as active, and is therefore started with the store.
 */
const isActive = ({ status = "Active" }: PortForwardRecord) => status === "Active";

/**
 * For port 80 of the service "web" in "shop" this is "service/shop/web/80". The local port is left
 * out, so a key outlives its change.
 */
const getKey = ({ kind, namespace, name, port }: PortForwardTarget) =>
  [kind, namespace, name, port].join("/");

const toItem = (portForward: PortForwardRecord): PortForwardItem => ({
  ...portForward,
  getId: () => getKey(portForward),
  getName: () => portForward.name,
});

/**
 * The port is not part of the path. It travels in the query, as ports of the same service share
 * this path.
 */
const getPath = ({ kind, namespace, name }: PortForwardTarget) =>
  `${portForwardPath}/${namespace}/${kind}/${name}`;

const getQuery = ({ port, forwardPort, deployment }: PortForwardRecord) => ({
  port,
  forwardPort,
  ...(deployment && { deployment }),
});
