import { readFile } from "node:fs/promises";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import type { User } from "../cluster/stand-in/rights.ts";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openWithClouds } from "./open-with-clouds.ts";
import { startStandInTorvik } from "./stand-in-torvik.ts";

it("opens a cluster of a Torvik engine once the user has approved its certificates, and tells nobody else his password", async () => {
  // The cluster wants this before the engine exists, and the engine wants the cluster's address.
  // The arrow function below reads the variable at each call, so the later assignment still
  // reaches the cluster.
  let identify = (_token: string): User | undefined => undefined;
  const cluster = await startStandIn({ identify: (token) => identify(token) });
  onTestFinished(cluster.stop);
  const [{ cluster: place }] = parse(await readFile(cluster.kubeconfig, "utf8")).clusters;
  const torvik = await startStandInTorvik({ cluster: place.server });
  onTestFinished(torvik.stop);
  identify = torvik.identify;
  const { page, requests, close } = await openWithClouds({});
  onTestFinished(close);
  const row = (name: string) => page.getByRole("treeitem", { name, exact: true });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const clusterRow = row(`${torvik.host} (anna)`);

  await row("Torvik").click();
  await row("Add cluster").click();
  await page.getByPlaceholder("Torvik Cluster URL *").fill(torvik.clusterUrl);
  await page.getByPlaceholder("Username *").fill("anna");
  await page.getByPlaceholder("Password *").fill("some-password");
  await page.keyboard.press("Enter");
  await press("Trust this certificate");
  // Waits for the question about the second address, so that the next press can't land on the
  // button of the first.
  await page.getByText(`${torvik.host}:6443`).waitFor();
  await press("Trust this certificate");
  await clusterRow.click();
  await row("Nodes").click();
  await page.getByRole("tab", { name: "Nodes" }).waitFor();

  await clusterRow.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove" }).click();
  await press("Remove");
  await row("Add cluster").waitFor();
  expect(requests).toEqual([]);
});
