/*
 * Builds the help texts as plain strings that end with a line break, ready to be written to a
 * stream.
 */
import type { CliCommand } from "./contracts.ts";

/**
 * Aligns the texts: beside a name of 22 characters, one of 4 gets 18 spaces more. Without entries
 * there is no title either, and the `-Infinity` from `Math.max` goes unused.
 */
const describe = (title: string, entries: readonly (readonly [name: string, text: string])[]) => {
  const width = Math.max(...entries.map(([name]) => name.length));
  const lines = entries.map(([name, text]) => `  ${name.padEnd(width)}  ${text}\n`);

  return entries.length === 0 ? "" : `\n${title}:\n${lines.join("")}`;
};

/** The help text of the client, with all commands. */
export const getHelp = (commands: Iterable<CliCommand>): string =>
  `Usage: ostrel <command>\n${describe(
    "Commands",
    [...commands].filter(({ hidden }) => !hidden).map(({ use, short }) => [use, short]),
  )}`;

/** How a command is called. */
export const getUsage = ({ use, flags }: CliCommand): string =>
  `Usage: ostrel ${use}\n${describe(
    "Flags",
    flags.map(({ name, description }) => [`--${name}`, description]),
  )}`;
