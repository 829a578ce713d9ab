/*
 * Checks what the files hold for values with secret keys, and what comes back from them, with a
 * keyring that is there, missing or slow to open. Each test starts the processes on its own
 * temporary folder, changes values through a window, closes so that they reach the disk, and then
 * reads the raw files or starts anew with another keyring. That folder is all that carries state
 * from one start to the next.
 */
import { readdir, readFile, stat } from "node:fs/promises";
import { join } from "node:path";
import { observable, runInAction } from "mobx";
import { beforeEach, expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { type SecretStore, secretStorageKeyInjectionToken } from "#storage/secrets/contracts.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { getPersistedInjectionToken } from "../contracts.ts";
import { startProcesses } from "./processes.fixture.ts";

let userData: string;

beforeEach(async () => {
  userData = await createTemporaryFolder();
});

/** Turns texts around, and refuses what it hasn't written. */
const keyring: SecretStore = {
  encrypt: (text) => new TextEncoder().encode(`sealed:${[...text].reverse().join("")}`),
  decrypt: (bytes) => {
    // Bytes without the mark split into a single part, so the text falls back to an empty one.
    // Parsing that as JSON throws, which is how `unseal` comes to give nothing.
    const [, text = ""] = new TextDecoder().decode(bytes).split("sealed:");

    return [...text].reverse().join("");
  },
};

const start = async (getSecrets: () => Promise<SecretStore | undefined>) => {
  const processes = await startProcesses({
    userData,
    features: [
      getFeature({
        id: "secret-keys",
        register: (di) =>
          di.register(
            getInjectable({
              id: "passwords-are-secret",
              injectionToken: secretStorageKeyInjectionToken,
              // A prefix: it covers `["passwords", "a"]`, but not `["names"]`.
              instantiate: () => ["passwords"],
            }),
          ),
      }),
    ],
    openSecretStore: getSecrets,
  });
  const { window } = await processes.openWindow();

  // Resolves once the stored value, if there is one, is in the box. An empty text therefore means
  // that nothing could be restored.
  const getBox = (...key: readonly string[]) =>
    window
      .inject(getPersistedInjectionToken)(key, observable.box("", { deep: false }))
      .promise();

  return { ...processes, getBox };
};

const readFiles = async () => {
  const folder = join(userData, "persisted-state");
  const names = await readdir(folder);
  const texts = await Promise.all(names.map((name) => readFile(join(folder, name), "utf8")));

  return texts.join("\n");
};

const change = async (
  keys: readonly (readonly string[])[],
  value: string,
  secrets?: SecretStore,
) => {
  const { getBox, close } = await start(async () => secrets);

  for (const key of keys) {
    const box = await getBox(...key);
    runInAction(() => box.set(value));
  }

  // The files are complete only after this, so callers may read them as soon as `change` resolves.
  await close();
};

it("has secrets encrypted in its files, and all else as it is", async () => {
  await change([["passwords", "a"], ["names"]], "planted", keyring);

  const text = await readFiles();
  // Both values were set to the same text. One match means that the secret one is there only in
  // its encrypted form.
  expect(text.match(/planted/g)).toHaveLength(1);
  expect(text).toContain('["names"]');

  const { getBox, close } = await start(async () => keyring);
  expect((await getBox("passwords", "a")).get()).toBe("planted");
  await close();
});

it("encrypts what was written without a keyring, for the user alone, once there is one", async () => {
  await change([["passwords", "a"]], "planted");
  expect(await readFiles()).toContain("planted");
  const folder = join(userData, "persisted-state");
  const [name = ""] = await readdir(folder);
  // The mask drops the bits for the type of file and leaves the permissions: reading and writing
  // for the owner, nothing for others.
  expect((await stat(join(folder, name))).mode & 0o777).toBe(0o600);

  // Nothing is set in this run, so the value must be encrypted without a change to it.
  const { getBox, close } = await start(async () => keyring);
  expect((await getBox("passwords", "a")).get()).toBe("planted");
  await close();

  expect(await readFiles()).not.toContain("planted");
});

it("lets nobody wait for a slow keyring who needs no secret", async () => {
  await change([["passwords", "a"], ["names"]], "planted", keyring);
  const opening = Promise.withResolvers<SecretStore>();
  const { getBox, close } = await start(() => opening.promise);
  // Not awaited yet: it can't resolve before the keyring opens, which happens only further down.
  const secret = getBox("passwords", "a");

  expect((await getBox("names")).get()).toBe("planted");
  opening.resolve(keyring);
  expect((await secret).get()).toBe("planted");
  await close();
});

it("keeps what a locked keyring hides, also when the value is set anew", async () => {
  await change([["passwords", "a"]], "planted", keyring);

  const { getBox, close } = await start(async () => undefined);
  const box = await getBox("passwords", "a");
  expect(box.get()).toBe("");
  runInAction(() => box.set("new"));
  await close();

  // Without a keyring the new value is written unsealed, under its own type. The mark is found
  // only if the earlier, encrypted content is still somewhere in the folder.
  expect(await readFiles()).toContain('"sealed"');
});
