import { difference } from "es-toolkit";
import { observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import type { PseudoTerminal } from "#terminal/pseudo-terminals/main/contracts.ts";

// A shell in a container goes on when kubectl leaves it, since its terminal there stays. Only a signal ends it.

/**
 * Others may get the number of a process that has ended, but never its start time as well, unless their node has
 * started anew or is another one.
 */
const findProcess = `read -r stat </proc/$pid/stat && read -r boot </proc/sys/kernel/random/boot_id &&
  set -- \${stat##*) } && process=$pid,\${20},$boot`;

/** No terminal shows it, and no variable of the user's is changed. */
const tellProcess = `(pid=$$; ${findProcess} && printf '\\033]7377;%s\\007' $process) 2>/dev/null`;
// biome-ignore lint/suspicious/noControlCharactersInRegex: terminals get it so
const toldProcess = /\x1b\]7377;(\d+,\d+,[\da-f-]+)\x07/;

/** In characters. What a program in the container prints later is not believed. */
const longestBeginning = 500;

/** The best of the shells that a container has. */
export const bestShell = [
  "sh",
  "-c",
  `${tellProcess}
for shell in bash ash; do command -v $shell >/dev/null 2>&1 && exec $shell; done; exec sh`,
] as const;

/** Does what the end of a terminal does, and more to shells that don't care. */
const getEndCommand = (process: string): readonly string[] => [
  "sh",
  "-c",
  [
    `end() { signal=$1; pid=${Number.parseInt(process, 10)}; ${findProcess} && [ $process = ${process} ] && kill -$signal $pid; }`,
    "end HUP",
    "{ sleep 1; end KILL; } </dev/null >/dev/null 2>&1 &",
  ].join("\n"),
];

/** In milliseconds. */
const longestRun = 5_000;

/** The shells in the containers of a cluster. Those that can't be ended now are remembered, also after the run. */
export const containerShellsInjectable = getInjectable({
  id: "container-shells",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const logger = di.inject(prefixedLoggerInjectable, "CONTAINER-SHELL");
    const runKubectl = di.inject(runKubectlInjectionToken, clusterId);
    /** By their process, what leads kubectl to their container. */
    const running = di.inject(getPersistedInjectionToken)(
      ["container-shells", clusterId],
      observable.map<string, readonly string[]>([], { deep: false }),
      Array.isArray,
    );
    const inUse = new Set<string>();

    const forget = async (process: string) => {
      inUse.delete(process);
      const shells = await running.promise();
      runInAction(() => shells.delete(process));
    };

    const end = async (process: string) => {
      inUse.delete(process);
      const container = (await running.promise()).get(process);

      // It has ended meanwhile.
      if (!container) {
        return;
      }

      try {
        await runKubectl(["exec", ...container, "--", ...getEndCommand(process)], {
          signal: AbortSignal.timeout(longestRun),
        });
      } catch (error) {
        if (!formatUnknownError(error).includes("(NotFound)")) {
          logger.warn(`could not end a shell in cluster "${clusterId}" yet`, error);

          return;
        }
      }

      await forget(process);
    };

    return {
      /** Learns from a shell which process it is, and gives what ends it there, or forgets one that has ended. */
      follow: (kubectl: PseudoTerminal, args: readonly string[]) => {
        const [command, ...container] = args.slice(0, args.indexOf("--"));
        let beginning = "";
        let process: string | undefined;

        const remember = async (told: string) => {
          inUse.add(told);
          const shells = await running.promise();
          runInAction(() => shells.set(told, difference(container, ["-i", "-t"])));
        };

        const reading = kubectl.onData((text) => {
          beginning += text;
          // What kubectl is only attached to is the container's own program.
          process = command === "exec" ? toldProcess.exec(beginning)?.[1] : undefined;

          if (process) {
            void remember(process);
          }

          if (process || beginning.length > longestBeginning) {
            reading.dispose();
          }
        });

        const once = (act: (process: string) => Promise<void>) => async () => {
          const known = process;
          process = undefined;

          if (known) {
            await act(known);
          }
        };

        return { end: once(end), forget: once(forget) };
      },

      /** Ends those that nobody uses any more. */
      endLeft: async () => {
        const left = [...(await running.promise()).keys()].filter((each) => !inUse.has(each));
        await Promise.all(left.map(end));
      },
    };
  },
});
