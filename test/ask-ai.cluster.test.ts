/*
 * Runs the application against a shell script in place of the AI tool, first in a terminal that
 * the user types into, then in the background for an extension. Each test makes its own home,
 * where the script lies first on the PATH and leaves the output of a skill in the file "answer".
 * The tests type into the terminal, wait for the script's closing line and then check that file or
 * the window. Vitest runs the finish hooks in reverse order, so an application closes before its
 * home is removed.
 */
import { appendFile, mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { keepInstalledExtensions } from "./installed-extensions.ts";
import { openApplication } from "./open-application.ts";

/**
 * Stands in for the AI tool of the user: it finds its skills as the real ones do, and calls them as they say. Each
 * line that it is told is the name of a skill and its input.
 */
const tool = `#!/bin/sh
if [ "$1" = --print ]; then
  grep -q "first in <data-.*>default</data-" && echo "The pods."
  exit
fi
echo "started with [$*] for $(sed -n 's/.*clusterId "\\([^"]*\\)").*/\\1/p' AGENTS.md)"
while read -r skill input; do
  call=$(sed -n "s/^    \\(.*\\) '{ … }'$/\\1/p" ".claude/skills/ostrel-function-$skill/SKILL.md")
  eval "$call" '"$input"' > "$HOME/answer" 2>&1
  echo "$skill ended with $?"
done
`;

/**
 * The profile only takes effect in a shell that reads it, which is how the stub is found under the
 * name of the real command. The removal is registered right after the folder exists, so a later
 * failure still cleans up.
 */
const createHome = async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  await mkdir(join(home, "bin"));
  await writeFile(join(home, "bin", "claude"), tool, { mode: 0o755 });
  await writeFile(join(home, ".profile"), `export PATH="${home}/bin:$PATH"\n`);

  return home;
};

/**
 * Takes the last terminal in the page, and only the rows it has currently drawn, so text that has
 * scrolled away is not found.
 */
const getScreen = (page: Page) => page.locator(".xterm-rows").last().innerText();

/**
 * Plays the user at the terminal of one page. The home must be the one that the page's application
 * was opened with, as the answers are read from there.
 */
const createUser = (page: Page, home: string) => ({
  sees: (text: string) => expect.poll(() => getScreen(page)).toContain(text),
  tells: async (line: string) => {
    // The keys go to whatever has the focus, so the terminal is clicked first.
    await page.locator(".xterm-screen").last().click();
    await page.keyboard.type(`${line}\n`);
    // The split gives an array of one, which the template prints as its element: "list-clusters
    // {}" waits for "list-clusters ended with". The script writes the answer before it echoes that
    // line, so the file is complete by then. A skill told twice on one screen would match its
    // earlier line at once, which is why each is told once here.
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
  // The brackets hold the arguments of the tool, so a first start has none.
  await user.sees("started with [] for ");

  const { clusters } = JSON.parse(await user.tells("list-clusters {}"));
  expect(clusters).toMatchObject([{ contextName: "road", isConnected: true }]);

  // What is wrong with the resource shows in a notification, which the tool takes away again.
  const [{ clusterId }] = clusters;
  // The link names a cluster but no resource, which is what the notice complains about.
  const link = `ostrel://app/resource?clusterId=${clusterId}`;
  await before.page.locator(".xterm-screen").last().click();
  // The script takes the link for a skill and "x" for its input. No skill file lies at that path,
  // so the call stays empty and the shell runs "x" itself, which ends with 127, the status for a
  // command that is not found.
  await before.page.keyboard.type(`${link} x\n`);
  const written = before.page.locator(".xterm-rows").last().getByText(link).first();
  // Each change of the screen draws the line anew.
  await user.sees("ended with 127");
  const box = await written.elementHandle().then((line) => line?.boundingBox());
  // Without a box the click would land near the top left corner, and the wait for the notice would
  // then fail.
  const { x = 0, y = 0, height = 0 } = box ?? {};
  // The pointer travels in steps so that the terminal gets movements over the link before the
  // click. Sixty pixels from the start of the text is still within the link, and half the height
  // is the middle of the line.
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

  // The same home is opened again, this time without a kubeconfig. Nobody clicks the tool's
  // button, yet it must be back and carry on with "--continue".
  const { page, close } = await openApplication({ home, environment });
  onTestFinished(close);
  await createUser(page, home).sees("started with [--continue] for ");
  // What the user types as the window opens is not for the tool.
  expect(await page.locator(".Dock :focus").count()).toBe(0);

  await page.getByRole("button", { name: "Move into a window of its own" }).click();
  await page.getByText("In its own window").waitFor();
  // The context holds the main page and the new window, so the one that differs is the window. The
  // wait before this makes sure that the move has happened.
  const window = page
    .context()
    .pages()
    .find((each) => each !== page) as Page;
  await createUser(window, home).sees("started with [--continue] for ");
  // The button is pressed in the separate window, but the setting it leads to must show in the
  // main one.
  await window.getByRole("button", { name: "Choose the external terminal" }).click();
  await page.getByText("Leave it empty for the terminal of your system.").waitFor();
});

/**
 * The source of an extension, written to disk as CommonJS. Its button appends the text of each
 * answer, or the reason of a refusal, to its own label, so the label is a log of all the clicks.
 * The stub prints "The pods." only if the prompt holds "default" wrapped in data tags, so that
 * text also proves how the template was filled in.
 */
const advisor = `
const { createElement, useState } = require("react");
const { getFeature } = require("@k8sostrel/feature-core");
const { getInjectable2 } = require("@k8sostrel/injectable");
const { statusBarItemInjectionToken } = require("@k8sostrel/status-bar-contracts");
const { askAiForAnswerInjectionToken, getAskAiTemplate, getAskAiTemplateInjectableBunch } =
  require("@k8sostrel/ask-ai-contracts");

const template = getAskAiTemplate({
  id: "advice",
  use: "answer",
  title: "What to look at first",
  template: "What should I look at first in {namespace}?",
});
const item = getInjectable2({
  id: "advice-item",
  injectionToken: statusBarItemInjectionToken,
  consumptions: [askAiForAnswerInjectionToken],
  instantiate: (di) => () => {
    const ask = di.inject(askAiForAnswerInjectionToken.for(template).for(di.scopeIds))();
    const Component = () => {
      const [answers, setAnswers] = useState("");
      const add = (answer) => setAnswers(answers + answer);
      const getAdvice = () =>
        ask({ values: { namespace: "default" } }).then(
          ({ text }) => add(text),
          ({ reason }) => add(reason),
        );

      return createElement("button", { onClick: getAdvice }, "Advice: " + answers);
    };

    return { Component, position: "right", orderNumber: 90 };
  },
});
exports.feature = getFeature({
  id: "advisor",
  register: (di) => di.register(getAskAiTemplateInjectableBunch(template), item),
});`;

it("lets an extension ask the tool in the background, as long as the user wants that", async () => {
  const home = await createHome();
  const packageJsonPath = join(home, "advisor", "package.json");
  await mkdir(join(home, "advisor"));
  await writeFile(join(home, "advisor", "index.js"), advisor);
  // The extension may ask before the shell has told where the tool is.
  await appendFile(join(home, ".profile"), "sleep 3\n");
  await writeFile(packageJsonPath, '{"name":"@acme/advisor","version":"1.0.0","main":"index.js"}');
  await keepInstalledExtensions(home, [packageJsonPath]);
  const { page, close } = await openApplication({ home, environment: { SHELL: "/bin/bash" } });
  onTestFinished(close);

  await page.getByText("Advice:").click();
  await page.getByText("Let @acme/advisor get answers in the background").waitFor();
  await page.getByRole("button", { name: "Approve", exact: true }).click();
  // Waiting for the exact label means that the first answer is in. This click asks a second time,
  // and no approval is given again.
  await page.getByText("Advice: The pods.", { exact: true }).click();
  await page.getByText("Advice: The pods.The pods.").waitFor();

  await page.getByRole("button", { name: "Processes" }).click();
  // One entry for each of the two answers so far.
  await expect.poll(() => page.getByText("Answered").count()).toBe(2);
  await page.getByRole("button", { name: "Close" }).last().click();

  await page.getByRole("button", { name: "AI tools" }).click();
  await page.getByRole("menuitem", { name: "Preferences of AI tools" }).click();
  await page.getByRole("button", { name: "Extensions", exact: true }).click();
  await page.getByText("Extension: @acme/advisor").click();
  await page.getByRole("switch", { name: "Revoke" }).click();
  // After the revocation the same button gets a reason instead of a text, appended behind the two
  // earlier answers.
  await page.getByText("Advice:").click();
  await page.getByText("Advice: The pods.The pods.not-allowed").waitFor();
});
