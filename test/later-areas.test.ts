/*
 * Holds back the scripts of later features on the network and checks that the keyboard shortcut
 * opens Preferences meanwhile, with no Extensions entry in the tree yet; then it lets them through
 * and waits for that entry.
 */
import { expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";

it("shows what is asked for while other areas are still on their way", async () => {
  const application = await openApplication();
  onTestFinished(() => application.close());
  const { page } = application;
  const { promise: areasMayCome, resolve: letAreasCome } = Promise.withResolvers<void>();
  await page.route("**/later-features*.js", async (route) => {
    await areasMayCome;
    await route.continue();
  });
  // A route catches only requests made after it is set, so the page has to load again.
  await page.reload();
  const extensions = page.getByRole("treeitem", { name: "Extensions" });
  await page.getByRole("treeitem", { name: "Kubernetes Clusters" }).waitFor();

  await page.keyboard.press("Control+Comma");

  await page.getByRole("tab", { name: "Preferences" }).waitFor();
  expect(await extensions.count()).toBe(0);
  letAreasCome();
  await extensions.waitFor();
});
