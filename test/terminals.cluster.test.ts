/*
 * Drives terminals, logs and shells in pods through the application's window, with a cluster
 * started for each test. The hook creates a pod, starts the application as a user of that cluster
 * and opens the list of pods; the variables it fills are shared by the helpers and tests. Tests
 * then type into a terminal and poll its screen, since output arrives in its own time. The last
 * group asks the pod itself whether a program ended along with its shell.
 */
import { execFileSync } from "node:child_process";
import { basename, dirname } from "node:path";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { hasContainers, startCluster, type TestCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

let cluster: TestCluster;
let page: Page;
let kubeconfig: string;
let application: Awaited<ReturnType<typeof openApplication>>;

beforeEach(async () => {
  cluster = await startCluster();
  // Registered as soon as the cluster runs, so that it is also stopped when a later step of this
  // hook fails.
  onTestFinished(cluster.stop);
  // The container logs one line for the log test, then sleeps so that a shell can be opened in it.
  // Without a grace period, deleting the pod does not wait for the sleep.
  await cluster.create({
    apiVersion: "v1",
    kind: "Pod",
    metadata: { name: "talker" },
    spec: {
      terminationGracePeriodSeconds: 0,
      containers: [
        { name: "main", image: "busybox", command: ["sh", "-c", "echo good morning; sleep 1000"] },
      ],
    },
  });
  // No shell in a pod gets through the road.
  ({ kubeconfig } = await cluster.createUser({
    everywhere: [{ verbs: ["*"], apiGroups: ["*"], resources: ["*"] }],
  }));
  application = await openApplication({
    kubeconfig,
    environment: { SHELL: "/bin/bash" },
  });
  onTestFinished(application.close);
  ({ page } = application);

  // The cluster's entry bears the name of the kubeconfig file. The order goes from the outside in,
  // as an entry has to be shown before it can be clicked.
  for (const name of [basename(kubeconfig), "Workloads", "Pods"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }
});

const getScreen = () => page.locator(".xterm-rows").last().innerText();

/** Types at the shell's prompt, as a user would: what comes before it is lost. */
const typeLine = async (line: string) => {
  // A prompt such as "me@host:~$ " ends in # or $, perhaps with spaces after it. Without the m
  // flag the last $ means the end of the whole screen, so earlier prompts do not count.
  await expect.poll(getScreen).toMatch(/[#$]\s*$/);
  await page.locator(".xterm-screen").last().click();
  await page.keyboard.type(`${line}\n`);
};

const openTerminal = async () => {
  await page.getByRole("button", { name: "New tab" }).click();
  await page.getByRole("menuitem", { name: "Terminal session" }).click();
};

/**
 * The row is picked by the test's own namespace, where the hook created one pod. Playwright
 * refuses to click when several rows match.
 */
const openMenuOfPod = () =>
  page
    .getByRole("row")
    .filter({ hasText: cluster.namespace })
    .click({
      button: "right",
      position: { x: 80, y: 10 },
    });

it("opens a shell in which kubectl reaches the cluster, and which outlives the page", async () => {
  await openTerminal();

  // The variable lives in this shell process alone, so reading it after the reload shows that the
  // same shell is still running.
  await typeLine(`greeting=hello; kubectl get pods --namespace ${cluster.namespace}`);
  await expect.poll(getScreen).toContain("talker");

  await page.reload();
  await expect.poll(getScreen).toContain("talker");
  await typeLine('echo "$greeting again"');
  await expect.poll(getScreen).toContain("hello again");
});

it("gives a terminal more room, in which the user types on", async () => {
  await openTerminal();
  await expect.poll(getScreen).toMatch(/[#$]\s*$/);
  const dock = page.getByRole("region", { name: "Dock" });
  const { x, y, height } = (await dock.boundingBox()) as { x: number; y: number; height: number };
  // The drag starts 1 pixel inside the top edge and ends 99 above it, so the dock grows by exactly
  // 100.
  await page.mouse.move(x + 300, y + 1);
  await page.mouse.down();
  await page.mouse.move(x + 300, y - 99);
  await page.mouse.up();
  await expect.poll(async () => (await dock.boundingBox())?.height).toBe(height + 100);

  await page.getByRole("button", { name: "Full size" }).click();
  // Typed without a click, so the terminal must have kept the focus. The shell works out 42, which
  // means that the echo of the typed line cannot match.
  await page.keyboard.type("echo still $((40 + 2))\n");
  await expect.poll(getScreen).toContain("still 42");
  await page.getByRole("button", { name: "Exit full size" }).click();
});

it("follows the log of a pod", async () => {
  await openMenuOfPod();
  await page.getByRole("menuitem", { name: "Logs" }).click();

  await page.getByRole("log").getByText("good morning").waitFor();

  await page.getByPlaceholder("Search in logs").fill("good night");
  await page.getByRole("switch", { name: "Show only what is found" }).click();
  await page.getByText("No line matches the filter.").waitFor();
});

it.runIf(hasContainers)("opens a shell in a pod", async () => {
  await openMenuOfPod();
  await page.getByRole("menuitem", { name: "Shell" }).click();

  // A pod's host name is by default its own name. The screen must have it at the start of a line.
  await typeLine("hostname");
  await expect.poll(getScreen).toMatch(/^talker/m);
});

it.runIf(hasContainers).each([
  [
    "its tab closes",
    () => page.getByRole("region", { name: "Dock" }).getByRole("button", { name: "Close" }).click(),
  ],
  [
    "its cluster is disconnected",
    async () => {
      const name = basename(kubeconfig);
      await page.getByRole("treeitem", { name, exact: true }).click({ button: "right" });
      await page.getByRole("menuitem", { name: "Disconnect" }).click();
    },
  ],
  ["the application quits", () => page.close({ runBeforeUnload: true })],
  [
    "the application was killed, and starts again",
    async () => {
      const { home } = application;
      // SIGKILL leaves the application no chance to clean up, so ending the shell falls to the one
      // started next on the same home.
      application.application.kill("SIGKILL");
      onTestFinished((await openApplication({ home })).close);
    },
  ],
])("leaves nothing of a shell in a pod when %s", async (_, end) => {
  await openMenuOfPod();
  await page.getByRole("menuitem", { name: "Shell" }).click();
  // The random fraction sets this command apart from other sleeps in the pod, such as the
  // container's own.
  const program = `sleep ${10_000 + Math.random()}`;
  const isRunning = () =>
    execFileSync(
      `resources/${process.arch}/kubectl`,
      ["exec", "talker", "-n", cluster.namespace, "--", "ps", "-eo", "args"],
      { env: { KUBECONFIG: kubeconfig, HOME: dirname(kubeconfig) }, encoding: "utf8" },
    ).includes(program);

  await typeLine(program);
  // It must be seen running first, or its absence later would prove nothing.
  await expect.poll(isRunning).toBe(true);
  await end();

  await expect.poll(isRunning).toBe(false);
});
