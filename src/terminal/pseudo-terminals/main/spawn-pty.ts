import { getInjectable } from "#core/container/injectable.ts";
import { type SpawnPty, spawnPtyInjectionToken } from "./contracts.ts";

export const spawnPtyInjectable = getInjectable({
  id: "spawn-pty",
  injectionToken: spawnPtyInjectionToken,
  causesSideEffects: true,
  instantiate: async (): Promise<SpawnPty> => {
    // The start has no use for it.
    const { spawn } = await import("@lydell/node-pty");

    return (command, args, options) =>
      spawn(command, [...args], { ...options, env: { ...options.env } });
  },
});
