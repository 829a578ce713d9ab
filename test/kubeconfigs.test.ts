/*
 * Checks that what users do to their clusters is written to the right files and is still there
 * after a restart. Each test gets a fresh home with a kubeconfig of two contexts, and open can be
 * called again on it, so that a second window finds what the first has left.
 */
import { mkdtemp, readdir, readFile, rm, stat, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";

/**
 * All contexts share one cluster and one user, so removing one context must leave those to the
 * others. The first name becomes the current context, so at least one is needed.
 */
const getKubeconfig = (...names: readonly string[]) => `# mine
apiVersion: v1
clusters:
- cluster: { server: "https://127.0.0.1:1" }
  name: some-cluster
users:
- name: some-user
  user: { token: secret }
contexts:
${names.map((name) => `- context: { cluster: some-cluster, user: some-user }\n  name: ${name}`).join("\n")}
current-context: ${names[0]}
`;

let home: string;

beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await writeFile(join(home, "kubeconfig"), getKubeconfig("shop", "bank"));
});

const open = async () => {
  const { page, close } = await openApplication({ home, kubeconfig: join(home, "kubeconfig") });
  let isOpen = true;

  // The test closes its first window itself and the hook would do so again at the end. The flag is
  // set before the wait, so a second call does nothing even while the first is still closing.
  const closeOnce = async () => {
    if (isOpen) {
      isOpen = false;
      await close();
    }
  };
  onTestFinished(closeOnce);

  return { page, close: closeOnce };
};

const getRow = (page: Page, name: string) => page.getByRole("treeitem", { name, exact: true });

const choose = async (page: Page, cluster: string, action: string) => {
  await getRow(page, cluster).click({ button: "right" });
  await page.getByRole("menuitem", { name: action }).click();
};

/**
 * Returns when both the dialog and the row have gone, so that files are not read while the removal
 * is still under way.
 */
const remove = async (page: Page, cluster: string) => {
  await choose(page, cluster, "Remove from Kubeconfig");
  await page.getByRole("button", { name: "Remove" }).click();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await getRow(page, cluster).waitFor({ state: "detached" });
};

it("keeps what users add, name and remove", async () => {
  const first = await open();
  await choose(first.page, "shop", "Cluster Settings");
  await first.page.getByLabel("Name").fill("Production");
  await first.page.keyboard.press("Enter");
  await first.page.getByRole("heading", { name: "Production" }).waitFor();

  await choose(first.page, "bank", "Cluster Settings");
  await first.page.getByText("Settings of bank").waitFor();
  await remove(first.page, "bank");
  await first.page.getByText("Settings of bank").waitFor({ state: "detached" });
  // The whole text is compared, so the comment on top and the layout have to survive the removal,
  // not just the remaining context.
  expect(await readFile(join(home, ".kube", "config"), "utf8")).toBe(getKubeconfig("shop"));

  await getRow(first.page, "Local Kubeconfigs").hover();
  await first.page.getByRole("button", { name: "Add Kubeconfigs" }).click();
  await first.page.getByRole("menuitem", { name: "Paste Kubeconfig" }).click();
  await first.page.locator(".MonacoEditor .view-lines").click();
  // Goes through the clipboard, because an editor that indents and closes brackets by itself could
  // change text that is typed.
  await first.page.evaluate((text) => navigator.clipboard.writeText(text), getKubeconfig("farm"));
  await first.page.keyboard.press("Control+V");
  await first.page.getByRole("button", { name: "Add Clusters" }).click();
  await getRow(first.page, "farm").waitFor();
  const pasted = join(home, "user-data", "kubeconfigs");
  const [file = ""] = await readdir(pasted);
  // The mask drops the bits for the kind of file: 0o100600 becomes 0o600, which lets just the
  // owner read and write it.
  expect((await stat(join(pasted, file))).mode & 0o777).toBe(0o600);
  await first.close();

  // The second start is given this file again, so bank has to be missing here as well.
  await writeFile(join(home, "kubeconfig"), getKubeconfig("shop"));
  const second = await open();
  await getRow(second.page, "Production").waitFor();
  // Nobody has opened the settings in this window, so the tab itself must have outlasted the
  // restart.
  await second.page.getByRole("heading", { name: "Production" }).waitFor();
  await remove(second.page, "farm");
  // farm was the only context in the pasted file, so the file has to go along with it.
  expect(await readdir(pasted)).toEqual([]);
});
