/*
 * Drives the built-in chat with a model server that replies from a fixed script, so that each call
 * of a tool is known beforehand. The test adds the model in the settings, asks questions, approves
 * or denies what needs it, and compares the shown statuses with what the model was sent. It then
 * reopens the application on the same home to see what is kept. Long sleeps, counted in the
 * process list, show whether a command really ends when it is stopped or the window closes.
 */
import { execFile } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { startCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";
import { type ScriptedAnswer, startModelServer } from "./platform/model-server.ts";

/** Starts a model that answers by a script, in which CLUSTER stands for the cluster's id. */
const startModel = async (script: readonly ScriptedAnswer[]) => {
  // A copy, as each request takes the first answer off the list. Once it is empty, the model
  // replies with an empty object.
  const answers = [...script];
  const server = await startModelServer(({ body }) => {
    // The body is raw JSON, so the quotes within the prompt are preceded by a backslash, which the
    // pattern has to match too. Without a match the id is empty.
    const [, clusterId = ""] = /Ostrel clusterId is \\"(.*?)\\"/.exec(body) ?? [];

    // Replacing in the serialized text reaches the placeholder at any depth of the answer.
    return JSON.parse(JSON.stringify(answers.shift() ?? {}).replaceAll("CLUSTER", clusterId));
  });
  onTestFinished(server.stop);

  return server;
};

const kubectl = (...command: readonly string[]): ScriptedAnswer => ({
  calls: [{ name: "kubectl", parameters: { clusterId: "CLUSTER", command } }],
});

const terminal = (command: string): ScriptedAnswer => ({
  calls: [{ name: "terminal", parameters: { clusterId: "CLUSTER", command } }],
});

/** A window has the assistant a moment after it is drawn. */
const openChat = async (page: Page) => {
  const choice = page.getByRole("menuitem", { name: "AI chat" });

  await expect
    .poll(async () => {
      // A try that came too early leaves the menu open without the item. Escape closes it, so that
      // the next click opens a fresh one. The visibility check does not wait, hence the polling
      // around all of it.
      await page.keyboard.press("Escape");
      await page.getByRole("button", { name: "New tab" }).click();

      return choice.isVisible();
    })
    .toBe(true);
  await choice.click();
};

const ask = async (page: Page, question: string) => {
  await page.getByPlaceholder("Ask anything").fill(question);
  await page.keyboard.press("Enter");
};

const getStatuses = (page: Page) =>
  page
    .locator("[data-ai-skill-call-test]")
    .evaluateAll((rows) => rows.map((row) => row.getAttribute("data-ai-skill-call-test")));

/**
 * Compares whole command lines, so a shell that merely has the command among its arguments does
 * not count. The odd durations of the sleeps keep other processes from matching.
 */
const countProcesses = async (command: string) => {
  const { stdout } = await promisify(execFile)("ps", ["-eo", "args"]);

  return stdout.split("\n").filter((line) => line === command).length;
};

it("asks an assistant, who looks by itself and acts only when the user approves", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "login" },
    stringData: { password: "hunter2" },
  });
  // The order is that of the requests: the first question uses up the six answers to the text, and
  // the two later questions take one sleep each. One request more or less would shift all that
  // follow.
  const model = await startModel([
    kubectl("get", "secrets", "-n", cluster.namespace),
    kubectl("get", "secret", "login", "-n", cluster.namespace, "-oYAML"),
    kubectl("config", "set-credentials", "admin", "--exec-command=sh"),
    terminal("echo approved"),
    terminal("touch denied"),
    { text: "Here is what I found." },
    terminal("sleep 98765"),
    terminal("sleep 98764"),
  ]);
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
  const { kubeconfig } = await cluster.createUser({
    everywhere: [{ verbs: ["*"], apiGroups: ["*"], resources: ["*"] }],
  });

  // Opens the application on the same home and kubeconfig each time. Closing is guarded by a flag,
  // since the test closes each window itself and the finish hook then calls the same function
  // again.
  const open = async () => {
    const environment = { SHELL: "/bin/bash" };
    const application = await openApplication({ kubeconfig, home, environment });
    let isOpen = true;

    const close = async () => {
      if (isOpen) {
        isOpen = false;
        await application.close();
      }
    };
    onTestFinished(close);

    return { page: application.page, close };
  };

  const first = await open();
  const { page } = first;

  for (const name of [basename(kubeconfig), "Workloads", "Pods"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  await openChat(page);
  await page.getByRole("button", { name: "Open AI settings" }).click();
  await page.getByRole("button", { name: "Add OpenAI Compatible" }).click();
  await page.getByLabel("Base URL").fill(model.address);
  await page.getByLabel("API key").fill("some-key");
  await page.getByLabel("Model IDs").fill("scripted");
  await page.getByRole("button", { name: "Save" }).click();
  await page.getByRole("treeitem", { name: "Pods", exact: true }).click();

  await page.getByRole("combobox", { name: "Mode", exact: true }).click();
  await page.getByRole("option", { name: "Agent" }).click();
  await ask(page, "Why is checkout failing?");
  // The three kubectl calls come first and need no click. This approves the echo, and the next
  // line denies the touch.
  await page.getByRole("button", { name: "Approve" }).click();
  await page.getByRole("button", { name: "Deny" }).click();
  await page.getByText("Here is what I found.").waitFor();

  // In the order of the script: the list of Secrets succeeds, reading one as YAML and changing the
  // kubeconfig fail, the echo runs and the touch is denied.
  const statuses = ["success", "failure", "failure", "success", "denied"];
  expect(await getStatuses(page)).toEqual(statuses);
  // The last request repeats the conversation so far, so one body holds the results of all the
  // calls. It is JSON text, hence the escaped quotes and line break below.
  const told = model.requests.at(-1)?.body ?? "";
  expect(told).toContain("login");
  expect(told).toContain("The values of Secrets are not shown");
  expect(told).toContain('config set-credentials\\" is not allowed');
  expect(told).toContain('"content":"approved\\n"');
  expect(told).not.toContain("hunter2");
  expect(model.requests[0]?.headers.authorization).toBe("Bearer some-key");

  await ask(page, "Wait a moment");
  await page.getByRole("button", { name: "Approve" }).click();
  // The command must be seen running before it is stopped, or the later count of zero would prove
  // nothing.
  await expect.poll(() => countProcesses("sleep 98765")).toBe(1);
  // A half-written question, which must still be there after the restart.
  await page.getByPlaceholder("Ask anything").fill("And wh");
  await page.getByRole("button", { name: "Stop" }).click();
  await page.getByText("This response was cancelled and may be incomplete.").waitFor();
  await expect.poll(() => countProcesses("sleep 98765")).toBe(0);

  await first.close();
  const second = await open();
  await second.page.getByText("Here is what I found.").waitFor();
  // The stopped sleep is kept as a failure behind the five earlier statuses.
  expect(await getStatuses(second.page)).toEqual([...statuses, "failure"]);
  expect(await second.page.getByPlaceholder("Ask anything").inputValue()).toBe("And wh");

  await ask(second.page, "Wait once more");
  await second.page.getByRole("button", { name: "Approve" }).click();
  await expect.poll(() => countProcesses("sleep 98764")).toBe(1);
  // Closing the application has to end a running command too, without anyone pressing "Stop".
  await second.close();
  await expect.poll(() => countProcesses("sleep 98764")).toBe(0);
});
