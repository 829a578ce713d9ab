import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";

/** The folders that the desktop shell names. */
export const namedFolders = [
  "home",
  "appData",
  "userData",
  "sessionData",
  "temp",
  "exe",
  "module",
  "desktop",
  "documents",
  "downloads",
  "music",
  "pictures",
  "videos",
  "logs",
  "crashDumps",
  "recent",
  "assets",
] as const;

/** Where everything is, settled once for all processes. */
export type AppPathsState = Readonly<Record<(typeof namedFolders)[number] | "currentApp", string>>;

export const appPathsStateInjectionToken =
  getServiceInjectionToken<Promise<AppPathsState>>("app-paths-state");

export const appPathsChannel = getRequestChannel<void, AppPathsState>("app-paths");
