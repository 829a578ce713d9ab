/*
 * Writes resources into the editor of the application, saves some and leaves a secret unsaved,
 * then looks at the cluster and at the files in the home. The application has to be closed before
 * the files are searched, and the home has to outlive it, so the test makes and removes the home
 * itself.
 */
import { mkdtemp, readdir, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished, vi } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

const findFilesWith = async (folder: string, text: string) => {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const files = entries
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name));
  // Latin-1 decodes any byte, so plain text is found in binary files too. A file that can't be
  // read counts as empty, which keeps contents and files in step by index.
  const contents = await Promise.all(files.map((file) => readFile(file, "latin1").catch(() => "")));

  return files.filter((_, index) => contents[index]?.includes(text));
};

it("creates what users write, and keeps their secrets off the disk", async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const { page, close } = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });
  let isOpen = true;
  const closeOnce = async () => {
    if (isOpen) {
      // Set before the wait, so the hook at the end does nothing once the test has closed the
      // application itself.
      isOpen = false;
      await close();
    }
  };
  onTestFinished(closeOnce);

  // Replaces all that the editor holds. JSON is valid YAML, so objects joined by "---" form one
  // text of several documents.
  const write = async (...objects: readonly { readonly kind: string; readonly name: string }[]) => {
    await page.locator(".monaco-editor .view-lines").click();
    await page.keyboard.press("Control+A");
    await page.keyboard.insertText(
      objects
        .map(({ kind, name }) =>
          JSON.stringify({
            apiVersion: "v1",
            kind,
            metadata: { name, namespace: cluster.namespace },
            ...(kind === "Secret" && { stringData: { password: "correct-horse" } }),
          }),
        )
        .join("\n---\n"),
    );
  };

  for (const title of ["road", "Nodes"]) {
    await page.getByRole("treeitem", { name: title, exact: true }).click();
  }

  await page.getByRole("button", { name: "New tab" }).click();
  await page.getByRole("menuitem", { name: "Create resource" }).click();
  // The unknown kind stands in the middle: "third" shows that a failure doesn't stop the objects
  // after it.
  await write(
    { kind: "ConfigMap", name: "first" },
    { kind: "Nonsense", name: "second" },
    { kind: "ConfigMap", name: "third" },
  );
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByText("Failed to apply resources").waitFor();
  await vi.waitFor(async () => {
    for (const name of ["first", "third"]) {
      const path = `/api/v1/namespaces/${cluster.namespace}/configmaps/${name}`;
      expect((await cluster.request("GET", path)).body.metadata).toMatchObject({ name });
    }
  }, 20_000);

  await write({ kind: "Secret", name: "login" });
  // A pause, after which drafts are kept.
  await page.waitForTimeout(1_500);
  await closeOnce();
  expect(await findFilesWith(home, "correct-horse")).toEqual([]);
  // Shows that the draft did reach the disk and that the search finds such files; without it, an
  // empty result above would prove little.
  expect(await findFilesWith(home, "create-resource")).not.toEqual([]);
});
