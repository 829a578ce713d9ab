/*
 * Runs the unpacking against a fake `tar` that fails as on a full disk, with more output than Node
 * buffers by default. It checks that the cause is still recognised and nothing half-done stays
 * behind.
 */
import { createHash } from "node:crypto";
import { mkdtemp, readdir, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { Readable } from "node:stream";
import { expect, it, onTestFinished, vi } from "vitest";
import { unpackRelease } from "./unpack.ts";

it("knows a disk that is full from what tar says of thousands of files", async () => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-unpack-"));
  onTestFinished(() => rm(folder, { recursive: true }));
  // 30,000 lines of 51 bytes make about 1.5 MB, beyond the 1 MiB limit of `execFile`, so Node's
  // own error has to be replaced.
  const script = `#!/bin/sh
echo "tar: a/file: Wrote only 6656 of 10240 bytes" >&2
yes "tar: a/file: Cannot write: No space left on device" | head -n 30000 >&2
exit 2`;
  await writeFile(join(folder, "tar"), script, { mode: 0o755 });
  // The folder comes first so that this `tar` wins, and the old path remains for `yes` and `head`.
  vi.stubEnv("PATH", `${folder}:${process.env.PATH}`);
  onTestFinished(() => void vi.unstubAllEnvs());

  const content = Buffer.from("an archive");
  // Size and hash are right, so the failure comes from `tar` and not from the archive's check.
  const sha512 = createHash("sha512").update(content).digest("hex");
  const release = { version: "2.0.0", file: "a.tar.xz", size: content.length, sha512 };
  const unpacking = unpackRelease(folder, release, Readable.from([content]), () => {});

  await expect(unpacking).rejects.toMatchObject({
    code: "ENOSPC",
    message: "tar: a/file: Wrote only 6656 of 10240 bytes",
  });
  expect(await readdir(folder)).toEqual(["tar"]);
});
