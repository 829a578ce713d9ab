import { PassThrough } from "node:stream";
import { text } from "node:stream/consumers";
import type { CliCommand } from "#shell/command-line/main/contracts.ts";

/** Runs a command as the command-line client does, and gives what it wrote to each of its streams. */
export const runTokenCommand = async ({ run }: CliCommand, ...args: readonly string[]) => {
  const [stdout, stderr] = [new PassThrough(), new PassThrough()];
  const [outcome] = await Promise.allSettled([run({ args, stdout, stderr } as never)]);
  stdout.end();
  stderr.end();

  return {
    hasFailed: outcome.status === "rejected",
    output: await text(stdout),
    errors: await text(stderr),
  };
};
