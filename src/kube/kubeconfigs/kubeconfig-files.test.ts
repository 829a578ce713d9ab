/*
 * Tests how a kubeconfig is read and how a context is taken out of it, with main and a window
 * connected and a real file on disk. The window calls shared functions, main works on the file,
 * and the tests then compare the file's text. They start from the same text, which can't be read
 * until a test replaces its `*secret`.
 */
import { chmod, readFile, stat, symlink, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { beforeEach, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { connectClusterProcesses } from "#testing/main/cluster-processes.ts";
import { createTemporaryFolder } from "#testing/main/temporary-folder.ts";
import {
  loadValidatedConfigFromFileInjectionToken,
  readKubeconfigContextsInjectable,
  removeContextFromKubeconfigInjectable,
} from "./contracts.ts";
import { clusterKubeconfigFeature } from "./feature.ts";
import { clusterKubeconfigFilesFeature } from "./main/feature.ts";

/**
 * Holds what a careless rewrite would spoil: comments, mappings in both styles, the quoted "0123",
 * the bare 0400 and an empty `extensions`. `*secret` is an alias without an anchor, which is an
 * error in YAML.
 */
const text = `# my clusters
clusters:
- cluster:
    server: https://shop # the shop
  name: shop
contexts:
- context: {cluster: shop, user: me}
  name: old
# what I use
- context:
    cluster: shop
    user: me
  name: "0123"
current-context: old
extensions:
users:
- name: me
  user:
    password: 0400
    token: *secret
`;

let filePath: string;
let main: Container;
let window: Container;

beforeEach(async () => {
  const folder = await createTemporaryFolder();
  filePath = join(folder, "config");
  ({ main, window } = await connectClusterProcesses({
    folder,
    main: [clusterKubeconfigFilesFeature],
    window: [clusterKubeconfigFeature],
  }));
});

it("takes a context out of a file, and leaves the rest as the user has written it", async () => {
  const valid = text.replace("*secret", "secret");
  await writeFile(filePath, valid);
  await chmod(filePath, 0o640);
  const link = `${filePath}-link`;
  // The calls name the link and the checks read the file behind it, so a change that replaced the
  // link instead would be noticed.
  await symlink(filePath, link);
  const remove = window.inject(removeContextFromKubeconfigInjectable);

  expect(await window.inject(readKubeconfigContextsInjectable)(link)).toEqual({
    isOk: true,
    value: { names: ["old", "0123"], current: "old" },
  });

  await remove(link, "old", { newCurrentContext: "0123" });
  // Only the two lines of the context go. The new current context keeps the quotes of "0123",
  // without which it could be read as a number.
  const withoutOld = valid
    .replace("- context: {cluster: shop, user: me}\n  name: old\n", "")
    .replace("current-context: old", 'current-context: "0123"');
  expect(await readFile(filePath, "utf8")).toBe(withoutOld);
  expect((await stat(filePath)).mode & 0o777).toBe(0o640);

  // Without a new current context the old one stays, though its context is gone. The file is not
  // in the folder of pasted kubeconfigs, so it is kept with an empty list.
  await remove(link, "0123");
  expect(await readFile(filePath, "utf8")).toMatch(/^contexts: \[\]\ncurrent-context: "0123"$/m);
});

it("takes out one of two contexts with the same name: the one in use", async () => {
  // The two differ in their cluster alone, which tells afterwards which one is left.
  const [first, second] = ["shop", "other"].map(
    (cluster) => `- context: {cluster: ${cluster}, user: me}\n  name: twice\n`,
  );
  const valid = text.replace("*secret", "secret");
  await writeFile(filePath, valid.replace("contexts:\n", `contexts:\n${first}${second}`));

  await window.inject(removeContextFromKubeconfigInjectable)(filePath, "twice");
  expect(await readFile(filePath, "utf8")).toBe(
    valid.replace("contexts:\n", `contexts:\n${second}`),
  );
});

it("tells of what it can't read without a word of it", async () => {
  await writeFile(filePath, text);

  for (const outcome of [
    await main.inject(loadValidatedConfigFromFileInjectionToken)(filePath, "old"),
    await window.inject(removeContextFromKubeconfigInjectable)(filePath, "old"),
  ]) {
    expect(outcome).toMatchObject({ isOk: false, error: expect.any(Error) });
    // The stack holds the message too, so this covers both.
    expect(String((outcome as { error: Error }).error.stack)).not.toContain("secret");
  }

  expect(await readFile(filePath, "utf8")).toBe(text);
});
