/*
 * Turns a WebSocket connection into one run of a command. The first message is the call as JSON,
 * and the messages after it are the client's input, while output goes back in messages marked with
 * their stream. Whether the run did what was asked is told by the code that the connection closes
 * with, after the outputs have been sent.
 */
import { Readable, Writable } from "node:stream";
import { finished } from "node:stream/promises";
import { parseArgs } from "node:util";
import type { WebSocket } from "ws";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { type CommandCall, closeCodes, standardStreams } from "../protocol.ts";
import { commandsInjectable } from "./commands.ts";
import { type CliCommand, CliContext } from "./contracts.ts";
import { getHelp, getUsage } from "./help.ts";

/** The client's standard streams. What is written for a client that has left is lost. */
const createStdio = (connection: WebSocket): CliContext["stdio"] => {
  // The first byte of a message names the stream. The next chunk waits for `done`, which keeps the
  // order, and it gets no error, so a command can go on writing after its client has left.
  const createOutput = (stream: number) =>
    new Writable({
      write: (bytes: Buffer, _encoding, done) =>
        connection.send(Buffer.concat([Buffer.of(stream), bytes]), () => done()),
    });
  // Input is asked for: each read sends a message of one byte, and an empty message from the
  // client marks the end.
  const input = new Readable({
    read: () => connection.send(Buffer.of(standardStreams.input), () => {}),
  });
  connection.on("message", (bytes: Buffer) => input.push(bytes.length > 0 ? bytes : null));

  return {
    in: input,
    out: createOutput(standardStreams.output),
    err: createOutput(standardStreams.errors),
  };
};

/**
 * Unknown flags make `parseArgs` throw, which becomes a result that is not ok. `help` comes last,
 * so a command's own flag of that name can't replace it.
 */
const parseCommandLine = withTryForResult((args: readonly string[], { flags }: CliCommand) =>
  parseArgs({
    args: [...args],
    allowPositionals: true,
    options: {
      ...Object.fromEntries(flags.map(({ name, type }) => [name, { type }])),
      help: { type: "boolean", short: "h" },
    },
  }),
);

/** Runs the commands that clients call, each on a connection of its own. */
export const runCommandInjectable = make("run-command", (di) => {
  const commands = di.inject(commandsInjectable);
  const logError = di.inject(logErrorInjectionToken);

  /** Gives whether it did what it was asked for. */
  const answer = async (call: CommandCall, stdio: CliContext["stdio"], connection: WebSocket) => {
    // A call without any words is taken as a call for help.
    const [name = "--help", ...args] = call.args;
    const command = commands.get(name);

    if (!command) {
      const isHelp = ["--help", "-h", "help"].includes(name);
      const output = isHelp ? stdio.out : stdio.err;
      output.write(isHelp ? "" : `Unknown command "${name}"\n`);
      output.write(getHelp(commands.values()));

      return isHelp;
    }

    const parsed = parseCommandLine(args, command);

    if (!parsed.isOk) {
      stdio.err.write(`${formatUnknownError(parsed.error)}\n`);
      stdio.err.write(command.silenceUsage ? "" : getUsage(command));

      return false;
    }

    const { values, positionals } = parsed.value;

    if (values.help) {
      stdio.out.write(`${command.long}\n\n${getUsage(command)}`);

      return true;
    }

    const context = new CliContext(positionals, values, call.env, call.cwd, stdio);
    const leave = () => context.end();
    connection.on("close", leave);
    // The listener goes when the command settles, as the close that follows a run would otherwise
    // look like a client that left.
    await command.run(context).finally(() => connection.off("close", leave));

    return true;
  };

  return (connection: WebSocket): void => {
    // The close follows.
    connection.on("error", () => {});

    connection.once("message", async (message) => {
      // Listens for input before anything is awaited, so no message after the call gets lost.
      const stdio = createStdio(connection);
      // Stays false when the call can't be parsed or the command rejects, so the client exits as
      // failed.
      let isCompleted = false;

      try {
        isCompleted = await answer(JSON.parse(String(message)), stdio, connection);
      } catch (error) {
        logError("[CLI]: a command failed", error);
      }

      // Closing at once could cut off output, so both streams are ended and flushed first, whether
      // or not one of them fails.
      await Promise.allSettled([stdio.out, stdio.err].map((output) => finished(output.end())));
      connection.close(isCompleted ? closeCodes.completed : closeCodes.failed);
    });
  };
});
