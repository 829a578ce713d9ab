/*
 * Checks that asking twice for the kubeconfig of a shell gives two separate copies, and that the
 * second request leaves the first copy as it is. It works with files in a temporary folder and
 * with the main features themselves; only the step that makes the shared kubeconfig is replaced.
 */
import { readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { result } from "#core/utilities/results/result.ts";
import { ensureKubeconfigFileInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import { substitute } from "#testing/overrides.ts";
import { writeKubeconfigOfShellInjectionToken } from "./main/contracts.ts";
import { clusterShellEnvMainFeature } from "./main/feature.ts";

it("leaves the namespace alone that the user has chosen in a shell", async () => {
  const shared = join(await createTemporaryFolder(), "kubeconfig");
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, fsMainFeature, clusterShellEnvMainFeature);
  // Writes the shared file afresh on each call, so the second copy holds the original text even
  // though the first was changed in between.
  substitute(di, ensureKubeconfigFileInjectionToken, async () => {
    await writeFile(shared, "ours");

    return result.ok(shared);
  });
  const write = di.inject(writeKubeconfigOfShellInjectionToken, "prod");

  const first = await write();
  expect(await readFile(first, "utf8")).toBe("ours");
  await writeFile(first, "changed by kubectl");
  const second = await write();

  expect(await readFile(first, "utf8")).toBe("changed by kubectl");
  expect(await readFile(second, "utf8")).toBe("ours");
});
