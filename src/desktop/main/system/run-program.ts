import { execFile } from "node:child_process";

/**
 * The output of a program, or undefined when it is not there, fails or takes too long.
 *
 *     await runProgram("xdg-mime", ["query", "default", "text/html"])
 */
export const runProgram = (
  program: string,
  parameters: readonly string[],
  options: {
    readonly environment?: NodeJS.ProcessEnv;
    readonly input?: string;
    readonly signal?: AbortSignal;
  } = {},
): Promise<string | undefined> =>
  new Promise((resolve) => {
    const { environment = process.env, input, signal = AbortSignal.timeout(10_000) } = options;
    const child = execFile(program, parameters, { env: environment, signal }, (error, output) =>
      resolve(error ? undefined : output),
    );

    // A program may end without having read its input. How it ended is told above.
    child.stdin?.on("error", () => {});
    child.stdin?.end(input);
  });
