import { randomBytes } from "node:crypto";
import { mkdir } from "node:fs/promises";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import { configFolder } from "./base-folders.ts";
import { tryLock } from "./file-lock.ts";
import { runProgram } from "./run-program.ts";

type Options = { readonly environment: NodeJS.ProcessEnv; readonly signal: AbortSignal };

/** Storing into a keyring that is locked, or not there yet, would ask the user for a password. */
const canStore = async (options: Options) => {
  const isLocked = await runProgram(
    "dbus-send",
    [
      "--session",
      "--print-reply",
      "--dest=org.freedesktop.secrets",
      "/org/freedesktop/secrets/aliases/default",
      "org.freedesktop.DBus.Properties.Get",
      "string:org.freedesktop.Secret.Collection",
      "string:Locked",
    ],
    options,
  );

  return isLocked?.includes("boolean false");
};

const findOrMakeKey = async (applicationName: string, options: Options) => {
  const attributes = ["application", applicationName, "purpose", "encryption"];
  // Unlike "lookup", "search" tells a key that is locked away from one that isn't there.
  const found = await runProgram("secret-tool", ["search", ...attributes], options);

  if (found !== "") {
    return found && /^secret = (.+)$/m.exec(found)?.[1];
  }

  if (!(await canStore(options))) {
    return undefined;
  }

  const key = randomBytes(32).toString("base64");
  const stored = await runProgram(
    "secret-tool",
    ["store", `--label=${applicationName}`, ...attributes],
    { ...options, input: key },
  );

  return stored === undefined ? undefined : key;
};

/**
 * The application's own 256-bit key from the user's keyring, made at the first call. Undefined when
 * there is no keyring or it stays locked.
 */
export const readKeyringKey = async (
  applicationName: string,
  environment: NodeJS.ProcessEnv,
): Promise<Uint8Array | undefined> => {
  if (process.platform !== "linux") {
    return undefined;
  }

  const folder = join(configFolder(environment), applicationName);
  const signal = AbortSignal.timeout(5_000);
  await mkdir(folder, { recursive: true, mode: 0o700 });

  while (!signal.aborted) {
    // Two processes that both find no key would make one each.
    const unlock = tryLock(join(folder, "keyring.lock"));

    if (unlock) {
      try {
        const key = await findOrMakeKey(applicationName, { environment, signal });

        return key ? Buffer.from(key, "base64") : undefined;
      } finally {
        unlock();
      }
    }

    await setTimeout(20);
  }

  return undefined;
};
