import { execFile } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { promisify } from "node:util";

const program = (process.env.PATH ?? "")
  .split(delimiter)
  .map((folder) => join(folder, "aws"))
  .find(existsSync);

/** Whether AWS's own tool is there, as the package "awscli" of Debian installs it. */
export const hasAwsProgram = program !== undefined;

/** Gives what the tool says to a user with this home. */
export const runAwsProgram = async (home: string, ...parameters: readonly string[]) => {
  const { stdout } = await promisify(execFile)(program ?? "aws", parameters, {
    env: { PATH: process.env.PATH, HOME: home },
  });

  return stdout;
};
