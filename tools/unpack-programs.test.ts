/*
 * Unpacks the real programs into a temporary folder, once for all tests, and checks them against
 * the `programs.json` written beside them. The tests share that folder, and the last one damages
 * and adds files in it, so it restores what it breaks by unpacking again.
 */
import { execFileSync } from "node:child_process";
import { createHash } from "node:crypto";
import {
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  statSync,
  truncateSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { unpackPrograms } from "./unpack-programs.ts";

describe("the programs that come with the application", () => {
  const resources = mkdtempSync(join(tmpdir(), "ostrel-resources-"));
  const programs = join(resources, "binaries/client");
  const kubectl = join(programs, "linux/x64/kubectl");
  const record = join(resources, "programs.json");
  const readRecord = () => JSON.parse(readFileSync(record, "utf8"));
  const hashOf = (path: string) => createHash("sha256").update(readFileSync(path)).digest("hex");

  beforeAll(() => unpackPrograms(resources));
  afterAll(() => rmSync(resources, { recursive: true }));

  // The layer holds Linux programs for x64, and a version is recorded only where the program can
  // run.
  it.runIf(process.platform === "linux" && process.arch === "x64")(
    "run, and are the versions on record",
    () => {
      const print = (program: string, ...options: string[]) =>
        String(execFileSync(join(programs, "linux/x64", program), ["version", ...options]));

      // The record is sorted by path, so `linux/x64/helm` comes before `linux/x64/kubectl`.
      const [helm, kubectl] = readRecord();
      expect(print("helm", "--template", "{{.Version}}")).toBe(`v${helm.version}`);
      expect(print("kubectl", "--client")).toContain(`Client Version: v${kubectl.version}\n`);
    },
  );

  it("are left alone until one is damaged or another one is added", async () => {
    const whole = hashOf(kubectl);
    // Unpacking moves a new file into place, which would show here as a later time of change.
    const unpackedAt = statSync(kubectl).ctimeMs;

    await unpackPrograms(resources);
    expect(statSync(kubectl).ctimeMs).toBe(unpackedAt);

    const added = join(programs, "win32/arm64/kubectl.exe");
    mkdirSync(join(programs, "win32/arm64"), { recursive: true });
    writeFileSync(added, "for Windows");
    // Cutting the file short renews its time of change, which is then later than the record's.
    truncateSync(kubectl, 1000);

    await unpackPrograms(resources);
    expect(hashOf(kubectl)).toBe(whole);
    // Versions are left out, as they depend on the computer that runs this.
    expect(readRecord()).toMatchObject([
      { program: "helm", platform: "linux", architecture: "x64" },
      { program: "kubectl", platform: "linux", architecture: "x64", sha256: whole },
      { program: "kubectl", platform: "win32", architecture: "arm64", sha256: hashOf(added) },
    ]);
  });
});
