import { stripVTControlCharacters } from "node:util";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { PseudoTerminal } from "#terminal/pseudo-terminals/main/contracts.ts";

/** In characters: what a shell may be ahead of a terminal that draws, and at which it goes on. */
const mostAhead = 500_000;
const littleAhead = 100_000;

/** What is kept, in characters, of the output that no terminal was there for. */
const mostMissed = 1_000_000;

/** What is looked at, in characters, of the line of the cursor. */
const mostOfLine = 1000;

export type ShellReader = {
  /** Called as the terminal has drawn so many characters. */
  readonly drew: (count: number) => void;
  readonly stop: Disposer;
};

/** The answers of a terminal to programs that ask where its cursor is or what it can do. Nobody has typed them. */
const reports = /^(?:\p{Cc}\[[?>=]?[\d;]*[cnRtIO]|\p{Cc}[\]P].*)+$/su;

export type RunningShell = ReturnType<typeof createRunningShell>;

/** A shell that outlives the terminals which show it. */
export const createRunningShell = (pty: PseudoTerminal) => {
  const readers = new Set<(text: string) => void>();
  const tooFarBehind = new Set<unknown>();
  let missed = "";
  let typed = { times: 0, isLineBegun: false };
  let latest = "";

  pty.onData((text) => {
    latest = (latest + text.slice(-mostOfLine)).slice(-mostOfLine);

    if (readers.size === 0) {
      missed = keepEnd(missed + text);
    }

    for (const read of readers) {
      read(text);
    }
  });

  const setTooFarBehind = (reader: unknown, isBehind: boolean) => {
    const wasPaused = tooFarBehind.size > 0;
    tooFarBehind[isBehind ? "add" : "delete"](reader);
    const isPaused = tooFarBehind.size > 0;

    if (isPaused !== wasPaused) {
      pty[isPaused ? "pause" : "resume"]();
    }
  };

  return {
    pty,

    write: (text: string) => {
      if (!reports.test(text)) {
        typed = { times: typed.times + 1, isLineBegun: !text.endsWith("\r") };
      }

      pty.write(text);
    },

    /** How often something was typed, and whether there was anything after the last Enter. */
    typed: () => typed,

    /** What was written into the line of the cursor. */
    line: (): string =>
      stripVTControlCharacters(latest)
        .split(/[\r\n]/)
        .at(-1) ?? "",

    /** Begins with what was missed. */
    read: (onOutput: (text: string) => void): ShellReader => {
      let ahead = 0;

      const read = (text: string) => {
        ahead += text.length;
        onOutput(text);

        if (ahead > mostAhead) {
          setTooFarBehind(read, true);
        }
      };

      readers.add(read);

      if (missed) {
        read(missed);
        missed = "";
      }

      return {
        drew: (count) => {
          ahead -= count;

          if (ahead < littleAhead) {
            setTooFarBehind(read, false);
          }
        },
        stop: () => {
          readers.delete(read);
          setTooFarBehind(read, false);
        },
      };
    },
  };
};

/** From the beginning of a line, so that no control sequence is cut in two. */
const keepEnd = (text: string) =>
  text.length > mostMissed ? text.slice(text.indexOf("\n", text.length - mostMissed) + 1) : text;
