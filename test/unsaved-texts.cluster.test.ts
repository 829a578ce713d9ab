/*
 * Types into config maps and secrets without saving, then closes, removes or moves what holds the
 * text, and checks that it is still there. The first test goes through the details panel, an
 * editor in the dock, the removal of the cluster and the closing of the main window; the second
 * follows a secret's field into another window and back. Both create their objects in the cluster
 * before the application starts. They share a helper that closes a window by its frame and cancels
 * when asked.
 */
import { execFile } from "node:child_process";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished, vi } from "vitest";
import { startCluster } from "#test/cluster/start-cluster.ts";
import type { TestDisplay } from "./display.ts";
import { openApplication } from "./open-application.ts";
import { seeQuestion } from "./see-question.ts";

/** Closes a window with the text of "passwords" by its frame, and thinks better of it when asked. */
const closeAndCancel = async (window: Page, display: TestDisplay) => {
  // Else the one who acts as the user here would let every page go.
  window.on("dialog", () => {});
  // Keys are pressed on the display instead of through Playwright, so they reach the window's
  // frame and go to whatever has the focus.
  const press = (key: string) =>
    promisify(execFile)("xdotool", ["key", key], { env: display.environment });
  const browser = await window.context().newCDPSession(window);
  // Looks through the browser's accessibility tree for an alert dialog with "passwords", quotes
  // included, in its name. Thus a dialog about something else does not count.
  const isAsked = async () => {
    const { nodes } = await browser.send("Accessibility.getFullAXTree");

    return nodes.some(
      ({ role, name }) => role?.value === "alertdialog" && name?.value?.includes('"passwords"'),
    );
  };
  await press("alt+F4");
  await expect.poll(isAsked).toBe(true);
  await seeQuestion();
  // Return takes the choice that has the focus, which here is to stay. The question must be on the
  // screen by then, hence the waits before.
  await press("Return");
  await expect.poll(isAsked).toBe(false);
};

it("loses nothing that the user has typed and not saved, whatever closes it", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({
    apiVersion: "v1",
    kind: "ConfigMap",
    metadata: { name: "greeting" },
    data: { text: "hello" },
  });
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "passwords" },
    data: { admin: btoa("open sesame") },
  });
  const { page, close, display } = await openApplication({
    kubeconfig: cluster.kubeconfigOfRoad,
  });
  onTestFinished(close);
  const open = async (...names: readonly string[]) => {
    for (const name of names) {
      await page.getByRole("treeitem", { name, exact: true }).click();
    }
  };
  // The namespace is needed beside the name, as the list may hold objects of the same name from
  // elsewhere.
  const clickRow = (name: string) =>
    page
      .getByRole("row")
      .filter({ hasText: cluster.namespace })
      .filter({ hasText: name })
      .click({ position: { x: 80, y: 10 } });
  const details = page.getByTestId("details-panel");

  await open("road", "Config", "Config Maps");
  await clickRow("greeting");
  await details.locator(".view-lines", { hasText: "hello" }).click();
  await page.keyboard.type("typed ");
  await details.getByText("typed").waitFor();
  await details.getByRole("button", { name: "Close" }).click();
  // The panel must be gone before it is opened again, or the text found next could be from the one
  // still closing.
  await details.waitFor({ state: "detached" });
  await clickRow("greeting");
  await details.getByText("typed").waitFor();

  // Also in the dock, by the keyboard.
  await details.getByRole("button", { name: "Edit" }).click();
  // Found by its content, and looked up anew at each use, so the text has to keep this kind for
  // the locator to work.
  const editor = page.locator(".EditorPanel", { hasText: "kind: ConfigMap" });
  await editor.locator(".view-lines").click();
  await page.keyboard.type("# mine");
  await page.keyboard.press("Control+w");
  await page.getByRole("dialog").getByText("What you have typed in").waitFor();
  await seeQuestion();
  // Enter picks the choice in focus, which keeps the tab; the next wait shows that the text is
  // still in it.
  await page.keyboard.press("Enter");
  await editor.getByText("# mine").waitFor();

  // It would go with the cluster.
  await page.getByRole("treeitem", { name: "road", exact: true }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove from Kubeconfig" }).click();
  await page.getByRole("button", { name: "Remove" }).click();
  await page.getByRole("dialog").getByText("What you have typed in").waitFor();
  await seeQuestion();
  await page.keyboard.press("Enter");
  // The dialog has to go first, as the editor behind it is clicked next.
  await page.getByRole("dialog").waitFor({ state: "detached" });
  // The click puts the focus back into the editor, so that the shortcut closes this tab.
  await editor.getByText("# mine").click();
  await page.keyboard.press("Control+w");
  await page.getByRole("button", { name: "Close without saving" }).click();
  await editor.waitFor({ state: "detached" });

  await open("Secrets");
  await clickRow("passwords");
  // The space and the exclamation mark are not in the Base64 alphabet, so this value cannot be
  // saved.
  await details.getByRole("textbox", { name: "admin" }).fill("plain text!");
  await details.getByText("This is not Base64.").waitFor();
  const save = details.getByRole("button", { name: "Save" });
  // Read once, without waiting, so the message about Base64 must have appeared before.
  expect(await save.isEnabled()).toBe(false);
  await details.getByText("Discard", { exact: true }).click();
  await details.getByRole("textbox", { name: "admin" }).fill(btoa("abracadabra"));
  await save.click();
  // The click returns before the cluster has the new value, so the cluster is asked again for up
  // to 10 seconds. Data of a secret is Base64 there too, hence the comparison with the encoded
  // text.
  await vi.waitFor(async () => {
    const path = `/api/v1/namespaces/${cluster.namespace}/secrets/passwords`;
    expect((await cluster.request("GET", path)).body.data?.admin).toBe(btoa("abracadabra"));
  }, 10_000);

  // What may be secret is on no disk, so it would go with the application.
  await details.getByRole("textbox", { name: "admin" }).fill(btoa("hocus pocus"));
  await closeAndCancel(page, display);
  const kept = details.getByRole("textbox", { name: "admin" });
  // The same unsaved value must still be in the field after the closing was cancelled.
  expect(await kept.inputValue()).toBe(btoa("hocus pocus"));
  // The system's end, which follows, waits for nobody.
});

it("moves what the user has typed along with its tab", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "passwords" },
    data: { admin: btoa("open sesame") },
  });
  await cluster.create({
    apiVersion: "v1",
    kind: "Secret",
    metadata: { name: "other" },
    data: { admin: btoa("abracadabra") },
  });
  const { page, close, display } = await openApplication({
    kubeconfig: cluster.kubeconfigOfRoad,
  });
  onTestFinished(close);
  // Takes the window as a parameter because the field is in the main window first, then in the
  // tab's own, then in the main one again.
  const getValue = (window: Page) => window.getByRole("textbox", { name: "admin" });

  for (const name of ["road", "Config", "Secrets"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  const clickRow = (window: Page, name: string) =>
    window
      .getByRole("row")
      .filter({ hasText: cluster.namespace })
      .filter({ hasText: name })
      .click({ position: { x: 80, y: 10 } });
  await clickRow(page, "passwords");
  await getValue(page).fill(btoa("one"));
  await page.getByRole("tab", { name: "Secrets" }).click({ button: "right" });
  // Waiting begins before the click that opens the window, so its opening cannot be missed.
  const opening = page.context().waitForEvent("page");
  await page.getByRole("menuitem", { name: "Open in new window" }).click();
  const window = await opening;
  // inputValue waits for the field but not for a certain value, so the field must hold "b25l", the
  // Base64 of "one", as soon as it is read.
  expect(await getValue(window).inputValue()).toBe(btoa("one"));
  // Nobody has touched the window yet.
  await closeAndCancel(window, display);

  await clickRow(window, "other");
  // Polled, since the field may still show the former secret for a moment. Filling it before the
  // change could put the text into the wrong one.
  await expect.poll(() => getValue(window).inputValue()).toBe(btoa("abracadabra"));
  await getValue(window).fill(btoa("two"));
  await window.getByRole("button", { name: "Move back to the main window" }).click();
  // The second text, typed in the tab's own window, must have come back with the tab.
  expect(await getValue(page).inputValue()).toBe(btoa("two"));
});
