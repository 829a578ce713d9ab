/*
 * Checks in the real window what the security views make of reports in a cluster. The first test
 * follows one image from its report to the loss of the report and then of the pod. The second
 * signs in as a user without rights to the reports and expects to be told so. Both begin with
 * `startScannedCluster`, and whatever they start is stopped when the test finishes, even a failed
 * one.
 */
import { basename } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { serveKinds } from "#test/cluster/serve-kinds.ts";
import { startCluster } from "#test/cluster/start-cluster.ts";
import { openApplication } from "./open-application.ts";

const group = "aquasecurity.github.io";

const startScannedCluster = async () => {
  const cluster = await startCluster();
  // Registered before the kinds are served, so that a failure there still stops the cluster.
  onTestFinished(cluster.stop);
  await serveKinds(
    cluster,
    [group, "v1alpha1"],
    "VulnerabilityReport",
    "ExposedSecretReport",
    "ConfigAuditReport",
  );

  return cluster;
};

it("shows which image has a fault, in which packages, and forgets it with its report", async () => {
  const cluster = await startScannedCluster();
  const image = `shop-${cluster.namespace}`;
  await cluster.create({
    apiVersion: "v1",
    kind: "Pod",
    metadata: { name: "shop" },
    spec: { containers: [{ name: "main", image: `registry.example.com/${image}:1.2` }] },
  });
  // Server, repository and tag together make up the image of the pod above, which is how the two
  // can be matched. The two vulnerabilities differ in nothing but their package.
  await cluster.create({
    apiVersion: `${group}/v1alpha1`,
    kind: "VulnerabilityReport",
    metadata: { name: "pod-shop-main" },
    report: {
      registry: { server: "registry.example.com" },
      artifact: { repository: image, tag: "1.2" },
      summary: { criticalCount: 2 },
      vulnerabilities: ["openssl", "libssl3"].map((resource) => ({
        vulnerabilityID: "CVE-2026-1111",
        severity: "CRITICAL",
        title: "Remote code execution in a handshake",
        resource,
        installedVersion: "3.0.1",
        fixedVersion: "3.0.16",
      })),
    },
  });
  const { page, close } = await openApplication({ kubeconfig: cluster.kubeconfigOfRoad });
  onTestFinished(close);

  for (const name of ["road", "Security Center", "Images"]) {
    await page.getByRole("treeitem", { name, exact: true }).click();
  }

  const row = page.getByRole("row").filter({ hasText: image });
  await row.getByLabel("2 critical").click({ position: { x: 1, y: 1 } });
  const details = page.getByTestId("details-panel");
  await details.getByText(/^Image: /).waitFor();
  await details.getByRole("button", { name: "Vulnerabilities" }).click();
  // The names of both packages stand in one element without a gap. With the single CVE counted
  // next, this shows that two entries with one ID become one row.
  await details.getByText("openssllibssl3").waitFor();
  expect(await details.getByText("CVE-2026-1111").count()).toBe(1);

  await cluster.request(
    "DELETE",
    `/apis/${group}/v1alpha1/namespaces/${cluster.namespace}/vulnerabilityreports/pod-shop-main`,
  );
  // The pod still runs, so the image keeps its row and loses only its findings. The details stay
  // open for the next step.
  await row.getByText("Not scanned").first().waitFor();

  await cluster.request("DELETE", `/api/v1/namespaces/${cluster.namespace}/pods/shop`);
  await details.getByText("This Image no longer exists in the cluster.").waitFor();
});

it("tells who may not read the reports so, and not that there are none", async () => {
  const cluster = await startScannedCluster();
  await cluster.create({
    apiVersion: "rbac.authorization.k8s.io/v1",
    kind: "Role",
    metadata: { name: "readers" },
    rules: [],
  });
  // These verbs cover namespaces, pods and roles, but no kind of report, so that listing reports
  // is refused while the views around them work.
  const verbs = ["get", "list", "watch"];
  const { kubeconfig } = await cluster.createUser({
    everywhere: [
      { verbs, apiGroups: [""], resources: ["namespaces", "pods"] },
      { verbs, apiGroups: ["rbac.authorization.k8s.io"], resources: ["roles"] },
    ],
  });
  const { page, close } = await openApplication({ kubeconfig });
  onTestFinished(close);

  const open = async (...names: readonly string[]) => {
    // One after the other, since an item may appear only once the one before it has been clicked.
    for (const name of names) {
      await page.getByRole("treeitem", { name, exact: true }).click();
    }
  };

  await open(basename(kubeconfig), "Access Control", "Roles");
  // Both filters are needed, as roles called "readers" could exist in other namespaces, too.
  await page
    .getByRole("row")
    .filter({ hasText: "readers" })
    .filter({ hasText: cluster.namespace })
    .click();
  const details = page.getByTestId("details-panel");
  await details.getByText("Could not be read").waitFor();

  await open("Security Center", "Resources");
  await page.getByText("You have no right to list configauditreports").waitFor();
});
