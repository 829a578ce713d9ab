import { execFile } from "node:child_process";
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openWithClouds } from "./open-with-clouds.ts";
import { createStandInGoogle } from "./stand-in-google.ts";

it("opens the clusters of a user who signs in to Google, for kubectl too, also after his sign-in has died", async () => {
  const { hosts, world, identify } = createStandInGoogle();
  const cluster = await startStandIn({ identify });
  onTestFinished(cluster.stop);
  const [{ cluster: place }] = parse(await readFile(cluster.kubeconfig, "utf8")).clusters;
  world.clusterEndpoint = new URL(place.server).host;
  world.certificateAuthority = place["certificate-authority-data"];
  const { home, page, signInInBrowser, close } = await openWithClouds(hosts);
  onTestFinished(close);
  const row = (name: string) => page.getByRole("treeitem", { name, exact: true });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const clusterRow = row("blue (europe-north1)");

  await row("GKE").click();
  await row("Add project").click();
  await press("Sign in with Google");
  await signInInBrowser("anna");
  // Waits for the project that is not picked, so the list is there before anything is typed.
  await page.getByText("Laboratory · lab-2").waitFor();
  await page.keyboard.type("sho");
  await page.getByText("Shop · shop-1").click();
  await press("Add");
  await clusterRow.click();
  await row("Nodes").click();
  await page.getByRole("tab", { name: "Nodes" }).waitFor();

  const folder = join(home, "user-data/cloud-kubeconfigs/google/shop-1");
  const [kubeconfig = ""] = await readdir(folder);
  const { stdout } = await promisify(execFile)("resources/x64/kubectl", [
    `--kubeconfig=${join(folder, kubeconfig)}`,
    ...["auth", "whoami", "--output=jsonpath={.status.userInfo.username}"],
  ]);
  // The name is the mail address that `identify` makes of "anna", so kubectl came with a token of
  // this user.
  expect(stdout).toBe("anna@example.com");

  world.sessions.clear();
  await row("Shop").click();
  await row("Shop").click();
  const problem = page.getByRole("button", { name: "Sign in required" });
  await problem.waitFor();
  // The row of a folder that the user has drilled into follows, too, where nobody lists the rows beside it.
  await row("Shop").hover();
  await row("Shop").getByRole("button", { name: "Drill into" }).click();
  // The row above is gone once the folder is drilled into, so the sign-in below starts from that
  // view.
  await row("GKE").waitFor({ state: "detached" });
  await press("Sign in required");
  await press("Sign in with Google");
  await signInInBrowser("anna");
  // The new sign-in has put a fresh refresh token into `world.sessions`. The button must go and
  // the cluster come back without a click on the folder.
  await problem.waitFor({ state: "detached" });
  await clusterRow.waitFor();
});
