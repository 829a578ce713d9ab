import { execFile } from "node:child_process";
import { mkdir, readFile, writeFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { parse } from "yaml";
import { openWithClouds } from "../clouds/open-with-clouds.ts";
import { createStandInGoogle } from "../clouds/stand-in-google.ts";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { click, open } from "./views.ts";

/**
 * Rejects when the command fails. For kubectl that ends the whole run; for `convert` it is caught
 * with the subject, whose picture then stays as it was saved.
 */
const run = promisify(execFile);

/** Stands in for an AI tool of the user. */
const aiTool = `#!/bin/sh
printf '\\n  > Why does payments restart?\\n\\n  Its container is killed for using more memory than its limit of 64Mi.\\n'
printf '  The limit was lowered in the last rollout. Shall I open the deployment?\\n\\n  > '
read -r answer
`;

/** What OpenCost has to tell of a week. */
const answerCosts = (address: URL) => {
  // Accumulated costs come as one step for the week, others as seven steps of a day.
  const isWhole = address.searchParams.get("accumulate") === "true";
  const shares = { shop: 41, data: 27, monitoring: 12, staging: 9, ingress: 4, __idle__: 16 };

  return {
    code: 200,
    data: Array.from({ length: isWhole ? 1 : 7 }, (_, step) =>
      Object.fromEntries(
        Object.entries(shares).map(([name, share]) => {
          // A day costs a seventh of the share, times a factor that runs 0.8, 1.1, 0.9, 1.2, 1.0,
          // 0.8, 1.1, so the chart is not flat yet the same in each run. For "shop" on the fourth
          // day that is 41 / 7 * 1.2, about 7.03.
          const cost = isWhole ? share : (share / 7) * (0.8 + ((step * 3) % 5) / 10);

          // The parts add up to the total, as 0.55 + 0.35 + 0.08 + 0.02 is 1. Step 0 starts seven
          // days ago and step 6 one day ago.
          return [
            name,
            {
              name,
              start: new Date(Date.now() - (7 - step) * 24 * 60 * 60 * 1_000).toISOString(),
              cpuCost: cost * 0.55,
              ramCost: cost * 0.35,
              pvCost: cost * 0.08,
              networkCost: cost * 0.02,
              totalCost: cost,
              cpuEfficiency: 0.2 + share / 100,
              ramEfficiency: 0.4 + share / 100,
              totalEfficiency: 0.3 + share / 100,
            },
          ];
        }),
      ),
    ),
  };
};

const openDetails =
  (name: string, ...places: readonly string[]) =>
  async (page: Page) => {
    await open(...places)(page);
    await page.getByRole("cell", { name, exact: true }).first().click();
  };

/** How a user gets to what the release notes tell of. They follow each other in one window. */
const subjects: Readonly<Record<string, (page: Page) => Promise<unknown>>> = {
  "gke-overview": open("Overview"),
  "argo-cd": open("Argo CD", "Dashboard"),
  flux: async (page) => {
    // Closes the folder that the subject before has opened. `open` takes the first row called
    // "Dashboard", which would otherwise still be the one of Argo CD.
    await click("treeitem", "Argo CD")(page);
    await open("Flux", "Dashboard")(page);
  },
  costs: async (page) => {
    // Set before the view is opened, so that its first request already gets these costs. The
    // header lets the page read an answer that comes from another origin.
    await page.route(/opencost.*allocation/, (route) =>
      route.fulfill({
        json: answerCosts(new URL(route.request().url())),
        headers: { "access-control-allow-origin": "*" },
      }),
    );
    await open("Cost Monitoring")(page);
  },
  "admission-policy": openDetails(
    "images-from-our-registry",
    "Config",
    "Admission Policies",
    "Validating Admission Policies",
  ),
  routes: openDetails("storefront", "Network", "Gateway API", "HTTP Routes"),
  marketplace: open("Extensions", "Browse Marketplace"),
  "new-extension": async (page) => {
    await click("button", "AI tools")(page);
    await click("menuitem", "Create extension")(page);
  },
  "ai-driving": async (page) => {
    // Closes what the subject before has left open, so that the shortcut reaches the window.
    await page.keyboard.press("Escape");
    await page.keyboard.press("Control+,");
    await click("button", "External Tools")(page);
  },
  "tab-in-window": async (page) => {
    await open("Nodes")(page);
    // The wait starts before the click and is awaited after it, or the new window could open
    // unnoticed.
    const opened = page.context().waitForEvent("page");
    await page.getByRole("tab", { name: /Nodes/ }).click({ button: "right" });
    await click("menuitem", "Open in new window")(page);
    const window = await opened;
    await window.setViewportSize({ width: 1000, height: 400 });

    // The new window is what the picture shows; the other subjects give nothing back, and the main
    // one is taken.
    return window;
  },
  "side-by-side": async (page) => {
    await open("Workloads", "Deployments")(page);
    await page.getByRole("tab", { name: /Deployments/ }).dblclick();
    await open("Events")(page);
    await click("button", "Move tab to the side")(page);
  },
  comparison: async (page) => {
    // Undoes the split that "side-by-side" made, so this subject can't come before it.
    await click("button", "Close group and keep its tabs")(page);
    await open("Workloads", "Deployments")(page);
    await page.getByText("frontend", { exact: true }).first().click({ button: "right" });
    await click("menuitem", "Edit")(page);
    // Typing must wait until the object's text is in the editor, or the keys would go elsewhere.
    await page.getByText("apps/v1").waitFor();
    await page.keyboard.type("# Scaled for the spring sale\n");
    await click("button", "Compare with the saved object")(page);
  },
  "ai-tool": async (page) => {
    await click("button", "Claude Code")(page);
    await page.waitForTimeout(3_000);
  },
};

/** Saves the pictures of the release notes as they are there: `src/workspace/release-notes/page/pictures/`. */
export const takePicturesOfSubjects = async (folder: string, environment: NodeJS.ProcessEnv) => {
  await mkdir(folder, { recursive: true });
  const { hosts, world, identify } = createStandInGoogle();
  const cluster = await startStandIn({ population: {}, identify });
  const [{ cluster: place }] = parse(await readFile(cluster.kubeconfig, "utf8")).clusters;
  world.clusterEndpoint = new URL(place.server).host;
  world.certificateAuthority = place["certificate-authority-data"];

  for (const file of ["add-ons.yaml", "add-on-objects.yaml"]) {
    const path = join(import.meta.dirname, file);
    // The path is relative, so this has to be run from the folder that holds `resources`.
    await run("resources/x64/kubectl", [
      "--kubeconfig",
      cluster.kubeconfig,
      "create",
      "--validate=false",
      "-f",
      path,
    ]);
  }

  const application = await openWithClouds(hosts, {
    environment: { ...environment, SHELL: "/bin/bash" },
    prepareHome: async (home) => {
      await mkdir(join(home, "bin"));
      // The tool must be executable, and its folder comes first in PATH, so that it is found
      // before one that is really installed. Bash reads `.profile` when it starts as a login
      // shell.
      await writeFile(join(home, "bin/claude"), aiTool, { mode: 0o755 });
      await writeFile(join(home, ".profile"), `export PATH="${home}/bin:$PATH"\n`);
    },
  });
  const { page, signInInBrowser } = application;
  page.setDefaultTimeout(10_000);
  await page.setViewportSize({ width: 1280, height: 800 });
  await open("GKE", "Add project")(page);
  await click("button", "Sign in with Google")(page);
  await signInInBrowser("anna");
  await page.getByText("Shop · shop-1").click();
  await click("button", "Add")(page);
  await open("blue (europe-north1)")(page);

  for (const [name, show] of Object.entries(subjects)) {
    try {
      // The mouse goes to the bottom edge, 799 of 800, so that nothing is drawn as hovered. The
      // pause lets the view finish loading and moving.
      const window = ((await show(page)) as Page | undefined) ?? page;
      await page.mouse.move(640, 799);
      await window.waitForTimeout(2_000);
      const path = join(folder, `${name}.png`);
      await window.screenshot({ path });
      // Overwrites the picture with one of at most 64 colours; without dithering, plain areas stay
      // plain and compress well.
      await run("convert", [path, "+dither", "-colors", "64", path]);
    } catch (error) {
      console.error(`No picture of "${name}": ${error}`);
      process.exitCode = 1;
    }
  }

  // The application goes first, so that it doesn't see its cluster vanish.
  await application.close();
  await cluster.stop();
};
