/*
 * Drives the whole application against a cluster, in the first test by keys alone and in the
 * second through a loss of the network. Both start a cluster, put a shop on it with deployShop and
 * open the window with the cluster's kubeconfig; the shop's name is then what rows and tabs are
 * found by. The steps of a test build on one another, since the rows, tabs and settings that one
 * leaves are what the next acts on. Where hasContainers is false, the parts that need a shell are
 * left out.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { setTimeout } from "node:timers/promises";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { hasContainers, startCluster, type TestCluster } from "./cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";
import { seeQuestion } from "./see-question.ts";

/** Gives its name. Other tests have shops on the same cluster. */
const deployShop = async (cluster: TestCluster) => {
  // A namespace test-7, say, would give shop-7. Just the first "test" is replaced, as the pattern
  // is a string.
  const name = cluster.namespace.replace("test", "shop");
  const labels = { app: name };
  // So few lines that all of a test's have room in the window, where it can count them.
  const command = ["sh", "-c", "while true; do echo one order taken; sleep 1; done"];

  // The selector and the labels of the template are the same object, because Kubernetes refuses a
  // Deployment whose selector does not match its own pods.
  await cluster.create({
    apiVersion: "apps/v1",
    kind: "Deployment",
    metadata: { name },
    spec: {
      replicas: 1,
      selector: { matchLabels: labels },
      template: {
        metadata: { labels },
        spec: {
          terminationGracePeriodSeconds: 0,
          containers: [{ name: "main", image: "shop", command }],
        },
      },
    },
  });

  return name;
};

const createHome = async () => {
  const home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  // The retries are for a process that still writes into the folder while it is being removed, and
  // force accepts that it is already gone.
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));

  return home;
};

/** The window of somebody without a mouse, who has to see at any time where his keys go. */
const useKeys = (page: Page) => {
  // After a key it polls until the focused element matches :focus-visible, so focus that moves
  // late is fine, but focus that is lost or can't be seen fails with that key as the message.
  const press = async (...keys: readonly string[]) => {
    for (const key of keys) {
      await page.keyboard.press(key);
      await expect
        .poll(() => page.evaluate(() => document.activeElement?.matches(":focus-visible")), {
          message: key,
        })
        .toBe(true);
    }
  };

  // Matches the whole label or the whole text, not a part of it: "Logs" is not found on an element
  // that says "Logs of main".
  const isOn = (name: string) =>
    page.evaluate((wanted) => {
      const element = document.activeElement;

      return [element?.ariaLabel, element?.textContent].includes(wanted);
    }, name);

  /** Goes on by a key until it is at what has this name. */
  const goTo = async (key: string, name: string) => {
    // Looks before it presses, so it presses nothing when it is already there. Steps 0 to 39 may
    // press, so the search gives up after 40 keys instead of going round for ever.
    for (let steps = 0; !(await isOn(name)); steps += 1) {
      expect(steps, `steps to ${name}`).toBeLessThan(40);
      await press(key);
    }
  };

  return {
    press,
    goTo,
    /** Finds a row of the navigator by its name, and opens it. */
    open: async (name: string) => {
      // Spreading the name gives single keys, "road" becoming r, o, a and d, so the focus is
      // checked after every letter too.
      await press("Escape", ...name, "Enter");
    },
    // Waits for the menu before the first ArrowDown, which would otherwise go to whatever had the
    // focus before.
    chooseFromMenu: async (name: string, opening = "Control+Enter") => {
      await press(opening);
      await page.getByRole("menu").waitFor();
      await goTo("ArrowDown", name);
      await press("Enter");
    },
  };
};

it("leads by keys alone from a kubeconfig to the logs of a pod, and is as it was after a restart", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const name = await deployShop(cluster);
  // Asks the cluster itself and not the window, so that a change shown on the screen can be told
  // from one that was really made.
  const read = async (api: string, plural: string) =>
    (await cluster.request("GET", `/${api}/namespaces/${cluster.namespace}/${plural}`)).body.items;
  // Made here and not left to openApplication, because the second start has to find what the first
  // one has stored.
  const home = await createHome();
  const { page, close } = await openApplication({ home, kubeconfig: cluster.kubeconfigOfRoad });
  const { press, goTo, open, chooseFromMenu } = useKeys(page);

  const shop = page.getByRole("row").filter({ hasText: name });
  // The name stays in the search field afterwards, and the end of the test expects it there after
  // the restart.
  const goToShop = async () => {
    await shop.waitFor();
    await press("Control+f", ...name, "Enter");
  };

  await page.getByRole("treeitem", { name: "road" }).waitFor();
  await press("F6");
  await open("road");
  await page.getByRole("treeitem", { name: "Workloads" }).waitFor();
  await open("Workloads");
  await open("Pods");

  await goToShop();
  await goTo("Shift+Tab", "Columns");
  // Takes the QoS column away, which the restarted window must still leave out. The button of this
  // menu opens by Enter, unlike the menu of a row.
  await chooseFromMenu("QoS", "Enter");
  await press("Escape");
  await goTo("Shift+Tab", "Restarts");
  await press("Enter", "ArrowDown", "Enter");
  await page.getByText(`Pod: ${name}`).waitFor();
  await press("Escape");

  await chooseFromMenu("Logs");
  await page.getByText("order taken").first().waitFor();

  if (hasContainers) {
    await chooseFromMenu("Shell");
    // What a terminal shows is drawn, and kept for the next start.
    const screen = () => page.evaluate(() => Object.values(sessionStorage).join());
    // The prompt shows that the shell listens; a command typed earlier could get lost.
    await expect.poll(screen).toContain("#");
    await page.keyboard.type("top\n");
    await expect.poll(screen).toContain("load average");
    await press("Control+Shift+F6");
  }

  // The Deployment puts a new pod in place of the deleted one, and its name holds the shop's name
  // as well. So the test remembers the full name of the old pod and waits for that to go.
  const [before] = await read("api/v1", "pods");
  await chooseFromMenu("Delete");
  await page.getByRole("dialog").waitFor();
  await seeQuestion();
  await press("Enter");
  await shop.getByText(before.metadata.name).waitFor({ state: "detached" });

  await press("Shift+F6");
  await open("Deployments");
  await goToShop();
  await chooseFromMenu("Scale");
  await page.getByRole("slider").waitFor();
  // One step of the slider goes from 1 replica to 2, which the row later confirms as 2/2.
  await press("ArrowRight");
  await goTo("Tab", "Scale");
  await press("Enter");
  await shop.getByText("2/2").waitFor();

  await chooseFromMenu("Edit");
  await page.locator(".MonacoEditor").getByText("Deployment").first().waitFor();
  // The search selects "image: shop", Escape closes it and leaves the selection, and the typed
  // text then replaces it.
  await press("Control+f", ..."image: shop", "Enter", "Escape", ..."image: shop:2", "Control+s");
  await expect
    .poll(async () => (await read("apis/apps/v1", "deployments"))[0].spec.template.spec)
    .toMatchObject({ containers: [{ image: "shop:2" }] });
  await close();

  const again = await openApplication({ home });
  onTestFinished(again.close);
  // Pods can be clicked right away only if the navigator has kept road and Workloads open.
  await again.page.getByRole("treeitem", { name: "Pods" }).click();
  await again.page.getByRole("row").getByText(name).first().waitFor();
  expect(await again.page.getByRole("columnheader", { name: "QoS" }).count()).toBe(0);
  expect(
    await again.page.getByRole("columnheader", { name: "Restarts" }).getAttribute("aria-sort"),
  ).toBe("descending");
  expect(await again.page.getByPlaceholder("Search to filter...").inputValue()).toBe(name);
});

it("goes on by itself with lists, logs and shells once the network is back", async () => {
  const cluster = await startCluster();
  onTestFinished(cluster.stop);
  const name = await deployShop(cluster);
  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);
  const shop = page.getByRole("row").filter({ hasText: name });
  const choose = async (item: string) => {
    await shop.click({ button: "right", position: { x: 80, y: 10 } });
    await page.getByRole("menuitem", { name: item, exact: true }).click();
  };
  const screen = () => page.evaluate(() => Object.values(sessionStorage).join());

  for (const item of ["road", "Workloads", "Pods"]) {
    await page.getByRole("treeitem", { name: item, exact: true }).click();
  }

  if (hasContainers) {
    await choose("Shell");
    await expect.poll(screen).toContain("#");
    // A shell that ends at once is taken for one that could not start.
    await setTimeout(3_000);
  }

  await choose("Logs");
  // A locator is looked up anew at each use, so the later counts see lines that have come since.
  const lines = page.getByRole("log").getByText("order taken");
  await lines.first().waitFor();

  cluster.goDown();
  await page.getByText("May be out of date").waitFor();
  // The second replica is asked for while the window is cut off, so it can show two rows only by
  // catching up after the return.
  await cluster.request(
    "PATCH",
    `/apis/apps/v1/namespaces/${cluster.namespace}/deployments/${name}/scale`,
    { spec: { replicas: 2 } },
    "application/merge-patch+json",
  );
  cluster.comeBack();

  await expect.poll(() => shop.count()).toBe(2);
  await page.getByText("May be out of date").waitFor({ state: "detached" });
  // Counted once the warning has gone. The shop writes a line a second, so a higher count means
  // that the log flows again and does not just show old lines.
  const count = await lines.count();
  await expect.poll(() => lines.count()).toBeGreaterThan(count);

  if (hasContainers) {
    await page.getByRole("tab", { name: `Pod: ${name}` }).click();
    // The s flag lets the dot run across line breaks, so the prompt has to come after the message
    // of the loss.
    await expect.poll(screen).toMatch(/connection is lost.*#/s);
    // The typed text has no 42 in it, so finding 42 proves that a shell has worked it out and not
    // merely echoed the keys.
    await page.keyboard.type("echo $((40 + 2))\n");
    await expect.poll(screen).toContain("42");
  }
});
