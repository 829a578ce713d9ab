import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { promisify } from "node:util";

const program = "/usr/bin/aws";

/** Whether AWS's own tool is there, as the package "awscli" of Debian installs it. */
export const hasAwsProgram = existsSync(program);

/** Gives what the tool says to a user with this home. */
export const runAwsProgram = async (home: string, ...parameters: readonly string[]) => {
  const { stdout } = await promisify(execFile)(program, parameters, {
    env: { PATH: process.env.PATH, HOME: home },
  });

  return stdout;
};
