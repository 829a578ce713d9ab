import { execFile } from "node:child_process";
import { mkdir, mkdtemp, readdir, readFile, rm, truncate, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { dirname, join } from "node:path";
import { promisify } from "node:util";
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { directoryForLogsInjectionToken } from "#core/application-paths/contracts.ts";
import { homeDirectoryInjectionToken } from "#core/basics/contracts.ts";
import type { Factory } from "#core/container/alias.ts";
import { createContainer } from "#core/container/container.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { applicationVersionInjectionToken } from "#core/platform/contracts.ts";
import type { SaveDialogAnswer } from "#desktop/contracts.ts";
import { createTemporaryFolderInjectionToken } from "#storage/temporary-folders/main/contracts.ts";
import { type LogExportContributor, logExportContributorInjectionToken } from "../contracts.ts";
import { createLogsArchiveInjectable } from "./archive.ts";
import { exportLogFilesToArchiveInjectable } from "./export-logs.ts";

let folder: string;

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), "export-logs-test-"));
});

afterEach(() => rm(folder, { recursive: true }));

const write = async (path: string, text: string) => {
  await mkdir(dirname(join(folder, path)), { recursive: true });
  await writeFile(join(folder, path), text);
};

const provide = <F extends Factory>(token: InjectionToken2<F>, factory: F, id = token.id) =>
  getInjectable2({ id: `test-${id}`, injectionToken: token, instantiate: () => factory });

const exportLogs = async (
  answer: SaveDialogAnswer,
  ...contributors: readonly LogExportContributor[]
) => {
  const logError = vi.fn<(message: string, ...data: readonly unknown[]) => void>();
  const di = createContainer("test");
  di.permitSideEffects();
  di.register(
    createLogsArchiveInjectable,
    exportLogFilesToArchiveInjectable,
    provide(logErrorInjectionToken, () => logError),
    provide(homeDirectoryInjectionToken, () => folder),
    provide(applicationVersionInjectionToken, () => "2026.12.1"),
    provide(directoryForLogsInjectionToken, async () => join(folder, "logs")),
    provide(createTemporaryFolderInjectionToken, () => (name) => mkdtemp(join(folder, name))),
    provide(showFileSaveDialogInjectionToken, () => async () => answer),
    ...contributors.map((contributor) =>
      provide(logExportContributorInjectionToken, () => contributor, contributor.id),
    ),
  );
  await di.inject(exportLogFilesToArchiveInjectable)();

  return logError;
};

const key = ["-----BEGIN PRIVATE KEY-----", "c2VjcmV0", "-----END PRIVATE KEY-----"];

it("saves all logs without secrets, the system and what others have to tell", async () => {
  await write(
    "logs/2026-12-21T19-40-00.123Z/ostrel-main.log",
    [
      "Started",
      "Authorization: Bearer c2VjcmV0c2VjcmV0",
      `token eyJhbGciOi.c2VjcmV0.c2VjcmV0, ${key.join("\\n")}`,
      ...key,
      "client-key-data: LS0tLS1CRUdJTic2VjcmV0==",
      "Proxy https://anna:c2VjcmV0@proxy:3128/ found",
      "x".repeat(200_000),
    ].join("\n"),
  );
  await write(".k8sostrel/lima/vm/lima.yaml", "cpus: 2");
  await write(".k8sostrel/lima/vm/disk", "not text");
  await write(".k8sostrel/lima/vm/serial.log", "");
  const tooLarge = join(folder, ".k8sostrel/lima/vm/serial.log");
  await truncate(tooLarge, 3 * 1024 ** 3);
  const filePath = join(folder, "logs.zip");

  const logError = await exportLogs(
    { canceled: false, filePath },
    { id: "user", getContent: async () => ({ filename: "user.json", content: "{}" }) },
    { id: "nobody", getContent: async () => undefined },
    { id: "failing", getContent: () => Promise.reject(new Error("no answer")) },
  );

  const unpacked = join(folder, "unpacked");
  await promisify(execFile)("unzip", [filePath, "-d", unpacked]);
  const files = await readdir(unpacked, { recursive: true, withFileTypes: true });
  expect(
    files
      .filter((file) => file.isFile())
      .map(({ name }) => name)
      .toSorted(),
  ).toEqual(["lima.yaml", "ostrel-main.log", "systeminfo.json", "user.json"]);

  const log = await readFile(join(unpacked, "2026-12-21T19-40-00.123Z/ostrel-main.log"), "utf8");
  expect(log).not.toContain("c2VjcmV0");
  expect(log.split("\n")).toEqual([
    "Started",
    "Authorization: [blanked]",
    "token [blanked], [blanked]",
    "[blanked]",
    "client-key-data: [blanked]",
    "Proxy https://[blanked]@proxy:3128/ found",
    "x".repeat(200_000),
  ]);
  expect(JSON.parse(await readFile(join(unpacked, "systeminfo.json"), "utf8"))).toMatchObject({
    version: "2026.12.1",
    osInfo: { platform: process.platform },
  });
  expect(logError.mock.calls.map(([message]) => message)).toEqual([
    `[LOGS-EXPORT] Could not get ${tooLarge}, but creating logs export without it`,
    '[LOGS-EXPORT] Could not get content from contributor "failing", but creating logs export without it',
  ]);
});

it("does nothing when the user cancels, and logs why nothing was saved", async () => {
  expect(await exportLogs({ canceled: true, filePath: "" })).not.toHaveBeenCalled();
  expect(await readdir(folder)).toEqual([]);

  vi.stubEnv("TMPDIR", folder);
  onTestFinished(() => void vi.unstubAllEnvs());
  const missing = join(folder, "missing", "logs.zip");
  expect(await exportLogs({ canceled: false, filePath: missing })).toHaveBeenCalledExactlyOnceWith(
    "[LOGS-EXPORT] Could not export logs",
    expect.objectContaining({ code: "ENOENT" }),
  );
  expect(await readdir(folder)).toEqual([]);
});
