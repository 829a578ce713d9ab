import { spawn } from "node:child_process";
import { randomUUID } from "node:crypto";
import { basename } from "node:path";
import type { EnvironmentVariables } from "#core/platform/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";

type ProbeOfShell = { readonly args: readonly string[]; readonly input: string };

/** How a shell is made to run a command line after a login. */
const getProbe = (shellPath: string, command: string): ProbeOfShell => {
  const name = basename(shellPath);

  if (/^pwsh(-preview)?$/.test(name)) {
    // What it hands to a program loses its double quotes.
    return { args: ["-Login"], input: `& ${command.replaceAll('"', String.raw`\"`)}\n` };
  }

  if (/^t?csh$/.test(name)) {
    return { args: ["-l"], input: `${command}\n` };
  }

  // Some profiles set the PATH only for who types. What is typed, though, would stay in the user's history.
  return { args: [...(name === "fish" ? [] : ["-i"]), "-l", "-c", command], input: "" };
};

/** Lets a shell log in and tell its environment. Never rejects, and leaves no process behind. */
export const readShellEnvironment = async (
  shellPath: string,
  environment: EnvironmentVariables,
  signal: AbortSignal,
): Promise<Result<EnvironmentVariables, string>> => {
  const marker = randomUUID().replaceAll("-", "");
  const expression = `"${marker}" + JSON.stringify(process.env) + "${marker}"`;
  const command = `${shellQuote(process.execPath)} -p ${shellQuote(expression)}`;
  const { args, input } = getProbe(shellPath, command);

  const program = spawn(shellPath, args, {
    // In a session of its own, it can't reach for the terminal that we were started from.
    detached: true,
    env: { ...environment, TERM: "screen-256color-bce" },
  });

  const { promise, resolve } = Promise.withResolvers<Result<EnvironmentVariables, string>>();
  const standardOutput: Buffer[] = [];
  const standardError: Buffer[] = [];
  const find = () =>
    findEnvironment(Buffer.concat(standardOutput).toString(), marker, environment.TERM);

  const describe = (details: object) =>
    JSON.stringify(
      {
        ...details,
        stdout: redact(Buffer.concat(standardOutput).toString(), marker),
        stderr: redact(Buffer.concat(standardError).toString(), marker),
      },
      undefined,
      4,
    );

  const stopWatching = onAbort(signal, () => {
    resolve(result.error(`timeout: ${describe({})}`));
    endSession(program.pid);
  });

  /** What a profile has started, such as an agent for keys, may keep the output open for ever. */
  const resolveOnceComplete = () => {
    if (program.exitCode === 0) {
      const found = find();

      if (found.isOk) {
        resolve(found);
      }
    }
  };

  program.stderr.on("data", (chunk) => standardError.push(chunk));
  program.stdout.on("data", (chunk) => {
    standardOutput.push(chunk);
    resolveOnceComplete();
  });
  program.on("exit", resolveOnceComplete);

  program.on("error", (error) => {
    resolve(result.error(`Failed to spawn ${shellPath}: ${describe({ error: error.message })}`));
  });

  program.on("close", (code, endSignal) => {
    if (code === 0) {
      resolve(find());
    } else {
      const end = { code, signal: endSignal };
      resolve(result.error(`Shell did not exit successfully: ${describe(end)}`));
    }
  });

  // It may end before it has read all.
  program.stdin.on("error", () => {}).end(input);

  return promise.finally(stopWatching);
};

/** Interactive shells ignore SIGTERM, and may have started others. */
const endSession = (processId: number | undefined) => {
  try {
    if (processId) {
      process.kill(-processId, "SIGKILL");
    }
  } catch {
    // All have ended by themselves. What has left the session may still keep the output open.
  }
};

/** Users hand their logs to others, and environments hold secrets. */
const redact = (output: string, marker: string) => {
  const first = output.indexOf(marker);
  const count = output.split(marker).length - 1;

  if (first === -1) {
    return output;
  }

  const rest = count % 2 === 0 ? output.slice(output.lastIndexOf(marker) + marker.length) : "";

  return `${output.slice(0, first)}<environment variables redacted>${rest}`;
};

const findEnvironment = (
  output: string,
  marker: string,
  ownTerm: string | undefined,
): Result<EnvironmentVariables, string> => {
  const [, text] = new RegExp(`${marker}(\\{.*\\})${marker}`).exec(output) ?? [];

  if (text === undefined) {
    return result.error("Something has blocked the shell from producing the environment variables");
  }

  const parsed = json.parse(text);

  if (!parsed.isOk) {
    return result.error(formatUnknownError(parsed.error));
  }

  const { TERM: _, ...environment } = parsed.value as EnvironmentVariables;

  return result.ok({ ...environment, ...(ownTerm !== undefined && { TERM: ownTerm }) });
};
