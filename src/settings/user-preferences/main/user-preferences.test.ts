/*
 * Starts main without a renderer and checks what passes from the stored file into the preferences
 * and back. A test first prepares the files it needs under /data, then starts the application and
 * compares the boxes with the stored JSON. The files have to be there before the start, because
 * migrations and loading happen during it. A restart shows what lasts beyond one run.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import { beforeEach, expect, it, type Mock } from "vitest";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { setLoginItemSettingsInjectable } from "#core/desktop-operations/main/contracts.ts";
import { httpsProxyUserPreferenceStateInjectionToken } from "#settings/proxies/contracts.ts";
import { httpsProxyMigrationMainFeature } from "#settings/proxies/main/feature.ts";
import { fileProblemsInjectionToken } from "#storage/file-problems/contracts.ts";
import { type FileSystem, fsInjectable } from "#storage/file-system/main/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import {
  allowUntrustedCAsInjectable,
  colorThemeDefaultConfig,
  colorThemeInjectable,
  editorTabSizeInjectable,
  openAtLoginInjectable,
  shellInjectable,
  syncKubeconfigEntriesInjectable,
} from "../contracts.ts";
import { userPreferencesMainFeature } from "./feature.ts";

const file = "/data/ostrel-user-store.json";

let di: Container;
let start: () => Promise<void>;
let restart: () => Promise<void>;
let fs: FileSystem;
let setLoginItemSettings: Mock;
let httpsProxy: IObservableValue<string | undefined>;

beforeEach(() => {
  ({
    mainDi: di,
    startApplication: start,
    restartApplication: restart,
  } = getApplicationStubForTesting({
    mainFeatures: [userPreferencesMainFeature, httpsProxyMigrationMainFeature],
    rendererFeatures: null,
  }));
  fs = di.inject(fsInjectable);
  fs.mkdirSync("/data");
  // The proxy has a box of its own outside the preferences. It starts undefined, so a test can
  // tell a value taken over from one set beforehand.
  httpsProxy = observable.box();
  setLoginItemSettings = getOverrideOf(di, setLoginItemSettingsInjectable);
  // Both substitutes have to be in place before a test starts the application, since the code that
  // runs then awaits them.
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve("/data"));
  substitute(di, httpsProxyUserPreferenceStateInjectionToken, Promise.resolve(httpsProxy));
});

const write = (path: string, content: unknown) => fs.writeFileSync(path, JSON.stringify(content));
const readStored = () => JSON.parse(fs.readFileSync(file, "utf8"));

it("stores only what differs from the defaults, and starts with it again", async () => {
  await start();
  expect(readStored().preferences).toEqual({ updateChannel: "latest" });

  runInAction(() => {
    di.inject(editorTabSizeInjectable).set(4);
    di.inject(openAtLoginInjectable).set(true);
    // A copy with the same content as the default. Values are compared by structure, so no theme
    // turns up in the file below.
    di.inject(colorThemeInjectable).set({ ...colorThemeDefaultConfig });
  });
  // Forgets the calls made so far, so the single call expected below comes from the restart.
  setLoginItemSettings.mockClear();
  await restart();

  expect(readStored().preferences).toEqual({
    openAtLogin: true,
    editorConfiguration: { tabSize: 4 },
    updateChannel: "latest",
  });
  expect(di.inject(editorTabSizeInjectable).get()).toBe(4);
  expect(setLoginItemSettings.mock.calls).toEqual([[{ openAtLogin: true, args: ["--hidden"] }]]);
});

it("takes over what older versions have stored", async () => {
  write("/data/config.json", {
    preferences: {
      shell: "/bin/fish",
      httpsProxy: "http://proxy:8080",
      syncKubeconfigEntries: [{ filePath: "/own" }],
    },
  });
  // Only a is added. The path of b doesn't exist, c lies in the folder of stored kubeconfigs, d
  // under extension_data, e directly in the default folder, and f names no path.
  write("/data/ostrel-cluster-store.json", {
    clusters: [
      { id: "a", kubeConfigPath: "/clusters/a" },
      { id: "b", kubeConfigPath: "/clusters/missing" },
      { id: "c", kubeConfigPath: "/data/kubeconfigs/c" },
      { id: "d", kubeConfigPath: "/data/extension_data/some/d" },
      { id: "e", kubeConfigPath: "/home/some-user/.kube/e" },
      { id: "f" },
    ],
  });

  // Folders do as well as files here, since only existence is checked. They exist so that c, d and
  // e are turned down for their place and not for being absent.
  for (const path of [
    "/clusters/a",
    "/data/kubeconfigs/c",
    "/data/extension_data/some/d",
    "/home/some-user/.kube/e",
  ]) {
    fs.mkdirSync(path, { recursive: true });
  }

  await start();

  expect(di.inject(shellInjectable).get()).toBe("/bin/fish");
  expect(di.inject(syncKubeconfigEntriesInjectable).get()).toEqual([
    { filePath: "/own" },
    { filePath: "/home/some-user/.kube" },
    { filePath: "/clusters/a" },
  ]);
  expect(readStored()).toMatchObject({
    preferences: { shell: "/bin/fish" },
    __internal__: { migrations: { version: "6.0.0" } },
  });
  expect(fs.existsSync("/data/config.json")).toBe(false);

  // Polled, because the proxy may leave the file only after the start has resolved.
  await expect.poll(() => readStored().preferences).not.toHaveProperty("httpsProxy");
  expect(httpsProxy.get()).toBe("http://proxy:8080");
});

it("keeps the proxy that the user has set since an older version", async () => {
  write(file, { preferences: { httpsProxy: "http://old:8080" } });
  // Set before the start, so that the takeover finds a value already there and has to leave it
  // alone.
  runInAction(() => httpsProxy.set("http://new:8080"));
  await start();

  await expect.poll(() => readStored().preferences).not.toHaveProperty("httpsProxy");
  expect(httpsProxy.get()).toBe("http://new:8080");
});

it("keeps what newer versions have stored, until the user sets something else", async () => {
  const preferences = {
    hologram: true,
    terminalTheme: "as the weather",
    editorConfiguration: { tabSize: "wide", rulers: [80] },
    terminalConfig: "as in the editor",
    updateChannel: "nightly",
  };
  write(file, { preferences });
  await start();

  // The stored "wide" is no valid size, so the box falls back to its default of 2, while the file
  // keeps the text.
  expect(di.inject(editorTabSizeInjectable).get()).toBe(2);
  expect(readStored().preferences).toEqual(preferences);

  // The detour over 8 is needed. Setting 2 right away would equal what the box holds, so its
  // observer wouldn't fire and "wide" would stay. The change to 8 clears it, and back at 2 the
  // size is left out of the file, while rulers remains.
  runInAction(() => di.inject(editorTabSizeInjectable).set(8));
  runInAction(() => di.inject(editorTabSizeInjectable).set(2));
  await restart();

  expect(readStored().preferences).toEqual({
    ...preferences,
    editorConfiguration: { rulers: [80] },
  });
});

it("saves preferences also while a migration fails, and tries it again", async () => {
  write(file, { preferences: { shell: "/bin/fish" } });
  // JSON that breaks off makes the migration throw, yet shell is loaded all the same.
  fs.writeFileSync("/data/ostrel-cluster-store.json", '{"clusters": [');
  await start();
  expect(di.inject(shellInjectable).get()).toBe("/bin/fish");

  runInAction(() => di.inject(shellInjectable).set("/bin/zsh"));
  // The path has to exist, or the second attempt would skip it.
  fs.mkdirSync("/clusters");
  write("/data/ostrel-cluster-store.json", {
    clusters: [{ id: "a", kubeConfigPath: "/clusters" }],
  });
  // The failed attempt didn't count as done, so the migration runs again, now with a store it can
  // read.
  await restart();

  expect(di.inject(shellInjectable).get()).toBe("/bin/zsh");
  expect(di.inject(syncKubeconfigEntriesInjectable).get()).toContainEqual({
    filePath: "/clusters",
  });
});

it("sets a damaged file aside, and saves preferences again", async () => {
  fs.writeFileSync(file, '{"preferences": {"shell"');
  await start();

  // The damaged text lives on under a name with a tilde. If there were no such file, the read
  // below would throw and fail the test.
  const aside = fs.readdirSync("/data").find((name) => name.includes("~"));
  expect(fs.readFileSync(`/data/${aside}`, "utf8")).toBe('{"preferences": {"shell"');
  // What the user may have forbidden doesn't begin again.
  expect(readStored().preferences).toEqual({
    allowErrorReporting: false,
    downloadKubectlBinaries: false,
    updateChannel: "latest",
  });
  expect(di.inject(allowUntrustedCAsInjectable).get()).toBe(false);
  expect([...di.inject(fileProblemsInjectionToken)]).toEqual([
    [file, expect.stringContaining(`${file} was damaged`)],
  ]);
});

it("leaves the login item alone while the file can't be read", async () => {
  // A folder in place of the file makes reading fail, but not as a missing file would, which would
  // just mean defaults.
  fs.mkdirSync(file);
  await start();

  expect(di.inject(openAtLoginInjectable).get()).toBe(false);
  // The box holds false, but that is only the default. The reaction that tells the system waits
  // until the storage is initialized, so no call may come from it.
  expect(setLoginItemSettings).not.toHaveBeenCalled();
});
