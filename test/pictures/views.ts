/*
 * Brings the application to each of its views by the clicks and keys of a user. `click` and `open`
 * only take names and give back a function that still needs the page, so they can stand directly
 * as entries of `views`. Many entries rely on the list, row or tab that an earlier one left
 * behind, and on Escape having closed the menu or dialog on top. Moving or removing an entry can
 * therefore break those that come after it.
 */
import type { Page } from "playwright-core";

/**
 * Taken from Playwright's own signature, so it follows the library's list of roles.
 */
type Role = Parameters<Page["getByRole"]>[0];

/** Clicks on what a user would, one after the other. */
export const click =
  (role: Role, ...names: readonly string[]) =>
  async (page: Page) => {
    // Each click is done before the next name is looked up, so the names can lead through nested
    // menus, such as "Logs" and then "All Containers".
    for (const name of names) {
      await page.getByRole(role, { name, exact: true }).first().click();
    }
  };

/** Opens a page from the navigator, which draws only the rows in view. Folders that are open stay so. */
export const open =
  (...names: readonly string[]) =>
  async (page: Page) => {
    const tree = page.getByRole("tree");

    for (const name of names) {
      const row = tree.getByRole("treeitem", { name, exact: true }).first();

      // A row out of view is not in the document, so the tree is scrolled to 0, 300, 600, 900 and
      // 1200 pixels and round again, until the row appears. `count()` doesn't wait, hence the
      // pause of 100 ms. After 50 tries the loop gives up, and the next line waits for the row and
      // fails in the usual way.
      for (let step = 0; (await row.count()) === 0 && step < 50; step++) {
        await tree.evaluate((box, top) => box.scrollTo(0, top), (step % 5) * 300);
        await page.waitForTimeout(100);
      }

      // A click on an open folder would close it and hide the rows that the next name needs. Rows
      // that are no folder lack the attribute, so they are clicked each time.
      if ((await row.getAttribute("aria-expanded")) !== "true") {
        await row.click();
      }
    }
  };

const openMenuOf = (role: Role, name: string) => (page: Page) =>
  page.getByRole(role, { name, exact: true }).first().click({ button: "right" });

/** Of a row that details may lie over. */
const leftEnd = { x: 80, y: 10 };

/**
 * Row 0 is the header, so `nth(1)` is the first with data. The click goes to the left end, since
 * the middle of a row may be covered by open details.
 */
const clickOnFirstRow = (page: Page) => page.getByRole("row").nth(1).click({ position: leftEnd });

const openVersions = async (page: Page) => {
  await click("button", "pod-notes")(page);
  await click("tab", "Versions")(page);
};

const openNewExtension = async (page: Page) => {
  await click("button", "AI tools")(page);
  await click("menuitem", "Create extension")(page);
};

/**
 * How a user gets to each view, dialog and menu. They follow each other in one window, and Escape is pressed
 * after each: add yours where it is reached from what is open by then.
 */
export const views: Readonly<Record<string, (page: Page) => Promise<void>>> = {
  // Does nothing but wait for the cluster to be listed, on which the entries after it depend.
  welcome: (page) => page.getByRole("treeitem", { name: "stand-in" }).waitFor(),
  "main menu": click("button", "Menu"),
  "menu of a cluster": openMenuOf("treeitem", "stand-in"),
  "settings of a cluster": async (page) => {
    // Escape has closed the menu of the entry before, so it is opened again.
    await openMenuOf("treeitem", "stand-in")(page);
    await click("menuitem", "Cluster Settings")(page);
  },
  "settings of a cluster's proxy": click("button", "Proxy"),
  "settings of a cluster's namespaces": click("button", "Namespaces"),
  "settings of a cluster's terminals": click("button", "Terminal"),
  "settings of Ostrel Metrics": click("button", "Ostrel Metrics"),
  "settings of a cluster's node shells": click("button", "Node Shell"),
  "settings of a cluster's metrics": click("button", "Metrics"),
  "removal of a cluster": async (page) => {
    await openMenuOf("treeitem", "stand-in")(page);
    await click("menuitem", "Remove from Kubeconfig…")(page);
  },
  "new name for a cluster": async (page) => {
    await openMenuOf("treeitem", "stand-in")(page);
    await click("menuitem", "Rename")(page);
  },
  "cluster picker": click("button", "Find a cluster"),
  commands: (page) => page.keyboard.press("Control+Shift+P"),
  // The entries up to "preferences of telemetry" only click within what this opens.
  preferences: (page) => page.keyboard.press("Control+,"),
  "preferences of the proxy": click("button", "Proxy"),
  "preferences of the editor": click("button", "Editor"),
  "preferences of terminals": click("button", "Terminal"),
  integrations: click("button", "Integrations"),
  "preferences of telemetry": click("button", "Telemetry"),
  "pinned cluster and a search in the navigator": async (page) => {
    // The row is hovered first, as a user would have to for its pin button.
    await page.getByRole("treeitem", { name: "stand-in" }).hover();
    await click("button", "Pin to hotbar")(page);
    // No field is clicked beforehand; the keys go to whatever has the focus after pinning.
    await page.keyboard.type("stand");
  },
  overview: open("stand-in", "Overview"),
  "details of a binding": async (page) => {
    await open("Access Control", "Cluster Role Bindings")(page);
    await clickOnFirstRow(page);
  },
  "images of a cluster": open("Security Center", "Images"),
  "details of an image": clickOnFirstRow,
  "costs of a cluster": open("Cost Monitoring"),
  applications: open("Applications"),
  "details of an application": clickOnFirstRow,
  nodes: open("Nodes"),
  "details of a node": clickOnFirstRow,
  pods: open("Workloads", "Pods"),
  "list of pods by state": (page) => page.getByRole("button", { name: "Filter" }).nth(1).click(),
  "list of pods by namespace": (page) => page.locator("#namespace-select-filter").click(),
  "list of pods by columns": click("button", "Columns"),
  "list of pods without any": (page) =>
    page.getByPlaceholder("Search to filter...").fill("nothing"),
  "list of pods to remove": async (page) => {
    // Leaves the rows selected and the question open; it is not confirmed, so the pods are still
    // there for the entries below.
    await click("checkbox", "Select all")(page);
    await page.getByRole("button", { name: "Remove selected items" }).click();
  },
  "details of a pod": clickOnFirstRow,
  "menu of a pod": (page) =>
    page.getByRole("row").nth(1).click({ button: "right", position: leftEnd }),
  "logs of a pod": async (page) => {
    // The name of a row is made of all its cells, so this matches a part of it and not the exact
    // name.
    await page
      .getByRole("row", { name: "postgres-0" })
      .click({ button: "right", position: leftEnd });
    await click("menuitem", "Logs", "All Containers")(page);
  },
  "pod to edit": async (page) => {
    await page.getByRole("row").nth(1).click({ button: "right", position: leftEnd });
    await click("menuitem", "Edit")(page);
  },
  "scaling of a deployment": async (page) => {
    // "Workloads" is not named, as its folder is still open since the list of pods.
    await open("Deployments")(page);
    await page.getByRole("row").nth(1).click({ button: "right", position: leftEnd });
    await click("menuitem", "Scale")(page);
  },
  "details of a deployment": clickOnFirstRow,
  "details of a config map": async (page) => {
    await open("Config", "Config Maps")(page);
    await clickOnFirstRow(page);
  },
  "details of a secret": async (page) => {
    await open("Secrets")(page);
    await clickOnFirstRow(page);
  },
  "new secret": async (page) => {
    await open("Secrets")(page);
    await click("button", "Create new Secret")(page);
  },
  "new quota": async (page) => {
    await open("Resource Quotas")(page);
    await click("button", "Create new Resource Quota")(page);
  },
  "new binding": async (page) => {
    // "Access Control" was opened by an earlier entry, so `open` passes over it and clicks only
    // the row inside.
    await open("Access Control", "Role Bindings")(page);
    await click("button", "Create new Role Binding")(page);
  },
  "empty list": open("Leases"),
  "details of an ingress": async (page) => {
    await open("Network", "Ingresses")(page);
    await clickOnFirstRow(page);
  },
  "details of a service": async (page) => {
    await open("Services")(page);
    await clickOnFirstRow(page);
  },
  "new port forward": async (page) => {
    // Works on the list of services that the entry before has opened.
    await clickOnFirstRow(page);
    await click("button", "Forward...")(page);
  },
  "port forwards": open("Port Forwarding"),
  "helm charts": open("Helm", "Charts"),
  "helm releases": open("Releases"),
  "list of deployments": open("Deployments"),
  "list of jobs": open("Jobs"),
  "list of events": open("Events"),
  "menu of a tab": (page) => page.getByRole("tab", { name: /Events/ }).click({ button: "right" }),
  "tabs side by side": async (page) => {
    await open("Events")(page);
    await click("button", "Move tab to the side")(page);
  },
  "new object": async (page) => {
    await click("button", "New tab")(page);
    await click("menuitem", "Create resource")(page);
  },
  "templates for a new object": (page) => page.getByRole("combobox").last().click(),
  "template for a new object": async (page) => {
    // Escape has closed the list after its picture, so it is opened again before a template is
    // chosen. The last match is taken, because "Deployment" can also stand elsewhere on the page.
    await page.getByRole("combobox").last().click();
    await page.getByText("Deployment", { exact: true }).last().click();
  },
  "created object": click("button", "Save"),
  "logs of a deployment": async (page) => {
    await open("Deployments")(page);
    // The pattern needs the name and the namespace in one row, as in "frontend … shop". The last
    // match is taken, since tabs side by side can show more than one list.
    await page
      .getByRole("row", { name: /frontend.*shop/ })
      .last()
      .click({ button: "right" });
    await click("menuitem", "Logs")(page);
  },
  "search in the logs of a deployment": async (page) => {
    // Needs the logs that the entry before has opened.
    await page.getByPlaceholder("Search in logs").fill("cart");
    await page.keyboard.press("Enter");
  },
  "logs to share": click("button", "Share Logs (Tech Preview)"),
  "containers of a pod to open a shell in": async (page) => {
    await open("Pods")(page);
    await page
      .getByRole("row", { name: /postgres-0/ })
      .last()
      .click({ button: "right" });
    // The arrow key unfolds the submenu with the containers without choosing one, which a click
    // might do.
    await page.getByRole("menuitem", { name: "Shell" }).press("ArrowRight");
  },
  terminal: async (page) => {
    await click("button", "New tab")(page);
    await click("menuitem", "Terminal session")(page);
    // The shell gives no sign that the page could wait for, so it gets three seconds before the
    // keys come, and three more for its output.
    await page.waitForTimeout(3_000);
    // The doubled backslashes reach the shell as single ones for `printf` to read. The last `\n`
    // is a real line break and works as the Enter key.
    await page.keyboard.type(
      "ls --color /; kubectl get nodes; printf '\\e[1;34mblue \\e[33myellow\\e[m\\n'\n",
    );
    await page.waitForTimeout(3_000);
  },
  "search in a terminal": async (page) => {
    await page.keyboard.press("Control+Shift+F");
    await page.keyboard.type("node");
  },
  marketplace: async (page) => {
    await open("Extensions", "Browse Marketplace")(page);
    await page.waitForTimeout(1_500);
  },
  "extension in the marketplace": async (page) => {
    await page.getByRole("button", { name: "pod-notes", exact: true }).click();
    await page.waitForTimeout(1_000);
  },
  "versions of an extension": openVersions,
  "question before an extension is installed": async (page) => {
    // Goes through the versions again, so it doesn't matter what Escape has closed after the entry
    // before.
    await openVersions(page);
    await click("button", "Install 1.0.0")(page);
  },
  "installed extension": async (page) => {
    // The question was dismissed by Escape, so it is asked for once more, and this time confirmed.
    await click("button", "Install 1.0.0")(page);
    // Looks inside the dialog and for the exact name, or "Install 1.0.0" on the page behind could
    // match as well.
    await page
      .getByRole("dialog")
      .last()
      .getByRole("button", { name: "Install", exact: true })
      .click();
    // Installing takes its time, and the row looked for below is there only afterwards.
    await page.getByText("pod-notes is installed and running.").waitFor();
    await page.keyboard.press("Escape");
    const item = page.getByRole("treeitem", { name: "pod-notes" });

    // The folder is clicked only if the row is hidden, as a click would close it when it is open.
    if (!(await item.isVisible())) {
      await page.getByRole("treeitem", { name: "Installed" }).click();
    }

    await item.hover();
    await page.waitForTimeout(1_500);
  },
  "preferences of extensions": async (page) => {
    // Takes the mouse off the row that the entry before hovers, so that nothing shown for it is
    // left in the picture.
    await page.mouse.move(700, 5);
    await page.keyboard.press("Control+,");
    await page.waitForTimeout(500);
    await click("button", "Extensions")(page);
  },
  "new extension": openNewExtension,
  "extension that was just made": async (page) => {
    await openNewExtension(page);
    await page.getByRole("textbox", { name: "Name" }).fill("my-notes");
    await click("button", "Create")(page);
    // The new extension's own text with the name typed above shows that it has been made and runs.
    await page.getByText("Hello World: my-notes").waitFor();
  },
  "question before an extension is published": click("button", "Publish"),
  "publishing that failed": async (page) => {
    await click("button", "Publish")(page);
    const dialog = page.getByRole("dialog");
    // Searched within the dialog, as the button that opened it has the same name.
    await dialog.getByRole("button", { name: "Publish", exact: true }).click();
    // The failure is what the picture is for: "Try Again" is offered once publishing has failed,
    // and if it succeeded, this wait would run out.
    await dialog.getByRole("button", { name: "Try Again" }).waitFor();
  },
};
