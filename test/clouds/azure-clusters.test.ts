import { execFile } from "node:child_process";
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { expect, it, onTestFinished } from "vitest";
import { parse } from "yaml";
import { startStandIn } from "../cluster/stand-in/start-stand-in.ts";
import { openWithClouds } from "./open-with-clouds.ts";
import { createStandInAzure } from "./stand-in-azure.ts";

it("opens the clusters of a user who signs in to Azure, for kubectl too, until he removes the organization, and those of a program with a secret", async () => {
  const { hosts, world, identify } = createStandInAzure();
  const cluster = await startStandIn({ identify });
  onTestFinished(cluster.stop);
  const {
    clusters: [{ cluster: place }],
    users: [{ user }],
  } = parse(await readFile(cluster.kubeconfig, "utf8"));
  world.clusterHost = new URL(place.server).host;
  world.certificateAuthority = atob(place["certificate-authority-data"]);
  world.clientCertificate = {
    certificate: user["client-certificate-data"],
    key: user["client-key-data"],
  };
  const { home, page, signInInBrowser, close } = await openWithClouds(hosts);
  onTestFinished(close);
  // Exact, since a part of a name matches otherwise, and "blue" would find "blue-group" as well.
  const row = (name: string) => page.getByRole("treeitem", { name, exact: true });
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();

  await row("AKS").click();
  await row("Add organization").click();
  await press("Next");
  await press("Next");
  await signInInBrowser("anna");
  await row("Production").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Rename" }).click();
  await page.keyboard.type("Live");
  await page.keyboard.press("Enter");
  await row("Live").click();
  await row("blue-group").click();
  await row("blue").click();
  await row("Nodes").click();
  await page.getByRole("tab", { name: "Nodes" }).waitFor();

  const folder = join(home, "user-data/cloud-kubeconfigs/azure/tenant-one");
  const [kubeconfig = ""] = await readdir(folder);
  const getUser = async () => {
    const { stdout } = await promisify(execFile)("resources/x64/kubectl", [
      `--kubeconfig=${join(folder, kubeconfig)}`,
      ...["auth", "whoami", "--output=jsonpath={.status.userInfo.username}"],
    ]);

    return stdout;
  };
  expect(await getUser()).toBe("admin");
  world.hasLocalAccounts = false;
  expect(await getUser()).toBe("anna");

  await row("Two").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove" }).click();
  await page.getByText("Remove the organization Two · tenant-two").waitFor();
  await press("Remove");
  await row("Two").waitFor({ state: "detached" });
  await row("blue").waitFor();
  await row("One").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Remove" }).click();
  await press("Remove");
  await row("Add organization").waitFor();
  // This reads the folder above that of the tenant. It has to exist, or `readdir` throws, but
  // nothing of a removed organization may stay in it.
  expect(await readdir(join(folder, ".."))).toEqual([]);

  await row("Add organization").click();
  await press("Next");
  await page.getByText("Sign in with Client Secret").click();
  await press("Next");
  await page.getByPlaceholder("Tenant ID *").fill("tenant-two");
  await page.getByPlaceholder("Client ID *").fill("some-program");
  await page.getByPlaceholder("Client Secret *").fill("some-secret");
  await press("Next");
  // "Tests" is the subscription of "tenant-two", the tenant that the token of the program is
  // issued for.
  await row("Tests").waitFor();
});
