import type { Page } from "playwright-core";

type Role = Parameters<Page["getByRole"]>[0];

/** Clicks on what a user would, one after the other. */
const click =
  (role: Role, ...names: readonly string[]) =>
  async (page: Page) => {
    for (const name of names) {
      await page.getByRole(role, { name, exact: true }).first().click();
    }
  };

const openMenuOf = (role: Role, name: string) => (page: Page) =>
  page.getByRole(role, { name, exact: true }).first().click({ button: "right" });

/**
 * How a user gets to each view, dialog and menu. They follow each other in one window, and Escape is pressed
 * after each: add yours where it is reached from what is open by then.
 */
export const views: Readonly<Record<string, (page: Page) => Promise<void>>> = {
  welcome: (page) => page.getByRole("treeitem", { name: "stand-in" }).waitFor(),
  "main menu": click("button", "Menu"),
  "menu of a cluster": openMenuOf("treeitem", "stand-in"),
  "settings of a cluster": async (page) => {
    await openMenuOf("treeitem", "stand-in")(page);
    await click("menuitem", "Cluster Settings")(page);
  },
  "settings of a cluster's metrics": click("button", "Metrics"),
  "removal of a cluster": async (page) => {
    await openMenuOf("treeitem", "stand-in")(page);
    await click("menuitem", "Remove from Kubeconfig…")(page);
  },
  overview: click("treeitem", "stand-in", "Overview"),
  pods: click("treeitem", "Workloads", "Pods"),
  nodes: click("treeitem", "Nodes"),
};
