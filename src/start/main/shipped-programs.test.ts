/*
 * Compares the digests registered for Linux on x64 with ones computed from the program files
 * themselves, so both the list and the files must be there before it runs.
 */
import { createHash } from "node:crypto";
import { readFile } from "node:fs/promises";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { helmBinaryChecksumInjectionToken } from "#helm/program/main/contracts.ts";
import { kubectlBinaryChecksumInjectionToken } from "#kube/kubectl/contracts.ts";
import { helmChecksumsBunch, kubectlChecksumsBunch } from "./shipped-programs.ts";

it.each([
  ["helm", helmBinaryChecksumInjectionToken],
  ["kubectl", kubectlBinaryChecksumInjectionToken],
])("knows the digest of the %s that comes with the application", async (name, token) => {
  const di = createContainer("main");
  di.register(helmChecksumsBunch, kubectlChecksumsBunch);
  // The path is relative, so the test has to run from the folder that holds `resources`.
  const program = await readFile(`resources/binaries/client/linux/x64/${name}`);

  expect(di.inject(token.for("linux").for("x64"))).toBe(
    createHash("sha256").update(program).digest("hex"),
  );
});
