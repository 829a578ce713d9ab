import { readFile } from "node:fs/promises";
import type { OperatingSystem } from "#core/container/for-operating-systems.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { platformInjectionToken } from "#core/platform/contracts.ts";
import { runProgram } from "#desktop/main/system/run-program.ts";

type Source = {
  readonly read: () => Promise<string | undefined>;
  /** Finds the id in what was read. */
  readonly pattern: RegExp;
};

const cryptographyKey = "HKEY_LOCAL_MACHINE\\SOFTWARE\\Microsoft\\Cryptography";

export const sources: Readonly<Record<OperatingSystem, Source>> = {
  // Before its first start, a system has another word there.
  linux: {
    read: () => readFile("/etc/machine-id", "utf8").catch(() => undefined),
    pattern: /^([\da-f]{32})$/m,
  },
  darwin: {
    read: () => runProgram("ioreg", ["-rd1", "-c", "IOPlatformExpertDevice"]),
    pattern: /"IOPlatformUUID" = "([^"]+)"/,
  },
  win32: {
    read: () => runProgram("reg", ["query", cryptographyKey, "/v", "MachineGuid", "/reg:64"]),
    pattern: /MachineGuid\s+REG_SZ\s+(\S+)/,
  },
};

/** The name of this machine with the operating system, if it has one. */
export const getNativeMachineIdInjectable = getInjectable({
  id: "get-native-machine-id",
  causesSideEffects: true,
  instantiate: (di) => {
    const { read, pattern } = sources[di.inject(platformInjectionToken)];

    return async () => pattern.exec((await read()) ?? "")?.[1];
  },
});
