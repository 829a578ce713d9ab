/*
 * Tries the secret store against a real keyring, in a desktop session started anew for each test,
 * and skips everything unless all four programs are installed. Stores are opened through the
 * session's environment, and what one seals is opened by another. A locked, missing or hanging
 * keyring must give undefined instead of a store.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { hasProgram, startSession } from "./desktop-session.fixture.ts";
import { runProgram } from "./run-program.ts";
import { openSecretStore } from "./secret-store.ts";

const isTestable = ["dbus-daemon", "dbus-send", "gnome-keyring-daemon", "secret-tool"].every(
  hasProgram,
);

describe.skipIf(!isTestable)("the secrets of a desktop session", () => {
  let session: Awaited<ReturnType<typeof startSession>>;

  beforeEach(async () => {
    session = await startSession();
  });

  afterEach(() => session.stop());

  // The password goes in through standard input. It has to be the same at each call, since one
  // test unlocks again what it has locked.
  const unlockKeyring = () =>
    runProgram("gnome-keyring-daemon", ["--replace", "--unlock", "--components=secrets"], {
      environment: session.environment,
      input: "password",
    });

  const lockKeyring = () =>
    runProgram(
      "dbus-send",
      [
        "--print-reply",
        "--dest=org.freedesktop.secrets",
        "/org/freedesktop/secrets",
        "org.freedesktop.Secret.Service.Lock",
        "array:objpath:/org/freedesktop/secrets/collection/login",
      ],
      { environment: session.environment },
    );

  const open = () => openSecretStore("Ostrel", session.environment);

  it("are sealed with one key, however many processes make it at once", async () => {
    await unlockKeyring();
    const stores = await Promise.all(Array.from({ length: 5 }, open));
    const later = await open();

    for (const [index, store] of stores.entries()) {
      const sealed = store?.encrypt(`tökën ${index}`);
      expect(Buffer.from(sealed ?? []).includes("tökën")).toBe(false);
      // Fails if any of the five had kept a key of its own: the later store knows only the one in
      // the keyring.
      expect(later?.decrypt(sealed ?? new Uint8Array())).toBe(`tökën ${index}`);
    }

    const changed = Uint8Array.from(later?.encrypt("token") ?? []);
    // Flips one bit of the sealed text: after 12 bytes of nonce and 16 of tag, the 5 bytes of
    // "token" end at index 32. The tag no longer fits, so decrypting throws.
    changed[changed.length - 1] = (changed.at(-1) ?? 0) ^ 1;
    expect(() => later?.decrypt(changed)).toThrow();
  });

  it("stay out of reach while the keyring is locked, and are there again afterwards", async () => {
    await unlockKeyring();
    const sealed = (await open())?.encrypt("token") ?? new Uint8Array();

    // A failed call would give undefined and leave the keyring open, so the lock itself is checked
    // first.
    expect(await lockKeyring()).toBeDefined();
    expect(await open()).toBeUndefined();

    await unlockKeyring();
    expect((await open())?.decrypt(sealed)).toBe("token");
  });

  it.each([
    ["is missing", ""],
    ["hangs", "exec /usr/bin/sleep 60"],
  ])("are not available when the keyring %s", async (_, script) => {
    const folder = session.environment.HOME;

    if (script) {
      writeFileSync(join(folder, "secret-tool"), `#!/bin/sh\n${script}`, { mode: 0o755 });
    }

    // With this folder as the whole PATH, only the script written above can be found as
    // secret-tool. That is why the script calls sleep by its full path.
    const environment = { ...session.environment, PATH: folder };
    expect(await openSecretStore("Ostrel", environment)).toBeUndefined();
  });
});
