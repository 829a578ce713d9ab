import { execFile } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { hasProgram } from "#desktop/main/system/desktop-session.fixture.ts";
import { startStandIn } from "./cluster/stand-in/start-stand-in.ts";
import { openApplication } from "./open-application.ts";
import { startAgentRunner } from "./platform/agent-runner.ts";
import { createHomeWithoutBrowser } from "./platform/home.ts";
import { startPlatform } from "./platform/start-platform.ts";
import { startApplication } from "./start-application.ts";

/**
 * Put first in `PATH`, so that the command finds these programs before any installed on the
 * machine.
 */
const programs = resolve(`resources/binaries/client/${process.platform}/${process.arch}`);

/** Does in a terminal what the user was told to. */
const runInTerminal = (command: string, kubeconfig: string) => {
  // An empty folder to work in keeps whatever the command writes out of the repository.
  const folder = mkdtempSync(join(tmpdir(), "terminal-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));

  // Rejects when the command exits with another code than 0, which fails the test at that step.
  return promisify(execFile)("sh", ["-c", command], {
    cwd: folder,
    env: { ...process.env, PATH: `${programs}:${process.env.PATH}`, KUBECONFIG: kubeconfig },
  });
};

const openAs = async (person: string, environment: NodeJS.ProcessEnv) => {
  const { home, signIn } = await createHomeWithoutBrowser();
  const { page, display, close } = await openApplication({ home, environment });
  onTestFinished(close);
  await signIn(page, `id-of-${person}`);

  return {
    page,
    row: (name: string) => page.getByRole("treeitem", { name, exact: true }),
    /** As the system does for a link in its browser. */
    openLink: (link: string) =>
      once(
        startApplication(home, { environment: display.environment, parameters: [link] }),
        "exit",
      ),
  };
};

/** Takes the link that others are sent out of the one for the web. */
const shareTab = async (page: Page, name: RegExp) => {
  // Without these rights the page could not read back the link that sharing has copied.
  await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
  await page.getByRole("tab", { name }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Share" }).click();
  await page.locator("desktop-modal").waitFor({ state: "attached" });
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  // Gives null for text that is no URL and for a URL without `c`. For a link ending in `?c=abc` it
  // gives "abc".
  const readLink = async () =>
    URL.parse(await page.evaluate(() => navigator.clipboard.readText()))?.searchParams.get("c");
  // The clipboard is filled some time after the key press, so it is read again until a link is
  // there.
  await expect.poll(readLink).toBeTruthy();

  return (await readLink()) as string;
};

const chooseFromMenu = async (page: Page, row: string, item: string) => {
  await page.getByRole("treeitem", { name: row, exact: true }).click({ button: "right" });
  await page.getByRole("menuitem", { name: item }).click();
};

// The command that the user is given needs both programs, so without them the test is skipped.
it.skipIf(!["curl", "envsubst"].every(hasProgram))(
  "shares a cluster with a team by one command",
  async () => {
    const [platform, cluster] = await Promise.all([
      startPlatform(),
      startStandIn({ population: {} }),
    ]);
    onTestFinished(platform.stop);
    onTestFinished(cluster.stop);
    // Works on the cluster's side with its kubeconfig and is told the platform's relay, the way by
    // which Carla reaches the nodes later on.
    const runner = startAgentRunner(cluster.kubeconfig, platform.relay);
    onTestFinished(runner.stop);

    const anna = await openAs("anna", platform.environment);
    await anna.row("Spaces").hover();
    await anna.row("Spaces").locator("[data-create-entity-test]").click();
    await anna.page.getByRole("textbox", { name: "Name" }).fill("lab");
    await anna.page.keyboard.press("Enter");
    const getFocused = () => anna.page.evaluate(() => document.activeElement?.ariaLabel);
    // A new space takes the focus under the name just typed, which also shows that it exists
    // before its menu is opened.
    await expect.poll(getFocused).toBe("lab");
    await chooseFromMenu(anna.page, "lab", "Add cluster");
    await anna.page.getByRole("textbox", { name: "Cluster Name" }).fill("trials");
    await anna.page.getByRole("button", { name: "Generate Command" }).click();
    const command = anna.page.getByRole("dialog").locator("code");
    await command.waitFor();
    // Run with the cluster's own kubeconfig, as its administrator would. Anna's application is not
    // given that file.
    await runInTerminal(await command.innerText(), cluster.kubeconfig);
    await anna.page.keyboard.press("Escape");
    await chooseFromMenu(anna.page, "lab", "Open");
    const owners = anna.page.getByRole("group", { name: "Owners" });
    await owners.getByText("Anna Berg").waitFor();
    // Nobody could give the space back to its only owner.
    expect(await owners.getByRole("button").count()).toBe(0);
    await chooseFromMenu(anna.page, "lab", "Invite");
    await anna.page.getByRole("textbox", { name: "User name" }).fill("carla");
    await anna.page.keyboard.press("Enter");
    await anna.page.getByText("carla is invited").waitFor();
    await anna.page.keyboard.press("Escape");

    const carla = await openAs("carla", platform.environment);
    await carla.row("Spaces").click();
    const accept = carla.page.getByRole("button", { name: "Accept" });
    // Accepted by keyboard, so that the focus can be followed: the button vanishes, and the focus
    // must land on the space, not get lost.
    await accept.press("Enter");
    await accept.waitFor({ state: "detached" });
    await expect
      .poll(() => carla.page.evaluate(() => document.activeElement?.ariaLabel))
      .toBe("lab");
    // Opened again while Carla's answer is still fresh, to see that the open dialog learns of it
    // by itself.
    await chooseFromMenu(anna.page, "lab", "Invite");
    // Where nobody looks anew, that takes up to a minute.
    await anna.page
      .getByRole("dialog")
      .getByText("Nobody is invited now.")
      .waitFor({ timeout: 5_000 });
    await anna.page.keyboard.press("Escape");
    await carla.row("lab").click();
    await carla.row("trials").click();
    await carla.row("Nodes").click();
    await carla.page.getByText("node-1").waitFor();
    await carla.page.getByText("Encryption: AES-256").waitFor();

    const link = await shareTab(carla.page, /Nodes/);
    // A broken link comes first, to show that it does not keep the good one after it from working.
    // Each call waits until the process started for the link has exited, so the two cannot
    // overtake each other.
    await anna.openLink(`${link}/../../nonsense`);
    await anna.openLink(link);
    await anna.page.getByText('The link leads to the cluster "trials"').waitFor();
    await anna.page.getByRole("button", { name: "Connect" }).click();
    await anna.page.getByRole("tab", { name: "Nodes · trials" }).waitFor();
    await anna.page.getByText("node-1").waitFor();
    // One more tab would mean that the broken link had opened something, too.
    expect(await anna.page.getByRole("tab").count()).toBe(3);

    await chooseFromMenu(carla.page, "lab", "Leave");
    await carla.page.getByRole("button", { name: "Leave" }).click();
    await carla.row("trials").waitFor({ state: "detached" });
    await carla.page.getByRole("tab", { name: /Nodes/ }).waitFor({ state: "detached" });
    // Asks the platform itself, since Carla's window could drop the space while she were still
    // recorded as a user of it. Only Anna is left.
    expect(platform.records.spaces.find(({ name }) => name === "lab")?.users).toHaveLength(1);

    await anna.page.getByRole("button", { name: "New tab" }).click();
    await anna.page.getByRole("menuitem", { name: "Create resource" }).click();
    const editor = anna.page.getByRole("textbox", { name: "Editor content" });
    await editor.waitFor({ state: "attached" });
    await editor.focus();
    // Text that is not saved anywhere, for the question that signing out has to ask later.
    await anna.page.keyboard.type("kind: Secret");
    await anna.page.getByRole("tab", { name: "Nodes · trials" }).click({ button: "right" });
    await anna.page.getByRole("menuitem", { name: "Open in new window" }).click();
    const countWindows = () => anna.page.context().pages().length;
    // A second window is opened so that signing out has one to close.
    await expect.poll(countWindows).toBe(2);
    await anna.page.getByRole("button", { name: "Ostrel ID" }).click();
    await anna.page.getByRole("menuitem", { name: "Sign out" }).click();
    // Signing out waits for an answer as long as text would be lost. Only after the second "Sign
    // out" do the other window and the tab with the text go.
    await anna.page.getByText('What you have typed in "Create resource" isn\'t saved.').waitFor();
    await anna.page.getByRole("dialog").getByRole("button", { name: "Sign out" }).click();
    await expect.poll(countWindows).toBe(1);
    await anna.page.getByRole("tab", { name: "Create resource" }).waitFor({ state: "detached" });
  },
);
