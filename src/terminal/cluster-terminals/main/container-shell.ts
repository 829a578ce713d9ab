import { difference } from "es-toolkit";
import type { PseudoTerminal } from "#terminal/pseudo-terminals/main/contracts.ts";

// A shell in a container goes on when kubectl leaves it, since its terminal there stays. Only a signal ends it.

/** Others may get the number of a process that has ended, but never its start time as well. */
const findStart = `read -r stat </proc/$pid/stat && set -- \${stat##*) } && start=\${20}`;

/** No terminal shows it, and no variable of the user's is changed. */
const tellProcess = `(pid=$$; ${findStart} && printf '\\033]7377;%s;%s\\007' $pid $start) 2>/dev/null`;
// biome-ignore lint/suspicious/noControlCharactersInRegex: terminals get it so
const toldProcess = /\x1b\]7377;(\d+);(\d+)\x07/;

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
const getEndCommand = (pid: string, start: string): readonly string[] => [
  "sh",
  "-c",
  [
    `end() { signal=$1; pid=${pid}; ${findStart} && [ $start = ${start} ] && kill -$signal $pid; }`,
    "end HUP",
    "{ sleep 1; end KILL; } </dev/null >/dev/null 2>&1 &",
  ].join("\n"),
];

/** Gives kubectl's arguments that end the shell which it has opened with `args`, once that has told its process. */
export const followContainerShell = (kubectl: PseudoTerminal, args: readonly string[]) => {
  let beginning = "";
  const reading = kubectl.onData((text) => {
    beginning += text;

    if (toldProcess.test(beginning) || beginning.length > longestBeginning) {
      reading.dispose();
    }
  });

  return (): readonly string[] | undefined => {
    const [, pid, start] = toldProcess.exec(beginning) ?? [];
    const [command, ...container] = args.slice(0, args.indexOf("--"));

    // What kubectl is only attached to is the container's own program.
    return command === "exec" && pid && start
      ? [command, ...difference(container, ["-i", "-t"]), "--", ...getEndCommand(pid, start)]
      : undefined;
  };
};
