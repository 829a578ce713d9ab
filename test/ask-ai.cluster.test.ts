import { mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

/**
 * Stands in for the AI tool of the user: it finds its skills as the real ones do, and calls them as they say. Each
 * line that it is told is the name of a skill and its input.
 */
const tool = `#!/bin/sh
echo "started with [$*] for $(sed -n 's/.*clusterId "\\([^"]*\\)").*/\\1/p' AGENTS.md)"
while read -r skill input; do
  call=$(sed -n "s/^    \\(.*\\) '{ … }'$/\\1/p" ".claude/skills/ostrel-function-$skill/SKILL.md")
  eval "$call" '"$input"' > "$HOME/answer" 2>&1
  echo "$skill ended with $?"
done
`;

const createHome = async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await mkdir(join(home, "bin"));
  await writeFile(join(home, "bin", "claude"), tool, { mode: 0o755 });
  await writeFile(join(home, ".profile"), `export PATH="${home}/bin:$PATH"\n`);

  return home;
};

const getScreen = (page: Page) => page.locator(".xterm-rows").last().innerText();

const createUser = (page: Page, home: string) => ({
  sees: (text: string) => expect.poll(() => getScreen(page)).toContain(text),
  tells: async (line: string) => {
    await page.locator(".xterm-screen").last().click();
    await page.keyboard.type(`${line}\n`);
    await expect.poll(() => getScreen(page)).toContain(`${line.split(" ", 1)} ended with`);

    return readFile(join(home, "answer"), "utf8");
  },
});

it("runs the user's own AI tool beside the pods, which it can show him things in", async () => {
  const home = await createHome();
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name: "greetings" },
    data: { morning: "hello" },
  });
  const environment = { SHELL: "/bin/bash" };

  const before = await openApplication({
    home,
    kubeconfig: cluster.kubeconfigOfRoad,
    environment,
  });
  await before.page.getByRole("treeitem", { name: "road", exact: true }).click();
  await before.page.getByRole("treeitem", { name: "Namespaces", exact: true }).click();
  await before.page.getByRole("cell", { name: cluster.namespace, exact: true }).waitFor();
  await before.page.getByRole("button", { name: "Claude Code" }).click();
  const user = createUser(before.page, home);
  await user.sees("started with [] for ");

  const { clusters } = JSON.parse(await user.tells("list-clusters {}"));
  expect(clusters).toMatchObject([{ contextName: "road", isConnected: true }]);

  // What is wrong with the resource shows in a notification, which the tool takes away again.
  const [{ clusterId }] = clusters;
  const link = `ostrel://app/resource?clusterId=${clusterId}`;
  await before.page.locator(".xterm-screen").last().click();
  await before.page.keyboard.type(`${link} x\n`);
  const written = before.page.locator(".xterm-rows").last().getByText(link).first();
  const { x, y, height } = (await written.boundingBox()) as {
    x: number;
    y: number;
    height: number;
  };
  await before.page.mouse.move(x + 60, y + height / 2, { steps: 3 });
  await before.page.mouse.click(x + 60, y + height / 2);
  const notice = before.page.getByText("has no ");
  await notice.waitFor();
  const { notifications } = JSON.parse(await user.tells("list-notifications {}"));
  expect(notifications).toMatchObject([{ status: "error" }]);
  await user.tells(`dismiss-notification ${JSON.stringify({ id: notifications[0].id })}`);
  await notice.waitFor({ state: "detached" });

  await user.tells(
    `show-resource-details ${JSON.stringify({
      clusterId,
      kind: "ConfigMap",
      apiVersion: "v1",
      name: "greetings",
      namespace: cluster.namespace,
    })}`,
  );
  await before.page.getByText("morning").first().waitFor();
  await before.close();

  const { page, close } = await openApplication({ home, environment });
  onTestFinished(close);
  await createUser(page, home).sees("started with [--continue] for ");

  await page.getByRole("button", { name: "Move into a window of its own" }).click();
  await page.getByText("In its own window").waitFor();
  const window = page
    .context()
    .pages()
    .find((each) => each !== page) as Page;
  await createUser(window, home).sees("started with [--continue] for ");
  await window.getByRole("button", { name: "Choose the external terminal" }).click();
  await page.getByText("Leave it empty for the terminal of your system.").waitFor();
});
