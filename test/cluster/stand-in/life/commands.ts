/** The course that a container is going to take. */
export type Course = {
  readonly lines: readonly string[];
  /** After how many seconds it prints its lines again, if it ever does. */
  readonly interval?: number;
  /** Only for containers that end by themselves. */
  readonly end?: { readonly seconds: number; readonly exitCode: number };
};

type Command = { readonly command?: readonly string[]; readonly args?: readonly string[] };

/**
 * Reads a container's command, which nobody runs here: `sh -c "echo one; sleep 2; exit 3"` prints, waits and
 * fails, `while true; do echo one; sleep 1; done` goes on. Undefined for all that does anything else: that
 * runs until it is stopped.
 */
export const readCommand = ({ command = [], args = [] }: Command): Course | undefined => {
  const script = [...command, ...args].join(" ").replace(/^\S*sh -c /, "");
  const [, loop] = /^while (?:true|:); do (.*?);? done$/s.exec(script) ?? [];
  const steps = (loop ?? script).split(/\s*(?:;|&&|\n)\s*/).filter(Boolean);

  if (
    steps.length === 0 ||
    !steps.every((step) => /^(?:echo\b|sleep [\d.]+$|exit\b|true$|false$)/.test(step))
  ) {
    return undefined;
  }

  const lines = steps.flatMap((step) => /^echo\s+(["']?)(.*)\1$/.exec(step)?.[2] ?? []);
  const seconds = steps.reduce((sum, step) => sum + Number(/^sleep (.*)$/.exec(step)?.[1] ?? 0), 0);
  const last = steps.at(-1) ?? "";
  const exitCode = last === "false" ? 1 : Number(/^exit (\d+)/.exec(last)?.[1] ?? 0);

  return { lines, ...(loop ? { interval: seconds || 1 } : { end: { seconds, exitCode } }) };
};
