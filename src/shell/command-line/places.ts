import type { CliSocket } from "./contracts.ts";

/** Where an application listens to its client, as far as both know without having met. */
export const getCliSocket = ({
  platform,
  homeFolder,
  userName = "",
  isDevelopment = false,
}: {
  readonly platform: string;
  readonly homeFolder: string;
  /** Of the user on Windows. */
  readonly userName?: string | undefined;
  /** Lets an application under development run beside the user's own. */
  readonly isDevelopment?: boolean;
}): CliSocket => {
  const suffix = isDevelopment ? "-dev" : "";

  if (platform === "win32") {
    const pipe = `\\\\.\\pipe\\ostrel-cli${suffix}-${userName}`;

    return { path: pipe, address: pipe };
  }

  const path = `${homeFolder}/.k8sostrel/cli${suffix}.sock`;

  return { path, address: `unix://${path}` };
};

/** The client's program, seen from the folder of what comes with the application. */
export const getCliProgram = (platform: string, architecture: string): string =>
  platform === "win32" ? "cli/bin/ostrel.exe" : `cli/bin/ostrel-cli-${platform}-${architecture}`;
