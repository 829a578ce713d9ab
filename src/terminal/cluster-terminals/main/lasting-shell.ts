import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { PseudoTerminal } from "#terminal/pseudo-terminals/main/contracts.ts";
import { containerShellsInjectable } from "./container-shell.ts";

/** Kubectl ends so when the program in the container has failed, or the pod has gone. */
const endOfProgram = /command terminated with exit code \d+\s*$|\(NotFound\)/;

/** In milliseconds. What fails sooner was never connected. */
const shortestConnection = 3_000;

const pauseBetweenAttempts = 3_000;
const patience = 5_000;
const timeToDisconnect = 300;

/** In milliseconds, for the container, which may come back later than its cluster. */
const timeToComeUp = 60_000;

// Programs may have changed how the terminal behaves, and had no time to change it back.
const backToNormal = "\x1b[?1047l\x1b[!p\x1b[?1000;1002;1003;1006;2004l";
const connectionIsLost = `${backToNormal}\r\nThe connection is lost. A new shell opens once it is back.\r\n`;

/** The shells that are open in containers and on nodes. */
export const lastingShellsInjectable = make(
  "lasting-shells",
  () => new Set<{ readonly clusterId: string; readonly end: () => Promise<void> }>(),
);

/**
 * Has a shell in a container start anew by itself once a cluster can be reached again, in the same terminal.
 * To whoever looks at it, it is one that goes on.
 */
export const createLastingShellInjectable = getInjectable({
  id: "create-lasting-shell",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const delay = di.inject(delayInjectionToken);
    const lastingShells = di.inject(lastingShellsInjectable);
    const containerShells = di.inject(containerShellsInjectable, clusterId);

    const canBeReached = async () => {
      try {
        const signal = AbortSignal.timeout(patience);

        return (await fetchFromCluster("/version", { signal })).ok;
      } catch {
        return false;
      }
    };

    /** Whether the user has neither closed the terminal nor disconnected the cluster. */
    const isWanted = (signal: AbortSignal) => !signal.aborted && status.get() !== "disconnected";

    const waitForCluster = async (signal: AbortSignal): Promise<boolean> => {
      // While a cluster is gone, others look for it: each time, it may ask the user to log in somewhere.
      do {
        await delay(pauseBetweenAttempts, signal);
      } while (isWanted(signal) && !(status.get() === "access-granted" && (await canBeReached())));

      return isWanted(signal);
    };

    return (
      start: (columns: number, rows: number) => PseudoTerminal,
      { width, height }: { readonly width: number; readonly height: number },
      /** What kubectl is started with. */
      args: readonly string[],
    ): PseudoTerminal => {
      const readers = new Set<Parameters<PseudoTerminal["onData"]>[0]>();
      const followers = new Set<Parameters<PseudoTerminal["onExit"]>[0]>();
      const killing = new AbortController();
      let size: readonly [columns: number, rows: number] = [width, height];
      let isOpen = false;
      let giveUpAt = 0;
      let current: PseudoTerminal;
      let inContainer: ReturnType<typeof containerShells.follow>;

      const write = (text: string) => {
        for (const read of readers) {
          read(text);
        }
      };

      const isConnectionLost = async (exitCode: number) => {
        // With clusters before 1.30, kubectl gives 0 for a lost connection, too.
        if (exitCode === 0 && (await canBeReached())) {
          void inContainer.forget();

          return false;
        }

        // When the user disconnects the cluster, its connections end first.
        await delay(timeToDisconnect, killing.signal);

        return exitCode !== 0 || isWanted(killing.signal);
      };

      const open = () => {
        const openedAt = Date.now();
        let lastOutput = "";
        current = start(...size);
        isOpen = true;
        inContainer = containerShells.follow(current, args);

        current.onData((text) => {
          lastOutput = (lastOutput + text).slice(-100);
          write(text);
        });
        current.onExit(async (end) => {
          isOpen = false;
          const hasProgramEnded = endOfProgram.test(lastOutput);
          const wasConnected = Date.now() - openedAt > shortestConnection;

          if (hasProgramEnded) {
            void inContainer.forget();
          }

          if (
            !hasProgramEnded &&
            (wasConnected || Date.now() < giveUpAt) &&
            (await isConnectionLost(end.exitCode))
          ) {
            if (wasConnected && isWanted(killing.signal)) {
              write(connectionIsLost);
            }

            if (await waitForCluster(killing.signal)) {
              giveUpAt = wasConnected ? Date.now() + timeToComeUp : giveUpAt;
              // It goes on there.
              void inContainer.end();
              open();

              return;
            }
          }

          void inContainer.end();

          for (const tell of followers) {
            tell(end);
          }
        });
      };

      open();

      const shell: PseudoTerminal = {
        get pid() {
          return current.pid;
        },
        get cols() {
          return size[0];
        },
        get rows() {
          return size[1];
        },
        write: (text) => isOpen && current.write(text),
        resize: (columns, rows) => {
          size = [columns, rows];

          if (isOpen) {
            current.resize(columns, rows);
          }
        },
        kill: () => {
          if (!killing.signal.aborted) {
            killing.abort();
            void inContainer.end().finally(() => current.kill());
          }
        },
        pause: () => current.pause(),
        resume: () => current.resume(),
        onData: (read) => {
          readers.add(read);

          return { dispose: () => void readers.delete(read) };
        },
        onExit: (tell) => {
          followers.add(tell);

          return { dispose: () => void followers.delete(tell) };
        },
      };
      const ended = Promise.withResolvers<void>();
      const registration = {
        clusterId,
        end: () => {
          shell.kill();

          return ended.promise;
        },
      };
      lastingShells.add(registration);
      shell.onExit(() => {
        lastingShells.delete(registration);
        ended.resolve();
      });

      return shell;
    };
  },
});
