/*
 * Checks where the machine id comes from: the kept state, the file of the previous store, or the
 * computation. Most of it goes through start, which plays one start of the application with a
 * fresh container, while the map of files lives on between starts. The later tests lift the
 * override of the computation, or try the patterns for each operating system directly.
 */
import { describe, expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { logInfoInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { json } from "#core/utilities/parsers/json.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  readJsonFileInjectable,
  removeFileIfExistsInjectionToken,
} from "#storage/file-system/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { machineIdInjectionToken } from "../contracts.ts";
import { computeMachineIdInjectable } from "./compute-machine-id.ts";
import { machineIdMigrateFromOstrelIdFeature } from "./feature.ts";
import { machineIdPersistedStateInjectable } from "./machine-id.ts";
import { getNativeMachineIdInjectable, sources } from "./native-machine-id.ts";

const previousStore =
  "/user-data/extension-store/vovuravarev-ostrel-extension/local-metadata-store.json";

describe("the machine id", () => {
  // Shared by all starts, so that a second start sees what the first has left behind.
  const files = new Map<string, string>();

  // The argument plays the id that an earlier run has kept; without it, the state starts out as
  // undefined.
  const start = async (keptId?: string) => {
    const di = getMainDiForUnitTesting({
      additionalFeatures: [machineIdMigrateFromOstrelIdFeature],
    });
    const logged: string[] = [];
    const log = (message: string) => void logged.push(message);
    getOverrideOf(di, logInfoInjectionToken).mockImplementation(log);
    getOverrideOf(di, logWarningInjectionToken).mockImplementation(log);
    substitute(di, directoryForUserDataInjectionToken, Promise.resolve("/user-data"));
    getOverrideOf(di, readJsonFileInjectable).mockImplementation(async (path) =>
      json.parse(files.get(path) ?? ""),
    );
    getOverrideOf(di, removeFileIfExistsInjectionToken).mockImplementation(async (path) => {
      files.delete(path);

      return result.ok();
    });

    // The state has to be filled before the application starts, since the start already reads the
    // kept id.
    const state = await di.inject(machineIdPersistedStateInjectable).promise();
    state.set(keptId);
    await di.inject(startApplicationInjectionToken)();
    // Two requests at the same time have to agree on one id, and the state has to hold it
    // afterwards.
    const [id, sameId] = await Promise.all([
      di.inject(machineIdInjectionToken),
      di.inject(machineIdInjectionToken),
    ]);
    expect(sameId).toBe(id);
    expect(state.get()).toBe(id);

    return { di, id, logged };
  };

  it("is taken over from the previous store, whose file stays until the id is surely kept", async () => {
    files.set(previousStore, `{ "machineId": "abc", "other": 1 }`);

    // Nothing is kept yet, so "abc" comes from the file. The step after loading finds no id from
    // an earlier run and leaves the file alone.
    const first = await start();
    expect(first).toMatchObject({ id: "abc", logged: ["Migrating machine id storage"] });
    expect(files.has(previousStore)).toBe(true);

    // Now "abc" counts as kept: no migration is logged, and the file goes.
    const second = await start(first.id);
    expect(second).toMatchObject({ id: "abc", logged: [] });
    expect(files.has(previousStore)).toBe(false);
  });

  // The text "{" is no JSON, so the read fails without a warning. The number 7 can be read but is
  // no text, which is worth one.
  it.each([
    ["{", []],
    [`{ "machineId": 7 }`, ["Failed to migrate machine-id storages"]],
  ])("is computed when the previous store holds %s, which is removed", async (text, warnings) => {
    files.set(previousStore, text);

    expect(await start()).toMatchObject({
      id: "some-machine-id",
      logged: ["Migrating machine id storage", ...warnings, "Computing machine id"],
    });
    expect(files.has(previousStore)).toBe(false);
  });

  it("hides what the operating system calls the machine, and is random without that", async () => {
    const { di } = await start("kept");
    // Containers for unit tests replace the computation by a fixed id, so the real one has to be
    // brought back first.
    di.unoverride(computeMachineIdInjectable);
    const getNativeMachineId = getOverrideOf(di, getNativeMachineIdInjectable);
    const compute = di.inject(computeMachineIdInjectable);

    // The expected digest is that of "abc": the id is put into lower case before it is hashed.
    getNativeMachineId.mockResolvedValue("ABC");
    expect(await compute()).toBe(
      "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad",
    );

    getNativeMachineId.mockResolvedValue(undefined);
    expect(await compute()).toMatch(/^[\da-f]{8}-[\da-f]{4}-4/);
  });

  it.each([
    ["linux", "dea1b2c3d4e5f60718293a4b5c6d7e8f\n", "dea1b2c3d4e5f60718293a4b5c6d7e8f"],
    ["linux", "uninitialized\n", undefined],
    ["darwin", `  | {\n  |   "IOPlatformUUID" = "564D1F-AB"\n  | }`, "564D1F-AB"],
    ["win32", "\r\nHKEY…\r\n    MachineGuid    REG_SZ    1ab-2cd\r\n\r\n", "1ab-2cd"],
  ] as const)("is read on %s from %j", (platform, text, id) => {
    // The first group is the id. The word "uninitialized" is not 32 hexadecimal digits, so nothing
    // matches.
    expect(sources[platform].pattern.exec(text)?.[1]).toBe(id);
  });
});
