/*
 * Finds out whether a port is in use by connecting to it, and repeats that until the port has the
 * wanted state. Both waiting functions share one loop and differ only in the state they wait for.
 * A probe gives true, false or an error, and an error ends the waiting at once.
 */
import { once } from "node:events";
import { Socket } from "node:net";
import type { Di } from "#core/container/di.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import {
  type PortRequest,
  waitUntilPortIsFreeInjectable,
  waitUntilPortIsUsedInjectable,
} from "../contracts.ts";

export const createSocketInjectable = getInjectable({
  id: "create-socket",
  causesSideEffects: true,
  instantiate: () => () => new Socket(),
});

type Probe = Omit<PortRequest, "intervalMs">;

/** Answers whether somebody listens on the port. */
export const checkPortAndHostInjectable = make("check-port-and-host", (di) => {
  const createSocket = di.inject(createSocketInjectable);

  return async ({ port, host = "127.0.0.1", signal }: Probe): Promise<Result<boolean, Error>> => {
    const socket = createSocket();

    try {
      socket.connect(port, host);
      // Rejects on the socket's "error" event and also when the signal aborts, so a host that
      // never answers can't hold the probe beyond an abort.
      await once(socket, "connect", { signal });

      return result.ok(true);
    } catch (error) {
      // Only a refused connection shows that nobody listens. Anything else, such as an abort or a
      // port out of range, leaves the question open and is given as an error.
      return (error as NodeJS.ErrnoException).code === "ECONNREFUSED"
        ? result.ok(false)
        : result.error(error as Error);
    } finally {
      // Each probe has a socket of its own, which must not stay open: a server that is closing
      // waits for its connections to end.
      socket.destroy();
    }
  };
});

const waitForStatus = (di: Di, isToBeUsed: boolean) => {
  const isPortUsed = di.inject(checkPortAndHostInjectable);
  const delay = di.inject(delayInjectionToken);

  return async ({ intervalMs, ...probe }: PortRequest): Promise<Result<undefined, Error>> => {
    // The first probe comes before any delay, so a port that already has the wanted state is
    // reported without waiting.
    for (;;) {
      const isUsed = await isPortUsed(probe);

      if (!isUsed.isOk) {
        return isUsed;
      }

      if (isUsed.value === isToBeUsed) {
        return result.ok();
      }

      await delay(intervalMs, probe.signal);
    }
  };
};

export const waitUntilPortIsUsedImplementation = implement(waitUntilPortIsUsedInjectable, (di) =>
  waitForStatus(di, true),
);

export const waitUntilPortIsFreeImplementation = implement(waitUntilPortIsFreeInjectable, (di) =>
  waitForStatus(di, false),
);
