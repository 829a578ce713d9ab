/*
 * Connects a main process and a window, and lets both open the same store on a real file. The
 * tests follow a model on its way between the two and to the disk, also when listeners change it
 * again, writes fail or the keyring refuses. The file outlives each start, so starting twice
 * within a test stands for a restart of the application.
 */
import { mkdir, readdir, readFile, rm, rmdir, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, it, vi } from "vitest";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import {
  EncryptionError,
  isEncryptionNotAvailableError,
  openSecretStoreInjectionToken,
  type SecretStore,
} from "#storage/secrets/contracts.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { advanceFakeTime, useFakeTime } from "#testing/time.ts";
import {
  getStoreInitializer,
  initializeElectronSyncStoreInjectionToken,
  modelUpdateEventName,
  OstrelSyncStore,
} from "../contracts.ts";
// biome-ignore lint/plugin: the two processes meet here
import { syncedStoresWindowFeature } from "../page/feature.ts";
import { encryptedModelExists } from "./contracts.ts";
import { syncedStoresMainFeature } from "./feature.ts";

/**
 * Encryption is the default here, and tests that want to read the file as JSON turn it off.
 */
const initializeTokens = getStoreInitializer("tokens", { token: "" }, OstrelSyncStore, {
  preferEncryption: true,
});

/** Turns texts around, and refuses what it hasn't written. */
const secrets: SecretStore = {
  // "abc" becomes "sealed:cba". The prefix keeps it from parsing as JSON, so the file counts as
  // encrypted.
  encrypt: (text) => new TextEncoder().encode(`sealed:${[...text].reverse().join("")}`),
  decrypt: (bytes) =>
    [...new TextDecoder().decode(bytes).replace("sealed:", "")].reverse().join(""),
};

let folder: string;
let storePath: string;
let main: Container;
let window: Container;

beforeEach(async () => {
  folder = await createTemporaryFolder();
  storePath = join(folder, "tokens.json");
});

const start = async (keyring: SecretStore | undefined) => {
  ({ main, window } = await connectProcesses({
    main: [syncedStoresMainFeature],
    window: [syncedStoresWindowFeature],
  }));
  // Has to precede the first opening of a store, which injects it.
  main.override(openSecretStoreInjectionToken, () => async () => keyring);
};

/**
 * A window gets no path, as it follows main's store of the same name.
 */
const open = (di: Container, options = {}) =>
  initializeTokens(di.inject(initializeElectronSyncStoreInjectionToken), {
    storePath: di === main ? storePath : undefined,
    ...options,
  });

it("keeps a model encrypted, and the same in all processes", async () => {
  await start(secrets);
  // The window asks first, before main has a store that could answer.
  const [inWindow, inMain] = await Promise.all([open(window), open(main)]);
  const told: unknown[] = [];
  inMain.store.events.on(modelUpdateEventName, (model) => told.push(model));

  await inWindow.update({ token: "from window" });
  expect(told).toEqual([{ token: "from window" }]);
  await inMain.update({ token: "from main" });
  // Main's update doesn't wait for the windows to receive the model, hence the polling.
  await expect.poll(() => inWindow.store.getModel()).toEqual({ token: "from main" });

  expect(await encryptedModelExists(storePath)).toBe(true);
  // The mask drops the bits for the type of the file and keeps the permissions.
  expect((await stat(storePath)).mode & 0o777).toBe(0o600);
  await start(secrets);
  expect((await open(main)).store.getModel()).toEqual({ token: "from main" });
});

it("never lets a model jump back that a window has just changed", async () => {
  await start(secrets);
  const [inWindow] = await Promise.all([open(window), open(main)]);
  const told: unknown[] = [];
  inWindow.store.events.on(modelUpdateEventName, (model) => told.push(model));

  // Main tells its other stores right after the windows, whom the message has yet to reach.
  const inMain = await open(main);
  const second = new Promise((resolve) => {
    inMain.store.events.once(modelUpdateEventName, () =>
      resolve(inWindow.update({ token: "second" })),
    );
  });
  await inWindow.update({ token: "first" });
  await second;

  // An echo of "first" that arrives after "second" would show up here as a third entry.
  expect(told).toEqual([{ token: "first" }, { token: "second" }]);
});

it("writes the latest of many models last, also while the application closes", async () => {
  await start(undefined);
  const tokens = await open(main, { preferEncryption: false });
  const numbers = Array.from({ length: 20 }, (_, index) => String(index));

  // None is awaited, so up to twenty saves are queued when the application closes.
  for (const token of numbers) {
    void tokens.update({ token });
  }
  await main.inject(closeApplicationInjectionToken)();

  expect(JSON.parse(await readFile(storePath, "utf8"))).toEqual({ token: "19" });
});

it("writes a model even when that has failed for longer than anybody waits", async () => {
  // Comes before the start, so that the pauses between attempts run on fake time.
  useFakeTime();
  await start(undefined);
  const tokens = await open(main, { preferEncryption: false });
  const inWindow = await open(window);
  await rm(storePath);
  // A folder in the place of the file makes every write fail, even for root, whom permissions
  // wouldn't stop.
  await mkdir(storePath);
  const told = vi.fn();
  tokens.update({ token: "new" }).catch(told);
  // Or its next change would take this one back.
  await expect.poll(() => inWindow.store.getModel()).toEqual({ token: "new" });
  const pass = () => advanceFakeTime(1_000);
  // Passes a second per look until the attempts are given up and the caller is told, once.
  await expect.poll(() => pass().then(() => told.mock.calls), { interval: 1 }).toHaveLength(1);

  await rmdir(storePath);

  // The caller has its error already, so this write comes from the save that was queued again.
  // Until then reading fails, and the text of that error keeps the polling going.
  await expect
    .poll(() => pass().then(() => readFile(storePath, "utf8").catch(String)))
    .toContain("new");
});

it.each(["main", "window"])(
  "keeps everywhere what a listener in %s makes of a change",
  async (place) => {
    await start(undefined);
    const [inWindow, inMain] = await Promise.all([
      open(window),
      open(main, { preferEncryption: false }),
    ]);
    const { store } = place === "main" ? inMain : inWindow;
    let renewal: Promise<void> | undefined;
    // Listens once, or the renewed model would set off the next renewal without end.
    store.events.once(modelUpdateEventName, () => {
      renewal = store.setModel({ token: "renewed" });
    });

    await inWindow.update({ token: "expired" });
    // The renewal has a save of its own, which may finish after that of the expired model.
    await renewal;

    expect(JSON.parse(await readFile(storePath, "utf8"))).toEqual({ token: "renewed" });
    expect(inMain.store.getModel()).toEqual({ token: "renewed" });
    expect(inWindow.store.getModel()).toEqual({ token: "renewed" });
  },
);

/**
 * Throws the kind of error that isn't tried again, so the tests needn't wait a minute.
 */
const refuse = () => {
  throw new EncryptionError("failed", "Encrypting failed");
};

it("goes on once the keyring no longer refuses", async () => {
  const encrypt = vi.fn(secrets.encrypt);
  await start({ ...secrets, encrypt });
  const [inWindow, inMain] = await Promise.all([open(window), open(main)]);
  // Only now, as opening has already encrypted the default model.
  encrypt.mockImplementationOnce(refuse);
  await expect(inWindow.update({ token: "refused" })).rejects.toThrow("Encrypting failed");

  // The refused save must not block the chain for this one.
  await inMain.update({ token: "next" });

  await expect.poll(() => inWindow.store.getModel()).toEqual({ token: "next" });
  expect(secrets.decrypt(await readFile(storePath))).toContain("next");
});

it("encrypts a plain file as soon as there is a keyring that does", async () => {
  await writeFile(storePath, '{"token":"old"}');

  // No keyring and a refusing one end alike: the file stays plain and can still be changed.
  for (const keyring of [undefined, { ...secrets, encrypt: refuse }]) {
    await start(keyring);
    await (await open(main)).update({ token: "plain" });
    expect(JSON.parse(await readFile(storePath, "utf8"))).toEqual({ token: "plain" });
  }

  await start(secrets);
  expect((await open(main)).store.getModel()).toEqual({ token: "plain" });
  // No update came before this, so opening alone has encrypted the file.
  expect(await readFile(storePath, "utf8")).toMatch(/^sealed:/);
});

it("refuses to store in the clear, or to take what it can't read", async () => {
  await start(undefined);
  await expect(open(main)).rejects.toSatisfy(isEncryptionNotAvailableError);
  // Refusing comes before writing, so not even an empty file is left.
  expect(await readdir(folder)).toEqual([]);

  await writeFile(storePath, secrets.encrypt('{"token":"secret"}'));
  await expect(open(main)).rejects.toSatisfy(isEncryptionNotAvailableError);
  // Without the wish for encryption the keyring isn't asked, and the sealed bytes are just bad
  // JSON.
  await expect(open(main, { preferEncryption: false })).rejects.toThrow(
    `Store file ${storePath} is not valid JSON.`,
  );
  // None of the refusals has put the default model over the secret.
  expect(await readFile(storePath, "utf8")).toMatch(/^sealed:/);
});
